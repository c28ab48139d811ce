#include <gtest/gtest.h>

#include <cmath>

#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/Script.h"

namespace dorvo {
namespace {

TEST(FiniteTest, SettersRefuseWhatIsNoNumberAndKeepTheirValue) {
    testing::Script script;
    script(R"(
        local object = Engine.SceneObject.New("thing", "RectTransform")
        rect, camera, Time = object.transform, object:AddComponent("Camera"), Engine.Time
        box, capsule = object:AddComponent("BoxCollider"), object:AddComponent("CapsuleCollider")
        function refuses(holder, name)
            local function first(value) return type(value) == "number" and value or value.x or value.r end
            local spoiled, before = holder[name], first(holder[name])
            if type(spoiled) == "number" then spoiled = 0 / 0 else spoiled[spoiled.x and "x" or "r"] = 0 / 0 end
            local taken, why = pcall(function() holder[name] = spoiled end)
            return not taken and why:find("must be finite") ~= nil and first(holder[name]) == before
        end
    )");
    std::pair<std::string, std::vector<std::string>> cases[] = {
        {"Time", {"timeScale"}},
        {"rect",
         {"localPosition", "position", "localScale", "localRotation", "rotation", "eulerAngles", "anchorMin",
          "anchorMax", "pivot", "sizeDelta", "anchoredPosition", "anchoredPosition3D", "offsetMin", "offsetMax"}},
        {"camera", {"depth", "rect", "fieldOfView", "backgroundColor"}},
        {"box", {"size", "center"}},
        {"capsule", {"radius", "height"}},
    };
    for (auto& [holder, names] : cases)
        for (const std::string& name : names)
            EXPECT_EQ(script("return refuses(" + holder + ", '" + name + "')"), "True") << holder << "." << name;
    for (std::string call : {"rect:SetSizeWithCurrentAnchors(0, 1/0)", "rect:SetInsetAndSizeFromParentEdge(0, 0/0, 1)",
                             "Time.timeScale = 1/0"})
        EXPECT_NE(script(call).find("must be finite"), std::string::npos) << call;
    EXPECT_NE(script("Engine.AnimationCurve.New():AddKey(0/0, 1)").find("made of numbers"), std::string::npos);
    EXPECT_NE(script("rect:SetSizeWithCurrentAnchors(2, 1)").find("axes 0 and 1"), std::string::npos);
}

Routine sleepFor(double time, int* woken) {
    co_await seconds(time);
    ++*woken;
}

TEST(FiniteTest, ARoutineThatWaitsForNoNumberHoldsUpNoOther) {
    Clock::setStep(0.25);
    int woken = 0;
    for (double time : {double(NAN), 0.5, double(INFINITY), 0.25}) RoutineQueue::start(sleepFor(time, &woken));
    World::frame();
    EXPECT_EQ(woken, 2);
    World::frame();
    EXPECT_EQ(woken, 3);
}

}  // namespace
}  // namespace dorvo
