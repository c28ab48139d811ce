#pragma once
#include "engine/object/Callback.h"

namespace dorvo {

class Component;

/// The steps of the physics: as many in each frame, before its updates, as the game time has room for. In each the
/// listeners move their things, then contacts are told.
class FixedStep {
public:
    FixedStep() = delete;

    /// An operation of a component, called in every step while that runs. Ask once, at its start.
    template <class T>
    static void listen(T* component, void (T::*operation)()) {
        add(Ref<Component>(component), {component, operation});
    }

    /// The frame loop calls it.
    static void runDue();

private:
    static void add(const Ref<Component>& component, const Callback<void()>& operation);
};

}  // namespace dorvo
