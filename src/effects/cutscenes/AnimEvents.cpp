#include "effects/cutscenes/AnimEvents.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

struct KnownEvent {
    const char* operation;
    const char* toScripts = operation;
    bool hasArgument = true;
};
// clang-format off
constexpr KnownEvent events[] = {
    {"playModelAnim"}, {"skill0end", "skill0end", false}, {"skill1end", "skill1end", false}, {"skill1hit"},
    {"camInter"}, {"camOut"}, {"camZero"}, {"playFlyEffect"}, {"fullScreen", "fullscreen"}, {"rotation"},
    {"replayQTE"}, {"enterQTE"}, {"targetTransform"}, {"targetRotation"}, {"playEffect"}, {"playTargetEffect"},
    {"addModel"}, {"bindBone"}, {"showTimeEnd"}, {"showWeaponVisible", "showWeaponVisibleFun"},
    {"scaleModel", "scaleModelFun"}, {"targetScaleModel", "targetScaleModelFun"}, {"shakeScreen"},
    {"transformFun2", "transformFun"}, {"playSound", "playSoundFun"}, {"timeScale", "timeScaleFun"},
    {"cachePos", "cachePosFun"}, {"camTransform"}, {"camRotation"}, {"roleVisible"}};
// clang-format on

}  // namespace

void AnimEvents::deliver(std::size_t event, const std::string& argument) {
    std::pair delivery(Clock::frame(), events[event].hasArgument ? argument : "");
    if (std::exchange(last_[event], delivery) != delivery && onEvent)
        onEvent(events[event].toScripts, delivery.second, roleId);
}

void AnimEvents::sendAppEvent(const std::string& operation, const std::string& value) {
    if (roleObj) roleObj->send(operation, {value + "@" + roleId});
}

void AnimEvents::describe(ClassOf<AnimEvents>& it) {
    it.extends<Component>();
    it.field("roleId", &AnimEvents::roleId);
    it.field("roleObj", &AnimEvents::roleObj);
    it.operation("getRoleId", &AnimEvents::getRoleId);
    it.operation("sendAppEvent", &AnimEvents::sendAppEvent);
    it.operation(
        "hitPoint", +[](AnimEvents&, std::optional<std::string>) {});
    [&]<std::size_t... event>(std::index_sequence<event...>) {
        (it.operation(events[event].operation, &AnimEvents::take<event>), ...);
    }
    (std::make_index_sequence<std::size(events)>());
    it.holds(&AnimEvents::onEvent);
}
DORVO_CLASS(AnimEvents);

}  // namespace dorvo
