/*
 * Keeps the list of listeners and runs it once for each fixed step that the clock finds due, each
 * call under a guard with its component's name to it, and the contacts after them all.
 */
#include "engine/physics/FixedStep.h"

#include <vector>

#include "engine/physics/Contacts.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

struct Listener {
    Ref<Component> component;
    Callback<void()> operation;
};
std::vector<Listener> listeners;

void step() {
    // Goes through a copy, because an operation may add a listener and so move the list.
    for (const Listener& listener : std::vector(listeners))
        if (listener.component->isRunning())
            World::guard("physics step", listener.component.behind(), [&] { listener.operation(); });
    Contacts::step();
}

}  // namespace

void FixedStep::add(const Ref<Component>& component, const Callback<void()>& operation) {
    [[maybe_unused]] static bool isEmptied = (Object::atEnd([] { listeners.clear(); }), true);
    listeners.push_back({component, operation});
}

void FixedStep::runDue() {
    // Entries whose component is gone leave before the steps, not between them.
    std::erase_if(listeners, [](const Listener& listener) { return !listener.component; });
    Clock::runFixedSteps(&step);
}

}  // namespace dorvo
