/*
 * Paints small meshes into pictures in memory and compares pixels, without a window or graphics
 * card. A mesh becomes a DrawItem with a transform and a view, the item and a pass become a
 * Figure, and a Painter takes the figure once and then paints it area by area. Several tests run
 * the same shape both as a rectangle and as triangles, because the two are painted in different
 * ways and must agree. Random shapes come from fixed seeds, so a failing round can be repeated.
 */
#include <gtest/gtest.h>

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>

#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"
#include "engine/drawing/raster/Painter.h"
#include "engine/object/ClassOf.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

constexpr Color32 black{0, 0, 0}, red{255, 0, 0}, blue{0, 0, 255};
const Shader::Pass solid{{}, Shader::Blend::opaque, true, true};

// The item only points to the mesh and texture, so both must live until painting is over. A
// temporary mesh is fine within the same full expression as painted.
DrawItem itemOf(const VertexList& mesh, const glm::mat4& toClip, int width, int height, Texture* texture = nullptr) {
    DrawItem item{&mesh, nullptr, texture};
    item.toClip = toClip;
    item.view = item.clip = {0, 0, width, height};
    return item;
}

/// On black, area by area; all at once without areas.
Picture painted(const DrawItem& item, const Shader::Pass& pass = {}, std::vector<PixelRect> areas = {}) {
    Picture picture(item.view.width(), item.view.height(), black);
    Surface surface{picture};
    Figure figure(item, pass);
    // The figure is drawn once and painted per area; surface, figure and item all have to outlive
    // the last paint call.
    Painter painter(surface);
    painter.draw(figure);
    if (areas.empty()) areas = {item.view};
    for (const PixelRect& area : areas) painter.paint({area});
    return picture;
}

/// A mesh whose positions are pixels.
Picture painted(const VertexList& mesh, int width, int height, Texture* texture = nullptr) {
    // One unit becomes one pixel, with y = 0 at the bottom row.
    return painted(itemOf(mesh, glm::ortho(0.0f, float(width), 0.0f, float(height)), width, height, texture));
}

/// A square one unit below the camera, which stands over its middle.
VertexList ground(float reach, float turns = 1) {
    VertexList mesh;
    // Texture coordinates run from -turns to turns, so reach and turns of equal size give one
    // repeat per unit of ground.
    for (Vector2 corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)})
        mesh.add({{corner.x * reach, -1, corner.y * reach}, {}, corner * turns});
    mesh.indices = {0, 1, 2, 2, 3, 0};
    return mesh;
}

/// Red on the left, blue on the right, again and again.
Ref<Texture2D> stripes(int width = 1024) {
    Picture picture(width, 2, red);
    for (int y = 0; y < 2; ++y) std::fill_n(picture.row(y) + width / 2, width / 2, blue);
    Ref<Texture2D> texture = create<Texture2D>(std::move(picture));
    texture->setWrap(Texture::Wrap::repeat);
    return texture;
}

TEST(PainterTest, EdgesOnHalfPixelsAllLeanToOneSide) {
    for (bool shaded : {false, true}) {  // as rectangles and as triangles
        VertexList separators;
        // Edges at 0.5 and 7.5 run exactly through pixel centres. The left and lower ones count as
        // inside, the right and upper ones as outside, so columns 0 to 6 are lit, and of rows 11
        // and 12 only row 11.
        for (int i = 0; i < 100; ++i) separators.addRect({0.5f, i * 11 + 0.5f, 7, 1}, {255, 255, 255});
        // One corner of each rectangle gets another colour, which forces triangles. Red, the
        // channel tested, stays the same.
        for (std::size_t i = 0; i < separators.vertices.size() && shaded; i += 4) separators.vertices[i].color.b = 0;
        Picture picture = painted(separators, 9, 1136);
        for (int y = 0; y < 1100; ++y)
            for (int x = 0; x < 9; ++x) ASSERT_EQ(picture.at(x, y).r > 0, y % 11 == 0 && x < 7) << x << ", " << y;
    }
}

