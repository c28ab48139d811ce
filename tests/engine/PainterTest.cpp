#include "engine/drawing/Painter.h"

#include <gtest/gtest.h>

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/drawing/Texture2D.h"
#include "engine/object/ClassOf.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// Draws a mesh whose positions are pixels, in plain colours.
Picture painted(const VertexList& mesh, int width, int height) {
    Picture target(width, height, {0, 0, 0});
    DrawItem item;
    item.mesh = &mesh;
    item.toClip = glm::ortho(0.0f, float(width), 0.0f, float(height));
    item.view = item.clip = {0, 0, width, height};
    item.material = Material::plain().get();
    item.texture = Texture2D::white().get();
    Painter(target, item.view).draw(item);
    return target;
}

TEST(PainterTest, EdgesOnHalfPixelsAllLeanToOneSide) {
    for (bool shaded : {false, true}) {  // as rectangles and as triangles
        VertexList separators;
        for (int i = 0; i < 100; ++i) separators.addRect({0.5f, i * 11 + 0.5f, 7, 1}, {255, 255, 255});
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
        Vector3 middle(50 + round % 4 * 0.17f, 50 + round % 4 * 0.17f, 0);
        Color32 half(255, 255, 255, 128);
        int corners = 8 * (1 + round % 5);
        fan.add({middle, half});
        for (int i = 0; i < corners; ++i) {
            float turn = i * 6.2831853f / corners;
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
    auto oneOf = [](int count) { return Random::whole(0, count); };
    std::vector<Ref<Texture2D>> textures;
    for (int i = 0; i < 8; ++i) {
        textures.push_back(create<Texture2D>(Picture(1 + oneOf(40), 1 + oneOf(40), {200, 100, 50, 200})));
        textures.back()->setWrap(i & 1 ? Texture::Wrap::repeat : Texture::Wrap::clamp);
        textures.back()->setFilter(i & 2 ? Texture::Filter::point : Texture::Filter::linear);
    }
    Ref<Material> solid =
        create<Material>(create<Shader>("solid", std::vector<Shader::Pass>{{{}, Shader::Blend::none, true, true}}));
    for (int round = 0; round < 2000; ++round) {
        Picture target(1 + oneOf(60), 1 + oneOf(60), {0, 0, 0});
        PixelRect all{0, 0, target.width(), target.height()};
        VertexList mesh;
        float size = std::pow(10.0f, any(-1, 4));
        mesh.addRect({any(-size, size), any(-size, size), any(-size, size), any(-size, size)}, {255, 128, 0, 200},
                     {any(-2, 2), any(-2, 2), any(-3, 3), any(-3, 3)});
        if (oneOf(3) == 0)
            for (Vertex& vertex : mesh.vertices)
                vertex.position.z = any(-3, 3), vertex.color.g = std::uint8_t(oneOf(255));
        DrawItem item;
        item.mesh = &mesh;
        if (oneOf(2)) item.toClip = glm::perspective(1.0f, 1.0f, 0.1f, 50.0f);
        if (oneOf(2)) {
            float turn = any(0, 7);
            item.toClip *= glm::mat4(std::cos(turn), std::sin(turn), 0, 0, -std::sin(turn), std::cos(turn), 0, 0, 0, 0,
                                     1, 0, 0, 0, any(-2, 0), 1);
        }
        item.view = item.clip = all;
        if (oneOf(2)) item.clip = {oneOf(30), oneOf(30), oneOf(60), oneOf(60)};
        item.material = oneOf(3) ? Material::plain().get() : oneOf(2) ? Material::alphaSplit().get() : solid.get();
        item.texture = textures[oneOf(8)].get();
        item.alphaTexture = textures[oneOf(8)].get();
        Painter(target, all).draw(item);
        PixelRect bounds = Painter::bounds(item);
        for (int y = 0; y < target.height(); ++y)
            for (int x = 0; x < target.width(); ++x) {
                bool inside = x >= bounds.left && x < bounds.right && y >= bounds.bottom && y < bounds.top;
                ASSERT_TRUE(inside || target.at(x, y) == Color32(0, 0, 0)) << x << ", " << y << " in round " << round;
            }
    }
}

}  // namespace
}  // namespace dorvo
