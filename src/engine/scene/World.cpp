/*
 * Drives one frame, from the clock sample to the freeing of unreferenced objects, and keeps the
 * lists for it in one static state. A component that begins to run goes through `list`, which
 * queues it for its start hook and enters it in the hook lists. `startComponents` then sets
 * `started_`, and until that is done the hook lists pass it over. What is to end gathers in two
 * dying lists, which `endDying` empties after drawing. Hooks run under a catch for
 * `std::exception`, so one that throws is logged and the rest of the frame goes on.
 */
#include "engine/scene/World.h"

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/assets/AssetSource.h"
#include "engine/assets/Scenes.h"
#include "engine/drawing/Screen.h"
#include "engine/files/SettingsFile.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/net/WebRequest.h"
#include "engine/object/ClassOf.h"
#include "engine/panels/Panels.h"
#include "engine/paths/PathAgent.h"
#include "engine/physics/FixedStep.h"
#include "engine/scene/Running.h"
#include "engine/scene/WorldState.h"
#include "engine/sound/SoundMixer.h"
#include "engine/threads/Background.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"
#include "engine/time/Profiler.h"
#include "engine/tween/Tween.h"
#include "engine/ui/events/EventSystem.h"

namespace dorvo {
namespace {

std::string originOf(const char* hook, const Object* object) {
    return std::string(hook) + (object ? " of " + object->toText() : "");
}

/// What ends may make something new, which may do the same for ever.
constexpr int mostRoundsOfEnding = 8;

}  // namespace

// The place is noted before the push, when the size is still the index to come: with five entries
// the component notes 5. `remove` finds it by that number without a search.
void World::HookList::add(Component& component) {
    component.*place_ = static_cast<std::uint32_t>(components_.size());
    components_.push_back(&component);
}

// Empties the slot and leaves it there, so a `callEach` under way keeps its index and the others
// keep their noted places. Comparing the slot with the component makes the call harmless for one
// that isn't in this list.
void World::HookList::remove(const Component& component) {
    std::uint32_t place = component.*place_;
    if (place >= components_.size() || components_[place] != &component) return;
    components_[place] = nullptr;
    hasGaps_ = true;
}

// Packs the list and notes the new places: A, gap, C becomes A, C, and C's place goes from 2 to 1.
// With the old number, `remove` would miss C and leave its pointer in the list.
void World::HookList::closeGaps() {
    if (!std::exchange(hasGaps_, false)) return;
    std::erase(components_, nullptr);
    for (std::uint32_t i = 0; i < components_.size(); ++i) components_[i]->*place_ = i;
}

// The size is read anew on each turn, so a component added by a hook is reached in the same round,
// but skipped while it isn't started. Gaps are closed before the round, not during it.
void World::HookList::callEach() {
    closeGaps();
    for (std::size_t i = 0; i < components_.size(); ++i) {
        if (i + 8 < components_.size() && components_[i + 8]) {  // thousands don't fit into the processor's cache
            __builtin_prefetch(components_[i + 8]);
            __builtin_prefetch(&components_[i + 8]->running_);
        }
        Component* component = components_[i];
        if (!component || !component->running_ || !component->started_) continue;
        try {
            (component->*hook_)();
        } catch (const std::exception& error) {
            log::exception(originOf(name_, component), error);
        }
    }
}

World::State& World::state() {
    static State state;
    return state;
}

// Catches only what derives from `std::exception`. Anything else thrown passes through to the
// caller.
void World::guard(const char* origin, const Object* object, const std::function<void()>& body) {
    try {
        body();
    } catch (const std::exception& error) {
        log::exception(originOf(origin, object), error);
    }
}

void World::frame() {
    State& now = state();
    Clock::sample();
    Profiler::step("input");
    Input::sample();
    Panels::beginFrame();
    EventSystem::frame();
    Profiler::step("loads and scenes");
    WebRequest::deliverAll();
    Background::finishReady();
    Scenes::switchReady();
    Profiler::step("start hooks");
    // Comes after loads and scene switches and before the updates, so a component that they bring
    // in gets its start hook and its first update in the same frame.
    startComponents();
    Profiler::step("physics");
    FixedStep::runDue();
    guard("walking", nullptr, &PathAgent::stepAll);
    Profiler::step("updates");
    now.updates.callEach();
    Profiler::step("tweens");
    Tween::stepAll();
    Profiler::step("routines and timers");
    RoutineQueue::step();
    runCalls();
    Profiler::step("late updates");
    // Clips have the last word over the updates, and what follows a bone in its late update finds this frame's pose.
    auto animate = [](const auto& players) {
        for (const auto& one : players)
            if (one && one->running_ && one->started_) guard("animation", one.behind(), [&] { one->step(); });
    };
    animate(Running<Animation>::held());
    animate(Running<Animator>::held());
    now.lateUpdates.callEach();
    // Asks for `running_` alone, unlike the pass above, so it also takes in an Animator that was
    // switched on after this frame's start hooks.
    for (const Ref<Animator>& one : Running<Animator>::held())
        if (one && one->running_) guard("animation", one.behind(), [&] { one->showWhatHasBegun(); });
    Profiler::step("layout and drawing");
    guard("drawing", nullptr, [] { Screen::draw(); });
    Profiler::step("end of frame");
    RoutineQueue::stepEndOfFrame();
    // Runs before unreferenced objects are freed, so the references that the dying lists held are
    // gone by then.
    endDying();
    SettingsFile::saveDue();
    Worker::joinEnded();
    Object::freeUnreferenced();
    AssetSource::dropUnused();
    Profiler::endFrame();
}

/// A component that runs for the first time is started before its first update, and updated while it runs.
void World::list(Component& component) {
    State& now = state();
    // One that is switched off and on before its start can be queued twice. `startComponents`
    // skips the second entry, as `started_` is set by then.
    if (!component.started_) now.starting.emplace_back(&component);
    if (std::exchange(component.listed_, true)) return;
    std::uint32_t hooks = component.classInfo().hooks;
    if (hooks & Component::updates) now.updates.add(component);
    if (hooks & Component::lateUpdates) now.lateUpdates.add(component);
}

void World::unlist(Component& component) {
    state().updates.remove(component);
    state().lateUpdates.remove(component);
}

// Goes by index and reads the size on each turn, because an `onStart` may queue more components,
// which then start in this same pass. The reference is copied since the vector may move its
// elements as it grows. `started_` is set before the hook, so one that throws isn't tried again.
void World::startComponents() {
    std::vector<Ref<Component>>& starting = state().starting;
    for (std::size_t i = 0; i < starting.size(); ++i) {
        Ref<Component> component = starting[i];
        if (!component || !component->running_ || component->started_) continue;
        component->started_ = true;
        guard("onStart", component.behind(), [&] { component->onStart(); });
    }
    starting.clear();
}

void World::runCalls() {
    std::vector<Call>& calls = state().calls;
    std::size_t count = calls.size();  // one made now waits for the next frame at least
    for (std::size_t i = 0; i < count; ++i) {
        if (!calls[i].owner || calls[i].due > Clock::time()) continue;
        // Copied because the operation may add calls, and the vector may then move its elements.
        Call call = calls[i];
        // The interval is added to the due time, not to the present one, and a call runs once a
        // frame at most. With an interval of 0.5, due at 2.0 and the clock at 3.2, it runs now and
        // is next due at 2.5, so it catches up over the following frames.
        if (call.interval > 0)
            calls[i].due += call.interval;
        else
            calls[i].owner = nullptr;
        guard("delayed call", call.owner.behind(), [&] { call.operation(); });
    }
    std::erase_if(calls, [](const Call& call) { return !call.owner; });
}

// Each list is swapped for an empty one before its walk, so what ends may add to it. The loop goes
// on until both stay empty, with components ended before objects in each round.
void World::endDying() {
    State& now = state();
    while (!now.dyingComponents.empty() || !now.dyingObjects.empty()) {
        for (const Ref<Component>& component : std::exchange(now.dyingComponents, {})) component->end();
        for (const Ref<SceneObject>& object : std::exchange(now.dyingObjects, {})) object->end();
    }
}

void World::quit() { state().quitting = true; }
bool World::isQuitting() { return state().quitting; }

// Gathers everything before the first visit, so a hook may change the tree without upsetting the
// walk.
void World::eachComponent(const std::function<void(Component&)>& visit) {
    std::vector<Ref<Component>> all;
    for (const Ref<SceneObject>& root : roots())
        for (Ref<Component>& component : root->getBelow<Component>(true)) all.push_back(std::move(component));
    for (const Ref<Component>& component : all)
        if (component && component->created_) visit(*component);
}

void World::callQuitHooks() {
    // Set before the hooks run, so a second call, such as the one from `end`, does nothing.
    if (std::exchange(state().hasQuit, true)) return;
    eachComponent([](Component& one) { guard("onQuit", &one, [&] { one.onQuit(); }); });
    SettingsFile::saveAll();
}

void World::end() {
    callQuitHooks();
    // Walks a copy of the roots, as destroying changes the list. Roots made by end hooks are taken
    // in the next round, up to the limit.
    for (int round = 0; round < mostRoundsOfEnding && !roots().empty(); ++round)
        for (const Ref<SceneObject>& root : std::vector(roots())) root->destroyNow();
    SettingsFile::saveAll();
    RoutineQueue::clear();
    state() = State();
    Object::releaseAllHeld();
}

void World::setPaused(bool paused) {
    if (paused) Input::releaseAll();
    SoundMixer::setPaused(paused);
    eachComponent([&](Component& one) { guard("onAppPause", &one, [&] { one.onAppPause(paused); }); });
    SettingsFile::saveAll();  // a paused app may be ended without a word
}
void World::setFocused(bool focused) {
    if (!focused) Input::releaseAll();  // the app won't hear when they are lifted
    eachComponent([&](Component& one) { guard("onAppFocus", &one, [&] { one.onAppFocus(focused); }); });
}

// Gathers all the components before it compares classes, while the template version stops its walk
// at the first match.
Ref<Component> World::find(const ClassInfo& info) {
    for (const Ref<Component>& component : findAll<Component>())
        if (component->classInfo().isA(info)) return component;
    return nullptr;
}

const std::vector<Ref<SceneObject>>& World::roots() { return state().roots; }

void World::clearScene() {
    for (const Ref<SceneObject>& root : std::vector(roots()))
        if (!root->kept_ && !root->asleep_ && !root->above()) root->destroyNow();
}

}  // namespace dorvo
