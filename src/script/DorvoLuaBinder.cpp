/*
 * Registers the exported classes with the scripts in numbered steps, counted in `Update_n` across
 * calls. Steps 1 to 18 take shares of the "Engine" classes, step 19 the other named modules and
 * the classes that wait for `require`, and steps 20 to 59 the classes without a module.
 * `parserEnd` then turns the counter to -1, which stops further steps.
 */
#include "script/DorvoLuaBinder.h"

#include <algorithm>
#include <string_view>

#include "core/DorvoDebug.h"
#include "core/WatchFun.h"

namespace dorvo {
namespace {

constexpr int engineSteps = 18, frameworkSteps = 40;

// Heavy classes that few games need: known when a script first requires them, as "Engine.Rigidbody".
constexpr std::string_view required[] = {"MeshRenderer",    "ParticleSystem", "MeshCollider",  "CharacterController",
                                         "CapsuleCollider", "Animation",      "AnimationClip", "AnimatorController",
                                         "AnimationState",  "BlendWeights",   "RenderTexture", "Rigidbody"};

bool waitsForRequire(const ClassInfo& info) {
    return info.module == "Engine" && std::ranges::find(required, info.name) != std::end(required);
}

/// One of `steps` equal shares of a module's classes. Which classes share a step makes no difference to anybody.
void registerShare(LuaState& state, std::string_view module, int step, int steps) {
    // Built anew in each step, so the shares fit together only while the registry stays the same
    // from step to step.
    std::vector<const ClassInfo*> classes;
    for (const ClassInfo* info : ClassRegistry::all())
        if (info->module == module && !waitsForRequire(*info)) classes.push_back(info);
    // `step` counts from 1. With 100 classes and 18 steps, step 1 takes indexes 0 to 4, step 2
    // takes 5 to 10 and step 18 takes 94 to 99. One share's end is the next one's start, so
    // rounding neither skips nor repeats a class.
    std::size_t first = classes.size() * (step - 1) / steps, end = classes.size() * step / steps;
    for (std::size_t i = first; i < end; ++i) state.registerClass(*classes[i]);
}

}  // namespace

void DorvoLuaBinder::Update(const Ref<LuaState>& state) {
    if (flag1 || Update_n < 0 || !state) return;
    DorvoDebug::Log("DorvoLuaBinder update", ++Update_n);
    if (Update_n == engineSteps + 1) return BindEngine2(state);
    if (Update_n > engineSteps + 1 + frameworkSteps) return;
    WatchFun::start();
    if (Update_n <= engineSteps)
        registerShare(*state, "Engine", Update_n, engineSteps);
    else
        registerShare(*state, "", Update_n - engineSteps - 1, frameworkSteps);
    WatchFun::stop("LuaBinder" + std::to_string(Update_n));
}

bool DorvoLuaBinder::parserEnd() {
    // The last share is step 59; two more calls of `Update` merely count to 61 before this holds.
    if (!flag1 && Update_n > 60) Update_n = -1;
    return flag1 || Update_n == -1;
}

void DorvoLuaBinder::BindEngine2(const Ref<LuaState>& state) {
    if (!state) return;
    WatchFun::start();
    for (const ClassInfo* info : ClassRegistry::all()) {
        if (waitsForRequire(*info))
            state->preloadClass(*info);
        else if (!info->module.empty() && info->module != "Engine")
            state->registerClass(*info);
    }
    WatchFun::stop("DorvoLuaBinder2");
}

}  // namespace dorvo
