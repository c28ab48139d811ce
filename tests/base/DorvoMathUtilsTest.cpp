/*
 * Fixes the exact answers of the math helpers, including the odd ones that callers could come to
 * rely on: rounding, ties, defaults for empty input and limits of the integer types. The first
 * tests need only plain values. Later ones build scene objects, cameras or a running game, because
 * those helpers find objects by their path or read shared state. The last test calls the helpers
 * from a script, where types are looser and arguments may be missing.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/GameMain.h"
#include "base/DorvoMathUtils.h"
#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "support/Game.h"
#include "support/Script.h"
#include "ui/DorvoComponent.h"

namespace dorvo {
namespace {

using M = DorvoMathUtils;

TEST(DorvoMathUtilsTest, Texts) {
    // Sizes come in KiB. Whatever is below 1024 shows as "1M"; 1536 / 1024 gives 1.50M, and 1024 *
    // 1024 is the first size shown in G.
    struct {
        std::uint32_t kib;
        const char* text;
    } sizes[] = {{0, "1M"}, {1023, "1M"}, {1536, "1.50M"}, {1047552, "1023.00M"}, {1048576, "1.00G"}};
    for (auto& one : sizes) EXPECT_EQ(M::toPKGSize(one.kib), one.text);
    EXPECT_EQ(M::vector3tostr({1, 2.5, -3}), "1.00,2.50,-3.00");
    // Blanks are accepted and a fourth number is ignored, while fewer than three throw.
    EXPECT_EQ(M::strtoVector3("1, 2.5,-3,4"), Vector3(1, 2.5, -3));
    for (const char* bad : {"1,2", "1,2,x", ""}) EXPECT_THROW(M::strtoVector3(bad), ArgumentError) << bad;
    EXPECT_EQ(M::ChangeDataToD("1.5E3"), 1500);
    // Only the notation with an exponent is read; a plain number gives 0.
    EXPECT_EQ(M::ChangeDataToD("1500"), 0);
}

TEST(DorvoMathUtilsTest, NumbersAsScriptsKnowThem) {
    // The answer is true for even numbers, whatever the name says.
    EXPECT_TRUE(M::IsOdd(4));
    EXPECT_FALSE(M::IsOdd(-3));
    // The angle is in degrees, with pi taken as 3.14: 90 * 3.14 / 180 = 1.57, just short of a
    // right angle. That is why the cosine isn't 0.
    EXPECT_NEAR(M::sin(90), 0.9999997, 1e-7);
    EXPECT_NEAR(M::cos(90), 0.000796, 1e-6);
    for (std::int32_t power : {2, 4, 1 << 30}) EXPECT_TRUE(M::binaryIs2Power(power)) << power;
    // 1 doesn't count although it is 2 to the power of 0, nor does INT32_MIN, which has a single
    // bit set but is negative.
    for (std::int32_t other : {1, 0, -2, 6, INT32_MAX, INT32_MIN}) EXPECT_FALSE(M::binaryIs2Power(other)) << other;
    EXPECT_TRUE(M::GetFlag(1));
    EXPECT_EQ(M::floatToShort(-1.9f), -1);
    // Only the low 16 bits are kept: 65537 - 65536 = 1.
    EXPECT_EQ(M::floatToShort(65537), 1);
    // getInt gives the distance between two numbers. Here that is 2147483648, one more than fits,
    // so it stops at the largest value.
    EXPECT_EQ(M::getInt(INT32_MIN, 0), INT32_MAX);
}

TEST(DorvoMathUtilsTest, Vectors) {
    EXPECT_EQ(M::getNestVector3({{1, 0, 0}, {0, 0, 0}, {5, 0, 0}}, {0, 0, 0}), Vector3(0));
    // Both points are equally near; the first one wins.
    EXPECT_EQ(M::getNestVector3({{1, 0, 0}, {-1, 0, 0}}, {0, 0, 0}), Vector3(1, 0, 0));
    EXPECT_EQ(M::getNestVector3({}, {1, 0, 0}), Vector3(0));
    // The middle of the first two points only; an average over all three would have y = 3.
    EXPECT_EQ(M::GetCenterPoints({{0, 0, 0}, {4, 0, 0}, {2, 9, 0}}), Vector3(2, 0, 0));
    // The last argument is a length, not a fraction: 2 units from the first point towards the
    // second. Points that coincide have no direction, and the first is returned.
    EXPECT_EQ(M::GetBetweenPoint({1, 0, 0}, {1, 5, 0}, 2), Vector3(1, 2, 0));
    EXPECT_EQ(M::GetBetweenPoint({1, 0, 0}, {1, 0, 0}, 2), Vector3(1, 0, 0));
    EXPECT_FALSE(M::EqualsVector3({0, 0, 0}, {0.001, 0, 0}, 0));
    EXPECT_TRUE(M::EqualsVector3({0, 0, 0}, {0.001, 0, 0}, 0.01f));
    EXPECT_NEAR(M::Axis2Angle({1, 0}, true), 90, 1e-4);
    // The rotation looks from the second point to the first: (5, 0, 0) - (1, 0, 0) points along x,
    // so forward is turned onto x.
    Vector3 ahead = M::getAngle({5, 0, 0}, {1, 0, 0}) * Vector3(0, 0, 1);
    EXPECT_NEAR(ahead.x, 1, 1e-6);
    EXPECT_EQ(M::getAngle({1, 2, 3}, {1, 2, 3}), Quaternion(1, 0, 0, 0));
}

TEST(DorvoMathUtilsTest, AWeightedDrawKeepsToItsWeights) {
    // A fixed seed makes the counts the same on every run.
    Random::seed(1);
    std::map<std::int32_t, int> drawn;
    for (int i = 0; i < 10000; ++i) ++drawn[M::getPowerValue("7_10,8_0,9_30")];
    // Of 10000 draws, 11/41 is about 2683 and 30/41 about 7317, both well within the margin.
    EXPECT_NEAR(drawn[7], 2700, 200);  // the first has one number more: 11 of 41
    EXPECT_EQ(drawn[8], 0);
    EXPECT_NEAR(drawn[9], 7300, 200);
    // The extra number of the first entry lets it win even with weight 0.
    EXPECT_EQ(M::getPowerValue("7_0"), 7);
    EXPECT_EQ(M::getPowerValue(""), -1);
    EXPECT_THROW(M::getPowerValue("7"), ArgumentError);
}

TEST(DorvoMathUtilsTest, APositionBelowTheRootLeavesTheSceneAlone) {
    Ref<SceneObject> root = SceneObject::make("UI Root"), other = SceneObject::make("panel");
    root->transform().setLocalPosition({10, 0, 0});
    root->transform().setLocalScale({2, 2, 2});
    Ref<SceneObject> object = SceneObject::make("object");
    object->transform().setParent(Ref<Transform>(&other->transform()));
    SceneObject::make("last")->transform().setParent(Ref<Transform>(&other->transform()));
    // Set after the parent, as a world position. Below the root that is (14 - 10) / 2 = 2 and 6 /
    // 2 = 3.
    object->transform().setPosition({14, 6, 0});
    EXPECT_EQ(M::getScreenPostionByName("panel/object"), Vector3(2, 3, 0));
    // Moving the object under the root and back would have put it behind "last".
    EXPECT_EQ(object->transform().siblingIndex(), 0);
    EXPECT_EQ(M::getScreenPostionByName("nowhere"), Vector3(0));
}

TEST(DorvoMathUtilsTest, TheDepthBelowAWidgetGoesThereAndBack) {
    Ref<SceneObject> widget = SceneObject::make("widget"), child = SceneObject::make("child"),
                     below = SceneObject::make("below");
    Ref<DorvoComponent> top = widget->add<DorvoComponent>();
    child->transform().setParent(Ref<Transform>(&widget->transform()));
    below->transform().setParent(Ref<Transform>(&child->transform()));
    below->add<DorvoComponent>()->depth = 2;
    // The widget itself is left out. The child had no component and gets one, so its depth is 0 +
    // 5; the one below goes from 2 to 7.
    M::addTransformDepth(*top, 5);
    EXPECT_EQ(top->depth, 0);
    EXPECT_EQ(M::getSceneObjectByPath("widget/child")->depth, 5);
    EXPECT_EQ(below->get<DorvoComponent>()->depth, 7);
    // Subtracts the same amount again, but the component added to the child stays.
    M::restoneTransformDepth(*top, 5);
    EXPECT_EQ(child->get<DorvoComponent>()->depth, 0);
    EXPECT_EQ(below->get<DorvoComponent>()->depth, 2);
}

TEST(DorvoMathUtilsTest, AnObjectOfASceneShowsInTheUi) {
    auto camera = [](float z, float size) {
        Ref<Camera> camera = SceneObject::make("camera")->add<Camera>();
        camera->transform().setPosition({0, 0, z});
        camera->orthographic = true;
        camera->orthographicSize = size;
        return camera;
    };
    DorvoCore::popSceneCam = camera(-10, 5);
    // The view of this camera is ten times as high as the other, so (1, -2) appears at (10, -20).
    DorvoCore::uiCamera = camera(0, 50);
    SceneObject::make("hero")->transform().setPosition({1, -2, 3});
    Vector3 shown = M::get3DScreenPostionByName("hero");
    EXPECT_NEAR(shown.x, 10, 1e-3);
    EXPECT_NEAR(shown.y, -20, 1e-3);
}

TEST(DorvoMathUtilsTest, KilometresFromTheDevice) {
    // Has to come before the game is built, while there is no device to measure from.
    EXPECT_THROW(M::Distance(0, 0), NullReference);
    testing::Game game;
    game.frames(1);
    Ref<GameMain> device = GameMain::Instance();
    device->North = 25, device->East = 121;
    EXPECT_EQ(M::Distance(25, 121), 0);
    EXPECT_NEAR(M::Distance(26, 121), 111.2, 0.1);  // a degree to the north
    // Circles of latitude shrink with the cosine: 111.2 * cos(25°) is about 100.8.
    EXPECT_NEAR(M::Distance(25, 122), 100.8, 0.1);  // and to the east
}

TEST(DorvoMathUtilsTest, FromAScript) {
    testing::Script script;
    // Whole numbers are drawn without the upper bound, so 3 never comes up. Numeric keys sort by
    // value and before words; as text, 10 would come before 9. An enumerator yields only what it
    // hasn't passed yet: after one MoveNext, the 2 is left.
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"for i = 1, 100 do local n = DorvoMathUtils.Random(1, 3) assert(n == 1 or n == 2) end return 'ok'", "ok"},
        {"local n = DorvoMathUtils.Random(0.5, 1.5) return n >= 0.5 and n <= 1.5", "True"},
        {"return DorvoMathUtils.getInt(2, 4.5)", "2.5"},
        {"return DorvoMathUtils.EqualsVector3('1,2,3', '1,2,3.0')", "True"},
        {"return DorvoMathUtils.EqualsVector3(DorvoMathUtils.strtoVector3('0,0,0'))", "True"},
        {"return DorvoMathUtils.EqualsVector3(DorvoMathUtils.strtoVector3('0,0,0'), "
         "DorvoMathUtils.strtoVector3('0,1,0'), 1)",
         "True"},
        {"local d = Engine.Dictionary.New() d:Add('b', '1') d:Add('a', '2') return "
         "DorvoMathUtils.DictionarySortByKey(d)",
         "{a: 2, b: 1}"},
        {"local d = Engine.Dictionary.New() for _, k in ipairs{'a', 10, 9, -1.5} do d:Add(k, 'v') end "
         "return DorvoMathUtils.DictionarySortByKey(d)",
         "{-1.5: v, 9: v, 10: v, a: v}"},
        {"local l = Engine.List.New() l:Add(1) l:Add(2) local e = l:GetEnumerator() e:MoveNext() return "
         "DorvoMathUtils.EnumeratorToArray(e)",
         "[2]"},
        {"return DorvoMathUtils.CopyToBig('ab\\0', 'c') == 'ab\\0c'", "True"},
    };
    for (auto& one : cases) EXPECT_EQ(script(one.chunk), one.result) << one.chunk;
}

}  // namespace
}  // namespace dorvo
