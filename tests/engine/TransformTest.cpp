/*
 * Checks that a transform keeps its identity and its values through changes that could lose them.
 * The first test drives it from a script while its object gains an Image and is later destroyed.
 * The second moves and re-parents objects below a card that is squashed flat, then undoes this to
 * see what was kept.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/scene/World.h"
#include "support/Script.h"

namespace dorvo {
namespace {

TEST(TransformTest, AScriptsTransformBecomesTheRectangleThatReplacesIt) {
    testing::Script script;
    script(R"(
        window = Engine.SceneObject.New("window")
        icon = Engine.SceneObject.New("icon")
        held = icon.transform
        held:SetParent(window.transform)
        names = { [held] = "mine" }
        icon:AddComponent("Image")
        collectgarbage()
    )");
    World::frame();
    script("place = held.localPosition place.y, place.z = 2, 3 held.localPosition = place");
    EXPECT_EQ(script("return icon.transform.anchoredPosition.y"), "2");
    // held was taken before the Image came, yet it still finds its entry as a table key and
    // answers as the rectangle, with a sizeDelta.
    EXPECT_EQ(script("return names[icon.transform] .. held.parent.name .. held.sizeDelta.x"), "minewindow100");
    script("Engine.SceneObject.DestroyImmediate(window) window, icon = nil collectgarbage()");
    World::frame();
    EXPECT_EQ(script("return held.parent == nil and held.position.z"), "3");
    EXPECT_NE(script("held.localScale = held.localScale").find("was destroyed"), std::string::npos);
}

TEST(TransformTest, WhatIsMovedBelowSomethingFlatKeepsItsValueAlongTheLostAxis) {
    struct {
        // The icon starts at {7, 8, 9} in the world, as the half turn negates its y and z. A flat
        // axis keeps that value; the others take the target divided by the scale, such as 20 / 2 =
        // 10. The float cosine of 90 degrees isn't quite 0 but must count as flat.
        Vector3 scale, expected;
    } cases[] = {
        {{0, 1, 1}, {7, 20, 30}}, {{std::cos(glm::radians(90.0f)), 2, 1}, {7, 10, 30}}, {{0, 0, 0}, {7, 8, 9}}};
    for (auto& one : cases) {
        Ref<Transform> card(&SceneObject::make("card")->transform());
        Ref<Transform> face(&SceneObject::makeRect("face", card)->transform());
        Ref<Transform> icon(&SceneObject::makeRect("icon", face)->transform());
        face->setLocalEulerAngles({180, 0, 0});
        icon->setLocalPosition({7, -8, -9});
        card->setLocalScale(one.scale);
        icon->setPosition({10, 20, 30});
        card->setLocalScale(Vector3(1));
        EXPECT_LT(glm::distance(icon->position(), one.expected), 1e-4f) << one.scale.y;

        Ref<Transform> visitor(&SceneObject::makeRect("visitor")->transform());
        visitor->setLocalScale(Vector3(3));
        card->setLocalScale(one.scale);
        visitor->setParent(card, true);
        // x is flat in all three cases, so the scale of 3 stays instead of being divided by about
        // zero.
        EXPECT_EQ(visitor->localScale().x, 3);
        visitor->setParent(nullptr, true);
        EXPECT_EQ(visitor->localScale(), Vector3(3));
        EXPECT_EQ(visitor->position(), Vector3(0));
    }
}

}  // namespace
}  // namespace dorvo
