/*
 * Calls the listeners that were added for a kind of event. `handles` and `handle` go by the same
 * `entries`, so a kind without an entry is left to the objects above.
 */
#include "engine/ui/events/EventTrigger.h"

#include <algorithm>

#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"

namespace dorvo {

bool EventTrigger::handles(EventKind kind) const {
    return std::any_of(entries.begin(), entries.end(), [&](const Ref<Entry>& entry) { return entry->kind == kind; });
}

void EventTrigger::handle(EventKind kind, BaseEventData& event) {
    // Copied because a listener may add or drop entries; what is added now is first called at the
    // next event.
    for (const Ref<Entry>& entry : std::vector(entries)) {
        if (entry->kind != kind) continue;
        for (const Listener& listener : std::vector(entry->listeners))
            World::guard("event", listener.target().behind(), [&] { listener(event); });
    }
}

void EventTrigger::dropListeners() {
    // Emptying each entry also reaches a `handle` under way, whose copy still holds the entries:
    // those whose turn is yet to come call nobody.
    for (const Ref<Entry>& entry : entries) entry->listeners.clear();
    entries.clear();
}

void EventTrigger::describe(ClassOf<EventTrigger>& it) {
    it.extends<Component>();
    it.operation(
        "AddListener", +[](EventTrigger& self, EventKind kind, Listener listener) {
            self.entries.push_back(create<Entry>(kind, listener));
        });
}

void EventTrigger::Entry::describe(ClassOf<Entry>& it) {
    it.extends<Object>();
    it.name("EventTriggerEntry");
    it.abstract();
}
DORVO_CLASS(EventTrigger);
DORVO_CLASS(EventTrigger::Entry);

}  // namespace dorvo
