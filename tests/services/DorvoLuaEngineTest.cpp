#include "services/DorvoLuaEngine.h"

#include <gtest/gtest.h>

#include "engine/drawing/Texture2D.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

constexpr int side = 512;

Ref<Texture2D> filled(Color32 color) {
    Ref<Texture2D> texture = create<Texture2D>(side, side);
    texture->setPixels(std::vector<Color32>(side * side, color));
    return texture;
}

/// One layer over a black base.
Ref<Texture2D> compose(const Ref<Texture2D>& layer, const std::string& placement) {
    Arguments arguments(15);
    arguments[0] = layer;
    arguments[1] = placement;
    Ref<List> base = create<List>();
    base->items.assign(side * side, Value(Color(0, 0, 0, 1)));
    arguments[14] = base;
    return DorvoLuaEngine::CreateTexture2(arguments);
}

TEST(DorvoLuaEngineTest, ALayerLandsWhereItsPlacementSaysFromTheTopLeft) {
    EXPECT_EQ(DorvoLuaEngine::Control2->width(), side);  // scripts may show it before
    Ref<Texture2D> layer = filled({255, 0, 0, 128});
    Ref<Texture2D> picture = compose(layer, "10|20|0|0|2|3");
    int painted = 0;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            Color32 color = picture->pixels()[static_cast<std::size_t>(side - 1 - y) * side + x];
            bool inside = x >= 10 && x < 12 && y >= 20 && y < 23;
            EXPECT_EQ(color.r, inside ? 128 : 0) << x << " " << y;
            painted += color.r > 0;
        }
    EXPECT_EQ(painted, 6);
    EXPECT_EQ(compose(layer, "0|0|0|0|1|1").object(), picture.object());
}

TEST(DorvoLuaEngineTest, ALayerThatReachesOutIsRefused) {
    Ref<Texture2D> layer = filled({255, 0, 0, 255});
    for (const char* placement : {"511|0|0|0|2|1", "0|0|0|-1|1|1", "0|0|0|0|513|1", "1|2|3"})
        EXPECT_THROW(compose(layer, placement), ArgumentError) << placement;
    EXPECT_THROW(compose(create<Texture2D>(4, 4), "0|0|0|0|1|1"), ArgumentError);
    EXPECT_THROW(DorvoLuaEngine::CreateTexture2(Arguments(14)), ArgumentError);
}

}  // namespace
}  // namespace dorvo