TEST(PainterTest, AFanOfTrianglesCoversEachPixelOnce) {
    Random::seed(3);
    for (int round = 0; round < 40; ++round) {
        VertexList fan;
        // Moves the shared corner through four positions within a pixel, from 50 to 50.51, so that
        // edges meet pixel centres in different ways.
        Vector3 middle(50 + round % 4 * 0.17f, 50 + round % 4 * 0.17f, 0);
        // Half-transparent white over black gives 128. A pixel painted twice would come out near
        // 191 and a missed one 0, so one comparison finds both gaps and overlaps.
        Color32 half(255, 255, 255, 128);
        int corners = 8 * (1 + round % 5);
        fan.add({middle, half});
        for (int i = 0; i < corners; ++i) {
            float turn = i * 6.2831853f / corners;
            // Even with 8 corners at radius 100, the outline stays about 92 from the middle, while
            // the picture's farthest corner is about 71 away. Every pixel is therefore inside the
            // fan.
            fan.add({middle + Random::between(100.0f, 300.0f) * Vector3(std::cos(turn), std::sin(turn), 0), half});
            fan.addTriangle(0, 1 + i, 1 + (i + 1) % corners);
        }
        for (Color32 pixel : painted(fan, 100, 100).pixels) ASSERT_EQ(pixel.r, 128) << round;
    }
}

/// Only what lies in an item's bounds is drawn again when it changes, so it may never reach beyond them.
TEST(PainterTest, NothingReachesBeyondItsBounds) {
    Random::seed(5);
    auto any = [](float lowest, float highest) { return Random::between(lowest, highest); };
    // The count itself must not come up, since the result is used as an index into the eight
    // textures.
    auto oneOf = [](int count) { return Random::whole(0, count); };
    std::vector<Ref<Texture2D>> textures;
    for (int i = 0; i < 8; ++i) {
        textures.push_back(create<Texture2D>(Picture(1 + oneOf(40), 1 + oneOf(40), {200, 100, 50, 200})));
        textures.back()->setWrap(i & 1 ? Texture::Wrap::repeat : Texture::Wrap::clamp);
        textures.back()->setFilter(i & 2 ? Texture::Filter::point : Texture::Filter::linear);
    }
    for (int round = 0; round < 2000; ++round) {
        PixelRect all{0, 0, 1 + oneOf(60), 1 + oneOf(60)};
        VertexList mesh;
        // Spreads sizes evenly over powers of ten, from 0.1 to 10000, so tiny and huge shapes are
        // equally common.
        float size = std::pow(10.0f, any(-1, 4));
        mesh.addRect({any(-size, size), any(-size, size), any(-size, size), any(-size, size)}, {255, 128, 0, 200},
                     {any(-2, 2), any(-2, 2), any(-3, 3), any(-3, 3)});
        // About one mesh in three gets uneven depth and colours, so that it can't be painted as a
        // flat rectangle.
        if (oneOf(3) == 0)
            for (Vertex& vertex : mesh.vertices)
                vertex.position.z = any(-3, 3), vertex.color.g = std::uint8_t(oneOf(255));
        DrawItem item;
        item.mesh = &mesh;
        if (oneOf(2)) item.toClip = glm::perspective(1.0f, 1.0f, 0.1f, 50.0f);
        if (oneOf(2)) {
            float turn = any(0, 7);
            // Turns about the z axis and moves up to two units away. The matrix is given column by
            // column, as glm stores it.
            item.toClip *= glm::mat4(std::cos(turn), std::sin(turn), 0, 0, -std::sin(turn), std::cos(turn), 0, 0, 0, 0,
                                     1, 0, 0, 0, any(-2, 0), 1);
        }
        item.view = item.clip = all;
        // The right edge may fall left of the left one, so empty clips are tried as well.
        if (oneOf(2)) item.clip = {oneOf(30), oneOf(30), oneOf(60), oneOf(60)};
        item.material = oneOf(3) ? Material::plain().get() : Material::alphaSplit().get();
        item.texture = textures[oneOf(8)].get();
        item.alphaTexture = textures[oneOf(8)].get();
        Shader::Pass pass = oneOf(3) ? Shader::Pass() : solid;
        Picture target(all.width(), all.height(), black);
        Surface surface{target};
        Figure figure(item, pass);
        // Kept before the next lines widen the figure, as this is the promise being tested.
        PixelRect bounds = figure.bounds;
        figure.bounds = figure.clip;  // so that the painter doesn't keep it within them
        // Rectangles carry their own row limits, which would hide an overreach just as the bounds
        // would. They are opened to the full height before the painter sees the figure.
        for (Figure::Shape& shape : figure.shapes)
            if (shape.isRectangle) shape.bottom = 0, shape.top = all.top;
        Painter painter(surface);
        painter.draw(figure);
        painter.paint({all});
        for (int y = 0; y < target.height(); ++y)
            for (int x = 0; x < target.width(); ++x) {
                // Left and bottom belong to the bounds, right and top don't.
                bool inside = x >= bounds.left && x < bounds.right && y >= bounds.bottom && y < bounds.top;
                ASSERT_TRUE(inside || target.at(x, y) == Color32(0, 0, 0)) << x << ", " << y << " in round " << round;
            }
    }
}

