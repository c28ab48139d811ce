#pragma once
#include <vector>

#include "engine/object/Callback.h"
#include "engine/scene/Component.h"
#include "engine/ui/events/EventHandler.h"

namespace dorvo {

/// Calls whoever wants to hear of its object's events. It handles only the kinds that it has entries for: all others go
/// on to the objects above. Its callbacks are called whether or not their own component is enabled.
class EventTrigger : public Component, public EventHandler {
public:
    static void describe(ClassOf<EventTrigger>& it);

    using Listener = Callback<void(BaseEventData&)>;
    struct Entry : Object {
        Entry() = default;
        Entry(EventKind kind, const Listener& listener) : kind(kind), listeners{listener} {}
        static void describe(ClassOf<Entry>& it);
        void releaseHeld() override { listeners.clear(); }

        EventKind kind = EventKind::click;
        std::vector<Listener> listeners;
    };
    /// Theirs is the order of the calls. Several of one kind are all called.
    std::vector<Ref<Entry>> entries;

    bool handles(EventKind kind) const override;
    void handle(EventKind kind, BaseEventData& event) override;
    void dropListeners() override;
};

}  // namespace dorvo
