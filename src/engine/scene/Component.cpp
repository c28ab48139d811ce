#include "engine/scene/Component.h"

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/ComponentLookup.h"
#include "engine/scene/WorldState.h"
#include "engine/time/Clock.h"

namespace dorvo {

SceneObject& Component::sceneObject() const {
    requireAlive();
    if (!object_) throw NullReference("the " + classInfo().name + " is on no object");
    return *object_;
}
Ref<SceneObject> Component::owner() const { return Ref<SceneObject>(object_); }
Transform& Component::transform() const { return sceneObject().transform(); }

std::string Component::toText() const { return (object_ ? object_->name() + " " : "") + "(" + classInfo().name + ")"; }

void Component::setEnabled(bool enabled) {
    enabled_ = enabled;
    refreshRunning();
}

void Component::awaken() {
    if (created_ || ended_) return;
    created_ = true;
    World::guard("onCreated", this, [this] { onCreated(); });
}

void Component::refreshRunning() {
    bool running = enabled_ && created_ && !dying_ && object_ && object_->isActiveInHierarchy();
    if (running == running_) return;
    running_ = running;
    World::noteChange();
    if (running) World::list(*this);
    World::guard(running ? "onEnabled" : "onDisabled", this, [&] { running ? onEnabled() : onDisabled(); });
}

void Component::destroy() {
    if (dying_ || !object_ || this == object_->transform_) return;
    dying_ = true;
    World::state().dyingComponents.emplace_back(this);
}

void Component::destroyNow() {
    if (object_ && this != object_->transform_) end();
}

/// The last of its life: after this, references to it test as none. Its hooks may ask for that very end again.
void Component::end() {
    if (std::exchange(ended_, true)) return;
    Ref<Component> held(this);
    Ref<SceneObject> object(object_);
    dying_ = true;
    refreshRunning();
    if (created_) World::guard("onDestroyed", this, [this] { onDestroyed(); });
    World::guard("dropListeners", this, [this] { dropListeners(); });
    stopRoutines();
    cancelCalls();
    World::unlist(*this);
    if (this != object->transform_)  // that stays for whoever still asks
        std::erase_if(object->components_, [this](const Ref<Component>& one) { return one.behind() == this; });
    markDestroyed();
    object_ = nullptr;
}

Ref<RunningRoutine> Component::start(Routine routine) {
    requireAlive();
    if (!object_ || !object_->isActiveInHierarchy()) {
        log::warning("a routine can't start on " + toText() + ", which is inactive");
        return nullptr;
    }
    if (routines_.size() >= sweepAt_) {  // now and then, so that starting many stays cheap
        std::erase_if(routines_, [](const Ref<RunningRoutine>& old) { return !old->isRunning(); });
        sweepAt_ = routines_.size() * 2 + 16;
    }
    Ref<RunningRoutine> running = RoutineQueue::start(std::move(routine));
    if (!object_ || !object_->isActiveInHierarchy()) running->stop();  // by its own first step
    if (running->isRunning()) routines_.push_back(running);
    return running;
}

void Component::stopRoutines() {
    for (const Ref<RunningRoutine>& routine : std::exchange(routines_, {})) routine->stop();
}

void Component::callLater(const Callback<void()>& operation, double seconds) {
    World::state().calls.push_back({Clock::time() + seconds, 0, Ref<Component>(this), operation});
}
void Component::callRepeatedly(const Callback<void()>& operation, double seconds, double interval) {
    finite(seconds + interval, "the time of a repeated call");
    World::state().calls.push_back({Clock::time() + seconds, interval, Ref<Component>(this), operation});
}
void Component::cancelCalls() {
    for (World::Call& call : World::state().calls)
        if (call.owner.behind() == this) call.owner = nullptr;
}

void Component::describe(ClassOf<Component>& it) {
    it.extends<Object>();
    it.abstract();
    it.field("enabled", &Component::isEnabled, &Component::setEnabled);
    it.property("isActiveAndEnabled", &Component::isRunning);
    it.property("sceneObject", &Component::owner);
    it.property(
        "name", +[](Component& self) { return self.sceneObject().name(); },
        +[](Component& self, std::string name) { self.sceneObject().setName(name); });
    describeComponentLookup(it);
}
DORVO_CLASS(Component);

}  // namespace dorvo
