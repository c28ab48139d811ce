#pragma once
#include <array>
#include <optional>

#include "engine/scene/Component.h"

namespace dorvo {

class SceneObject;

/// The three names of an animation event.
struct AnimEventKind {
    const char* operation;  // that clips call
    const char* field;      // the property that holds its callback
    const char* toScripts;
    bool hasArgument = true;
};

/// On an animated object: takes the calls that its clips make, such as "skill1hit" or "playSound", and hands each to
/// its callback. One that comes again in the same frame with the same argument is dropped.
class AnimEvents : public Component {
public:
    static void describe(ClassOf<AnimEvents>& it);
    /// Told the event's argument and the role.
    using EventCallback = Callback<void(const std::string&, const std::string&)>;

    static constexpr AnimEventKind kinds[] = {
        {"playModelAnim", "playModelAnimFun", "playModelAnim"},
        {"skill0end", "skill0endFun", "skill0end", false},
        {"skill1end", "skill1endFun", "skill1end", false},
        {"skill1hit", "skill1hitFun", "skill1hit"},
        {"camInter", "camInterFun", "camInter"},
        {"camOut", "camOutFun", "camOut"},
        {"camZero", "camZeroFun", "camZero"},
        {"playFlyEffect", "playFlyEffectFun", "playFlyEffect"},
        {"fullScreen", "fullScreenFun", "fullscreen"},
        {"rotation", "rotationFun", "rotation"},
        {"replayQTE", "replayQTEFun", "replayQTE"},
        {"enterQTE", "enterQTEFun", "enterQTE"},
        {"targetTransform", "targetTransformFun", "targetTransform"},
        {"targetRotation", "targetRotationFun", "targetRotation"},
        {"playEffect", "playEffectFun", "playEffect"},
        {"playTargetEffect", "playTargetEffectFun", "playTargetEffect"},
        {"addModel", "addModelFun", "addModel"},
        {"bindBone", "bindBoneFun", "bindBone"},
        {"showTimeEnd", "showTimeEndFun", "showTimeEnd"},
        {"showWeaponVisible", "showWeaponVisibleFun", "showWeaponVisibleFun"},
        {"scaleModel", "scaleModelFun", "scaleModelFun"},
        {"targetScaleModel", "targetScaleModelFun", "targetScaleModelFun"},
        {"shakeScreen", "shakeScreenFun", "shakeScreen"},
        {"transformFun2", "transformFun", "transformFun"},
        {"playSound", "playSoundFun", "playSoundFun"},
        {"timeScale", "timeScaleFun", "timeScaleFun"},
        {"cachePos", "cachePosFun", "cachePosFun"},
        {"camTransform", "camTransformFun", "camTransform"},
        {"camRotation", "camRotationFun", "camRotation"},
        {"roleVisible", "roleVisibleFun", "roleVisible"},
    };
    static constexpr std::size_t kindCount = std::size(kinds);

    /// Calls an operation on the components of `roleObj` with the value, "@" and the role.
    void sendAppEvent(const std::string& operation, const std::string& value);
    const std::string& getRoleId() const { return roleId; }
    /// Clips may call it; nobody is told.
    void hitPoint(std::optional<std::string>) {}

    void dropListeners() override { callbacks = {}; }

    std::string roleId;
    Ref<SceneObject> roleObj;
    std::array<EventCallback, kindCount> callbacks;  // by kind

private:
    template <std::size_t kind>
    static void describeKind(ClassOf<AnimEvents>& it);
    void deliver(std::size_t kind, const std::string& argument);

    std::array<std::optional<std::pair<std::int64_t, std::string>>, kindCount> last_;  // frame and argument
};

}  // namespace dorvo
