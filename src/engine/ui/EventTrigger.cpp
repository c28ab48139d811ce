/*
 * Passes an event on to the listeners of the entries that have its kind, in the order in which
 * they were added.
 */
#include "engine/ui/EventTrigger.h"

#include <algorithm>

#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"

namespace dorvo {

// An entry without listeners counts too.
bool EventTrigger::handles(EventKind kind) const {
    return std::any_of(entries.begin(), entries.end(), [&](const Ref<Entry>& entry) { return entry->kind == kind; });
}

void EventTrigger::handle(EventKind kind, BaseEventData& event) {
    // Both loops run over copies, so a listener may change the entries or their listeners
    // meanwhile.
    for (const Ref<Entry>& entry : std::vector(entries)) {
        if (entry->kind != kind) continue;
        for (const Listener& listener : std::vector(entry->listeners))
            World::guard("event", listener.target().behind(), [&] { listener(event); });
    }
}

void EventTrigger::dropListeners() {
    // Entries are shared: whoever still holds one would otherwise keep its listeners.
    for (const Ref<Entry>& entry : entries) entry->listeners.clear();
    entries.clear();
}

void EventTrigger::describe(ClassOf<EventTrigger>& it) {
    it.extends<Component>();
    it.property("triggers", &EventTrigger::entries);
}

void EventTrigger::Entry::describe(ClassOf<Entry>& it) {
    it.extends<Object>();
    it.name("EventTriggerEntry");
    it.constructor<>();
    it.property("eventID", &Entry::kind);
    // Duplicates stay: one added twice is called twice.
    it.operation("AddListener", +[](Entry& self, Listener listener) { self.listeners.push_back(listener); });
}

}  // namespace dorvo
