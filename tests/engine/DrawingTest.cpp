/*
 * Draws into off-screen targets and onto the screen, reads the pixels back and compares them with
 * colours worked out by hand. The tests share a texture of two by two pixels with a different
 * colour in each corner, so that a flip or shift shows, and a helper that wraps shader passes in a
 * material. Pictures count their rows from the bottom. A null target stands for the screen.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <glm/ext/matrix_clip_space.hpp>

#include "engine/drawing/Drawing.h"
#include "engine/drawing/Sampler.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Texture2D.h"
#include "engine/object/ClassOf.h"
#include "support/Script.h"

namespace dorvo {
namespace {

// The first has zero alpha. White takes Color32's default value, so a change to that default would
// change it too.
constexpr Color32 nothing{0, 0, 0, 0}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, white;

/// Red and green at the bottom, blue and white above.
Ref<Texture2D> quarters() {
    Picture picture(2, 2);
    picture.pixels = {red, green, blue, white};
    return create<Texture2D>(std::move(picture));
}

// The pass numbers given to the drawing calls count along this list, from 0.
Ref<Material> materialOf(std::vector<Shader::Pass> passes) {
    return create<Material>(create<Shader>("own", std::move(passes)));
}

TEST(DrawingTest, ACopyIsExactInItsOwnSizeAndStretchedInOthers) {
    Picture picture(37, 21);
    // Alpha runs through 0, 99 and 198, so a copy that blended with the red below, or lost the
    // colour of transparent pixels, would differ.
    for (std::size_t i = 0; i < picture.pixels.size(); ++i)
        picture.pixels[i] = {int(i), int(i * 7), 128, int(i % 3 * 99)};
    Ref<RenderTexture> one = create<RenderTexture>(37, 21), other = create<RenderTexture>(37, 21);
    Drawing::clear(other, red);
    Drawing::copy(create<Texture2D>(picture), one);
    Drawing::copy(one, other);
    EXPECT_EQ(other->picture().pixels, picture.pixels);
    EXPECT_THROW(Drawing::copy(one, one), ArgumentError);

    Drawing::copy(quarters(), one);
    EXPECT_EQ(one->picture().at(0, 0), red);
    EXPECT_EQ(one->picture().at(36, 0), green);
    EXPECT_EQ(one->picture().at(0, 20), blue);
    // The centre of column 18 lies at 18.5 / 37 = 0.5, halfway between red and green, so linear
    // filtering gives about 127.5.
    EXPECT_NEAR(one->picture().at(18, 0).g, 128, 2);
}

TEST(DrawingTest, ColoursStayApartFromTheirAlpha) {
    using enum Shader::Blend;
    using Format = RenderTexture::Format;
    struct Case {
        Format format;
        Color32 under;
        Shader::Blend blend;
        Color32 drawn, result;
    };
    // Colours are kept unmultiplied by alpha. In the second case the new alpha is 128 + 128 * 127
    // / 255 = 192, red is 255 * 128 / 192 = 170 and blue 255 * 64 / 192 = 85. Additive sums stop
    // at 255. Opaque skips a pixel of alpha 0 but makes one of alpha 1 solid, while replace writes
    // even alpha 0. An rgb565 target reads back with alpha 255, and its colours are not rounded to
    // five or six bits.
    for (const Case& one : {Case{Format::argb32, nothing, alpha, {255, 255, 255, 128}, {255, 255, 255, 128}},
                            {Format::argb32, {0, 0, 255, 128}, alpha, {255, 0, 0, 128}, {170, 0, 85, 192}},
                            {Format::argb32, blue, alpha, {255, 0, 0, 128}, {128, 0, 127, 255}},
                            {Format::argb32, nothing, additive, {255, 0, 0, 128}, {255, 0, 0, 128}},
                            {Format::argb32, {200, 0, 9}, additive, {100, 50, 0}, {255, 50, 9}},
                            {Format::argb32, blue, replace, {9, 8, 7, 0}, {9, 8, 7, 0}},
                            {Format::argb32, nothing, opaque, {9, 8, 7, 1}, {9, 8, 7}},
                            {Format::argb32, blue, opaque, {9, 8, 7, 0}, blue},
                            {Format::rgb565, nothing, alpha, {255, 255, 255, 128}, {128, 128, 128}},
                            {Format::rgb565, blue, replace, {9, 8, 7, 0}, {9, 8, 7}}}) {
        Ref<RenderTexture> target = create<RenderTexture>(11, 2, 0, one.format);
        Drawing::clear(target, one.under);
        Drawing::pass(create<Texture2D>(Picture(1, 1, one.drawn)), target, *materialOf({{{}, one.blend}}), 0);
        for (Color32 pixel : target->picture().pixels) ASSERT_EQ(pixel, one.result);
    }
}

TEST(DrawingTest, APassCostsTheRectangleThatItNames) {
    // Atomic, so that the count holds when batches are coloured on several threads at once.
    std::atomic<int> shaded = 0;
    auto stamp = [&](const DrawItem& item, Shading& shading) {
        // In fractions of the target: of 100 by 200 pixels these are columns 50 to 59 and rows 50
        // to 59, the 100 pixels counted below.
        shading.touches = Rect{0.5f, 0.25f, 0.1f, 0.05f};
        shading.coloring = [&shaded,
                            brush = Sampler(item.material->texture("_Brush").get())](const PixelBatch& pixels) {
            shaded += pixels.count;
            brush.read(pixels.u, pixels.v, pixels.count, pixels.colors);
        };
    };
    Ref<Material> material = materialOf({{}, {stamp}});
    material->set("_Brush", quarters());
    // With point filtering, u from 0.5 to 0.6 and v from 0.25 to 0.3 fall in the lower right
    // texel, green. Linear filtering would mix in its neighbours.
    material->texture("_Brush")->setFilter(Texture::Filter::point);
    Ref<RenderTexture> layer = create<RenderTexture>(100, 200);
    Drawing::pass(nullptr, layer, *material, 1);
    EXPECT_EQ(shaded, 100);
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 100; ++x)
            ASSERT_EQ(layer->picture().at(x, y), x / 10 == 5 && y / 10 == 5 ? green : nothing) << x << ", " << y;
    EXPECT_THROW(Drawing::pass(nullptr, layer, *material, 2), ArgumentError);
}

TEST(DrawingTest, AShadersErrorReachesTheCallerFromAnyThread) {
    // Batches that start at row 300 or lower succeed, so the error arises in only a part of the
    // work.
    Ref<Material> failing = materialOf({{[](const DrawItem&, Shading& shading) {
        shading.coloring = [](const PixelBatch& pixels) {
            if (pixels.y[0] > 300) throw ArgumentError("too high");
        };
    }}});
    Ref<RenderTexture> target = create<RenderTexture>(600, 600);
    EXPECT_THROW(Drawing::pass(nullptr, target, *failing, 0), ArgumentError);
    // A failed pass must leave drawing usable: the same target takes a copy right after it.
    Drawing::copy(quarters(), target);
    EXPECT_EQ(target->picture().at(0, 599), blue);
}

TEST(DrawingTest, TrianglesHideEachOtherOnlyWhereThereIsDepth) {
    VertexList mesh;
    for (auto [color, z] : {std::pair(red, 0.5f), {green, -0.5f}}) {
        for (Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0)}) mesh.add({{corner, z}, color});
    }
    mesh.indices = {0, 1, 2, 3, 4, 5};
    Ref<Material> solid = materialOf({{{}, Shader::Blend::opaque, true, true}});
    for (int depthBits : {0, 24}) {
        Ref<RenderTexture> target = create<RenderTexture>(10, 10, depthBits);
        // This projection negates z, so red at 0.5 lands at depth -0.5, nearer than green. With a
        // depth buffer red stays although green is drawn later. Without one the later triangle
        // wins, and the depth reads as 1.
        Drawing::triangles(mesh, glm::ortho(0.0f, 1.0f, 0.0f, 1.0f), target, *solid, 0);
        EXPECT_EQ(target->picture().at(2, 2), depthBits ? red : green);
        EXPECT_EQ(target->picture().at(8, 8), nothing);
        EXPECT_EQ(DepthSampler(target.get()).at(0.2f, 0.2f), depthBits ? -0.5f : 1);
    }
    // The mesh has six vertices, so 5 is the last valid index.
    mesh.indices.back() = 6;
    EXPECT_THROW(Drawing::triangles(mesh, glm::mat4(1), nullptr, *solid, 0), ArgumentError);
}

TEST(DrawingTest, PixelsAreReadBackFromTheActiveTargetOrTheScreen) {
    Screen::setSize(10, 10);
    Drawing::clear(nullptr, blue);
    Ref<RenderTexture> target = create<RenderTexture>(10, 10);
    // The y of this rectangle counts from the top: 1 down and 2 high in a target of 10 covers rows
    // 7 and 8 from the bottom, where readPixels looks for them.
    Drawing::texture(quarters(), target, {3, 1, 2, 2});
    Ref<Texture2D> read = create<Texture2D>(4, 3, Texture2D::Format::rgb24);
    read->readPixels({6, 7, 4, 3}, 0, 0);
    RenderTexture::setActive(target);
    read->readPixels({3, 7, 3, 2}, 1, 1);
    // The first column is still the screen's blue from the first read. The rest comes from the
    // target, whose transparent pixels turn solid black in rgb24.
    EXPECT_EQ(read->block(0, 1, 4, 2), (std::vector{blue, red, green, {0, 0, 0}, blue, blue, white, {0, 0, 0}}));
    EXPECT_THROW(read->readPixels({8, 0, 3, 1}, 0, 0), ArgumentError);
    EXPECT_THROW(read->readPixels({0, 0, 3, 1}, 2, 0), ArgumentError);
    EXPECT_THROW(read->block(1, 1, 1, 3), ArgumentError);
    read->resize(10, 10);
    read->readPixels({0, 0, 10, 10}, 0, 0);
    EXPECT_EQ(read->pixel(3, 8), Color(blue));

    Screen::draw();
    EXPECT_EQ(Screen::picture().at(5, 5), Color32(0, 0, 0));
}

TEST(DrawingTest, PooledTexturesKeepTheirPixelsAndReleasedOnesStayUsable) {
    Ref<RenderTexture> first = RenderTexture::temporary(4, 4);
    Drawing::clear(first, red);
    RenderTexture::giveBack(first);
    // The second return must change nothing. If the texture were pooled twice, both of the equal
    // requests below would get it.
    RenderTexture::giveBack(first);
    EXPECT_NE(RenderTexture::temporary(4, 4, 24), first);
    EXPECT_EQ(RenderTexture::temporary(4, 4), first);
    EXPECT_NE(RenderTexture::temporary(4, 4), first);
    EXPECT_EQ(first->picture().at(0, 0), red);

    first->releasePixels();
    EXPECT_FALSE(first->hasPixels());
    EXPECT_EQ(first->width(), 4);
    Drawing::copy(quarters(), first);
    EXPECT_EQ(first->picture().at(3, 3), white);

    RenderTexture::giveBack(first);
    for (int frame = 0; frame < 40; ++frame) RenderTexture::dropUnused();
    // Only the test's own reference is left, so the pool has let go of the texture.
    EXPECT_EQ(first->references(), 1);
    first->destroy();
    EXPECT_THROW(Drawing::clear(first), NullReference);
}

TEST(DrawingTest, ScriptsMakeAMaterialOfAShaderOrAsACopy) {
    // The copy has values of its own: it keeps the 2 it was made with, though the original then
    // goes to 3.
    EXPECT_EQ(testing::Script()(R"(
        local Material = Engine.Material
        local first = Material.New(Engine.Shader.Find("dorvo/DorvoUIShader"))
        first:SetFloat("_Amount", 2)
        local copy = Material.New(first)
        first:SetFloat("_Amount", 3)
        return copy.shader.name .. " " .. copy:GetFloat("_Amount"))"),
              "dorvo/DorvoUIShader 2");
}

}  // namespace
}  // namespace dorvo
