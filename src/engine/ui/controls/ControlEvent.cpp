/*
 * Keeps a list of distinct listeners and calls them in the order they were added, each under a
 * guard of its own.
 */
#include "engine/ui/controls/ControlEvent.h"

#include <algorithm>

#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"

namespace dorvo {

void ControlEvent::add(const Listener& listener) {
    if (!listener) return;
    if (std::find(listeners_.begin(), listeners_.end(), listener) == listeners_.end()) listeners_.push_back(listener);
}
void ControlEvent::remove(const Listener& listener) { std::erase(listeners_, listener); }

void ControlEvent::raise(const Value& value) {
    // Because of the copy, a listener removed during this round is still called in it, and one
    // added hears only the next.
    for (const Listener& listener : std::vector(listeners_))  // which may add and remove others
        World::guard("listener", listener.target().behind(), [&] { listener(value); });
}

void ControlEvent::describe(ClassOf<ControlEvent>& it) {
    it.extends<Object>();
    it.operation("AddListener", &ControlEvent::add);
    it.operation("RemoveListener", &ControlEvent::remove);
    it.operation("RemoveAllListeners", &ControlEvent::clear);
    // Without an argument the listeners get an empty Value.
    it.operation(
        "Invoke", +[](ControlEvent& self, std::optional<Value> value) { self.raise(value.value_or(Value())); });
}
DORVO_CLASS(ControlEvent);

}  // namespace dorvo
