/*
 * Hands the calls of animation clips to callbacks. The index into `kinds` ties it together: it
 * picks the callback and the last delivery, and the same table supplies the registered names.
 */
#include "effects/cutscenes/AnimEvents.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {

void AnimEvents::deliver(std::size_t kind, const std::string& argument) {
    std::pair delivery(Clock::frame(), kinds[kind].hasArgument ? argument : "");
    // Noted before the callback runs, so the same event raised from inside it is dropped. Only the
    // last delivery is compared: arguments a, b, a in one frame all get through.
    if (std::exchange(last_[kind], delivery) == delivery) return;
    if (EventCallback callback = callbacks[kind]) callback(delivery.second, roleId);
}

void AnimEvents::sendAppEvent(const std::string& operation, const std::string& value) {
    if (roleObj) roleObj->send(operation, {value + "@" + roleId});
}

template <std::size_t kind>
void AnimEvents::describeKind(ClassOf<AnimEvents>& it) {
    it.operation(
        kinds[kind].operation,
        +[](AnimEvents& self, std::optional<std::string> argument) { self.deliver(kind, argument.value_or("")); });
    it.property(
        kinds[kind].field, +[](AnimEvents& self) { return self.callbacks[kind]; },
        +[](AnimEvents& self, std::optional<EventCallback> callback) {
            self.callbacks[kind] = callback.value_or(nullptr);
        });
    // Calls itself for the next kind at compile time and ends after the last.
    if constexpr (kind + 1 < kindCount) describeKind<kind + 1>(it);
}

void AnimEvents::describe(ClassOf<AnimEvents>& it) {
    it.extends<Component>();
    it.field("roleId", &AnimEvents::roleId);
    it.field("roleObj", &AnimEvents::roleObj);
    it.operation("getRoleId", &AnimEvents::getRoleId);
    it.operation("sendAppEvent", &AnimEvents::sendAppEvent);
    it.operation("hitPoint", &AnimEvents::hitPoint);
    describeKind<0>(it);
}
DORVO_CLASS(AnimEvents);

}  // namespace dorvo
