/*
 * Checks that NaN and infinity are refused where a script hands them to the engine, and pins the
 * calls that do take them or pass over them. Three tests run Lua chunks in a testing::Script,
 * whose globals last from one chunk to the next, and compare the returned text, which is either
 * the result or the error message. The last one leaves Lua and waits on the routine queue
 * directly.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/Script.h"

namespace dorvo {
namespace {

TEST(FiniteTest, SettersRefuseWhatIsNoNumberAndKeepTheirValue) {
    testing::Script script;
    // refuses() spoils one number of a property's value and assigns it back. It is true only if
    // that raises the expected error and the property still reads as before. `before` is taken
    // ahead of the spoiling, so a getter that handed out live state would be caught, as NaN equals
    // nothing. All but `object` is global because later chunks use it.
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
    // Both arguments are finite here, so it must be the check of the axis that answers.
    EXPECT_NE(script("rect:SetSizeWithCurrentAnchors(2, 1)").find("axes 0 and 1"), std::string::npos);
}

constexpr const char* prelude = R"(
    object = Engine.SceneObject.New("thing", "RectTransform")
    material = Engine.Material.New(Engine.Shader.Find("dorvo/DorvoUIShader"))
    function V(x, y, z, w)
        local v = material:GetVector("any")
        v.x, v.y, v.z, v.w = x, y, z, w or 0
        return v
    end
)";

TEST(FiniteTest, NoClassHasToRememberToRefuseIt) {
    testing::Script script;
    script(prelude);
    // 1e39 is finite as a Lua double but beyond a float's range of about 3.4e38, so it is judged
    // after narrowing. Arguments and list items count from 1 without the object itself: in
    // SetFloat('_Cut', 0/0) the NaN is argument 2.
    std::pair<std::string, std::string> cases[] = {
        {"object:AddComponent('Animator').speed = 1/0", "Animator.speed: argument 1 must be finite, not Infinity"},
        {"object:AddComponent('Animator').speed = 1e39", "must be finite, not 1e+39"},  // too large for its field
        {"object:AddComponent('Camera').fieldOfView = -1/0", "must be finite"},
        {"material:SetFloat('_Cut', 0/0)", "Material.SetFloat: argument 2 must be finite, not NaN"},
        {"material:SetColor('_Color', V(1, 0/0, 1, 1))", "argument 2 must be finite"},
        {"object:AddComponent('LineRenderer'):SetPosition(0, V(0, 0, 0/0))", "argument 2 must be finite"},
        {"Engine.WebRequest.get('http://127.0.0.1/').timeout = 0/0", "must be finite"},
        {"Engine.Gradient.New().times = {0, 0/0}", "Gradient.times: item 2 must be finite"},
        {"Engine.AnimationCurve.New():AddKey(0/0, 1)", "must be finite"},
        {"DorvoTweenMove.New(object, 0/0)", "must be finite"},
    };
    for (auto& [call, error] : cases) {
        std::string said = script(call);
        EXPECT_NE(said.find(error), std::string::npos) << call << ": " << said;
    }
}

TEST(FiniteTest, WhatHasAUseForItOrPassesOverItTakesIt) {
    testing::Script script;
    script(prelude);
    // An endless ray still hits the one box, bytes and plain maths carry the value through, and a
    // curve key may hold infinity in its last component. fillAmount ignores NaN without an error
    // and stays at 0.5.
    std::pair<std::string, std::string> cases[] = {
        {"object:AddComponent('BoxCollider') return #Engine.Physics.RaycastAll(V(0, 0, -9), V(0, 0, 1), 1/0)", "1"},
        {"local b = ByteArray.New(4) b:WriteFloat(1/0) return b:ReadFloat()", "Infinity"},
        {"local c = Engine.AnimationCurve.New() c.keys = {V(0, 3, 0, 1/0)} return c.length", "1"},
        {"return DorvoMathUtils.sin(0/0)", "NaN"},
        {"local i = object:AddComponent('DorvoImage') i.fillAmount = 0.5 i.fillAmount = 0/0 return i.fillAmount",
         "0.5"},
    };
    for (auto& [chunk, answer] : cases) EXPECT_EQ(script(chunk), answer) << chunk;
}

// The count is written after the wait, so `woken` must outlive any routine that can still wake.
Routine sleepFor(double time, int* woken) {
    co_await seconds(time);
    ++*woken;
}

TEST(FiniteTest, ARoutineThatWaitsForNoNumberHoldsUpNoOther) {
    Clock::setStep(0.25);
    int woken = 0;
    // After the first frame, at 0.25 s, the routines for NaN and 0.25 are done; after the second,
    // at 0.5 s, the one for 0.5 is too. The infinite one keeps waiting. NaN compares false with
    // everything, so it could spoil a queue ordered by time.
    for (double time : {double(NAN), 0.5, double(INFINITY), 0.25}) RoutineQueue::start(sleepFor(time, &woken));
    World::frame();
    EXPECT_EQ(woken, 2);
    World::frame();
    EXPECT_EQ(woken, 3);
}

}  // namespace
}  // namespace dorvo