TEST(PainterTest, AGroundThatReachesBehindTheCameraIsWholeUpToTheHorizon) {
    // The smallest reach still suffices: the centre of row 19 looks down so little that it meets
    // the ground about 73 units ahead, or 83 at the picture's side, within 100. Larger reaches
    // test precision when corners lie far behind the camera.
    for (float reach : {1e2f, 1e4f, 1e6f, 1e8f})
        for (float turn : {0.0f, 0.785f, 2.0f})
            for (float near : {0.3f, 0.01f}) {
                // Turning about the upright axis leaves the horizon in the middle, between rows 19
                // and 20.
                glm::mat4 toClip = glm::rotate(glm::perspective(1.0f, 1.0f, near, 1000.0f), turn, {0, 1, 0});
                Picture picture = painted(itemOf(ground(reach), toClip, 40, 40), solid);
                for (int y = 0; y < 40; ++y)
                    for (int x = 0; x < 40; ++x)
                        ASSERT_EQ(picture.at(x, y) != black, y < 20) << x << ", " << y << ": " << reach << " " << turn;
            }
    // Without perspective, it runs through both the near and the far plane.
    glm::mat4 flat = glm::rotate(glm::ortho(-5.0f, 5.0f, -5.0f, 5.0f, -20.0f, 20.0f), 0.8f, {1, 0, 0});
    for (Color32 pixel : painted(itemOf(ground(1000), flat, 40, 40), solid).pixels) ASSERT_NE(pixel, black);
}

TEST(PainterTest, AFarReachingGroundIsAsSharpBeforeTheCameraAsASmallOne) {
    Ref<Texture2D> texture = stripes();
    glm::mat4 toClip = glm::perspective(1.0f, 1.0f, 0.3f, 1000.0f);
    Picture small = painted(itemOf(ground(64, 64), toClip, 200, 200, texture.get()));
    // Both grounds repeat the texture once per unit, so near the camera they should look alike.
    // The large one has to reach the same coordinates from corners 262144 units away, where floats
    // are coarse.
    Picture large = painted(itemOf(ground(262144, 262144), toClip, 200, 200, texture.get()));
    // The lowest 40 rows show ground no more than about 3 units ahead.
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 200; ++x) ASSERT_NEAR(large.at(x, y).r, small.at(x, y).r, 16) << x << ", " << y;
}

TEST(PainterTest, ARepeatedPictureMayScrollForHours) {
    Ref<Texture2D> texture = stripes();
    for (float slant : {0.0f, 5.0f})  // as a rectangle and as triangles
        for (float turns : {0.0f, 3.0f, 5000.0f, -80000.0f}) {
            VertexList mesh;
            // Whole turns must not change the picture. Pixel 25 reads 0.5 + 0.255 = 0.755, the
            // blue half, and pixel 75 reads 1.255, which repeats to 0.255, the red half. Near
            // 80000 a float moves in steps of 1/128, so little precision is left for the part that
            // counts.
            mesh.addRect({0, 0, 100, 10}, {}, {turns + 0.5f, 0, 1, 1});
            mesh.vertices[1].position.y += slant;
            Picture picture = painted(mesh, 100, 10, texture.get());
            EXPECT_EQ(picture.at(25, 5), blue) << turns;
            EXPECT_EQ(picture.at(75, 5), red) << turns;
        }
}

TEST(PainterTest, WhatFacesAPerspectiveCameraIsARectangle) {
    VertexList plate;
    plate.addRect({-1, -1, 2, 1}, {});
    // Off the middle, but with all corners equally far away, so the perspective divides them alike
    // and straight edges stay upright. Turning by 0.3 below gives the sides different depths.
    glm::mat4 before = glm::translate(glm::perspective(1.0f, 1.0f, 0.3f, 100.0f), {0.4f, 0.2f, -7});
    EXPECT_TRUE(Figure(itemOf(plate, before, 100, 100), {}).isPlain());
    EXPECT_FALSE(Figure(itemOf(plate, glm::rotate(before, 0.3f, {0, 1, 0}), 100, 100), {}).isPlain());
}

