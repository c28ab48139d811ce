#include "engine/drawing/Painter.h"

#include <gtest/gtest.h>

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/drawing/Texture2D.h"
#include "engine/object/ClassOf.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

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
