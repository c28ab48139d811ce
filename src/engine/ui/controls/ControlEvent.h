#pragma once
#include <vector>

#include "engine/object/Callback.h"
#include "engine/object/Value.h"

namespace dorvo {

/// Tells listeners that a player, or code, has done something to a control: its new value, or none for a mere click.
class ControlEvent : public Object {
public:
    static void describe(ClassOf<ControlEvent>& it);

    using Listener = Callback<void(const Value&)>;
    /// Added twice, it still hears everything once.
    void add(const Listener& listener);
    void remove(const Listener& listener);
    void clear() { listeners_.clear(); }
    void raise(const Value& value = {});

    void releaseHeld() override { clear(); }

private:
    std::vector<Listener> listeners_;
};

}  // namespace dorvo