TEST(PainterTest, APassesOwnValuesRunOverTheTriangleInPerspective) {
    VertexList mesh = ground(20);
    // The vertex step looks these up by index, so there must be one for each vertex, in the same
    // order.
    for (const Vertex& vertex : mesh.vertices) mesh.secondUvs.push_back({vertex.position.x, -vertex.position.z});
    Shader::Pass distance{[](const DrawItem& item, Shading& shading) {
        shading.valueCount = 2;
        // Holds the item by reference, so it may only run while the item lives. It lowers the
        // ground to -2, and the values are carried over the triangle beside the moved position.
        shading.vertexStep = [&item](std::size_t index, Vertex& vertex, float* values) {
            vertex.position.y = -2;
            values[0] = item.mesh->secondUv(index).x, values[1] = item.mesh->secondUv(index).y;
        };
        shading.coloring = [](const PixelBatch& pixels) {
            // Red carries ten times the distance, green the side, blue the row. Values are ordered
            // by value first, then by pixel.
            for (int i = 0; i < pixels.count; ++i)
                pixels.colors[i] = {int(pixels.values[1][i] * 10), pixels.values[0][i] > 0 ? 255 : 0, pixels.y[i]};
        };
    }};
    Picture picture = painted(itemOf(mesh, glm::perspective(1.5708f, 1.0f, 0.3f, 100.0f), 100, 100), distance);
    for (int y : {0, 20, 40})
        for (int x : {10, 90}) {
            // With a view of 90 degrees, row y meets the ground at 2 / (1 - (y + 0.5) / 50). Row 0
            // gives about 2.02 and red 20, row 40 about 10.5 and red 105. Plain linear
            // interpolation across the screen would miss the rows between.
            EXPECT_NEAR(picture.at(x, y).r, 10 * 2 / (1 - (y + 0.5f) / 50), 1.5f) << y;
            EXPECT_EQ(picture.at(x, y).g, x > 50 ? 255 : 0);
            EXPECT_EQ(picture.at(x, y).b, y);
        }
}

TEST(PainterTest, BacksAreLeftOutAlsoInAMirror) {
    VertexList square;
    square.addRect({-1, -1, 2, 2}, {});
    using enum Shader::Cull;
    // On screen, turned and mirrored give the same reversed outline. Only toWorld tells them
    // apart: a half turn keeps its determinant positive and shows the back, a mirror makes it
    // negative and still shows the front.
    glm::mat4 plain(1), turned = glm::scale(plain, {-1, 1, -1}), mirrored = glm::scale(plain, {-1, 1, 1});
    struct Case {
        glm::mat4 toWorld;
        Shader::Cull cull;
        bool seen;
    };
    for (const Case& one : {Case{plain, back, true},
                            {turned, back, false},
                            {mirrored, back, true},
                            {turned, none, true},
                            {plain, front, false}}) {
        DrawItem item = itemOf(square, one.toWorld, 4, 4);
        item.toWorld = one.toWorld;
        EXPECT_EQ(painted(item, {.cull = one.cull}).at(1, 1) != black, one.seen);
    }
}

TEST(PainterTest, ThreadsPaintWhatIsPaintedPieceByPiece) {
    Random::seed(2);
    auto any = [](float reach) { return Random::between(-reach, reach); };
    VertexList heap;
    for (std::uint32_t i = 0; i < 90; ++i) {
        // Depths run from -10 to 0, so some triangles cross the near plane at 0.3 and are cut.
        // Alpha 180 makes the order of overlapping triangles visible in the result.
        heap.add({{any(4), any(4), any(5) - 5}, {255, int(128 + any(100)), 255, 180}, {any(2), any(2)}});
        heap.indices.push_back(i);
    }
    Ref<Texture2D> texture = stripes();
    DrawItem item = itemOf(heap, glm::perspective(1.0f, 1.0f, 0.3f, 100.0f), 603, 600, texture.get());
    std::vector<PixelRect> pieces;
    // Nine columns of 67 and four rows of 150 cover the view exactly, without overlap, so blending
    // happens once per pixel.
    for (int y = 0; y < 600; y += 150)
        for (int x = 0; x < 603; x += 67) pieces.push_back({x, y, x + 67, y + 150});
    for (const Shader::Pass& pass : {Shader::Pass(), solid})
        EXPECT_TRUE(painted(item, pass).pixels == painted(item, pass, pieces).pixels);
}

}  // namespace
}  // namespace dorvo
