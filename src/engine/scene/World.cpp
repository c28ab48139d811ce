#include "engine/scene/World.h"

#include <algorithm>

#include "engine/assets/AssetSource.h"
#include "engine/assets/Scenes.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/net/WebRequest.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/WorldState.h"
#include "engine/threads/Background.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"
#include "engine/ui/EventSystem.h"

namespace dorvo {
namespace {

std::string originOf(const char* hook, const Object* object) {
    return std::string(hook) + (object ? " of " + object->toText() : "");
}

/// Calls one hook on each component of a list. The handler stands outside the loop, so that a frame without errors
/// pays nothing for it.
void callEach(const std::vector<Component*>& list, const char* name, void (Component::*hook)(),
              bool (*wanted)(const Component&)) {
    std::size_t i = 0;
    while (i < list.size()) {
        try {
            for (; i < list.size(); ++i)
                if (list[i] && wanted(*list[i])) (list[i]->*hook)();
        } catch (const std::exception& error) {
            log::exception(originOf(name, list[i]), error);
            ++i;
        }
    }
}

}  // namespace

World::State& World::state() {
    static State state;
    return state;
}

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
    Input::sample();
    EventSystem::frame();
    WebRequest::deliverAll();
    Background::finishReady();
    Scenes::switchReady();
    startComponents();
    callEach(now.updates, "onUpdate", &Component::onUpdate, [](const Component& one) { return one.running_ && one.started_; });
    RoutineQueue::step();
    runCalls();
    callEach(now.lateUpdates, "onLateUpdate", &Component::onLateUpdate,
             [](const Component& one) { return one.running_ && one.started_; });
    guard("drawing", nullptr, [] { Screen::draw(); });
    RoutineQueue::stepEndOfFrame();
    endDying();
    Worker::joinEnded();
    Object::freeUnreferenced();
    AssetSource::dropUnused();
}

/// A component that runs for the first time is started before its first update, and updated while it runs.
void World::list(Component& component) {
    State& now = state();
    if (!component.started_) now.starting.emplace_back(&component);
    if (std::exchange(component.listed_, true)) return;
    std::uint32_t hooks = component.classInfo().hooks;
    if (hooks & Component::updates) now.updates.push_back(&component);
    if (hooks & Component::lateUpdates) now.lateUpdates.push_back(&component);
}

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
        Call call = calls[i];
        if (call.interval > 0) calls[i].due += call.interval;
        else calls[i].owner = nullptr;
        guard("delayed call", call.owner.behind(), [&] { call.operation(); });
    }
    std::erase_if(calls, [](const Call& call) { return !call.owner; });
}

void World::endDying() {
    State& now = state();
    while (!now.dyingComponents.empty() || !now.dyingObjects.empty()) {
        for (const Ref<Component>& component : std::exchange(now.dyingComponents, {})) {
            if (!component) continue;
            Ref<SceneObject> object = component->owner();
            component->end();
            std::erase_if(object->components_, [&](auto& one) { return one.behind() == component.behind(); });
        }
        for (const Ref<SceneObject>& object : std::exchange(now.dyingObjects, {})) object->end();
    }
    for (auto* list : {&now.updates, &now.lateUpdates})
        std::erase_if(*list, [](const Component* one) { return one->isDestroyed(); });
}

void World::quit() { state().quitting = true; }
bool World::isQuitting() { return state().quitting; }

void World::eachComponent(const std::function<void(Component&)>& visit) {
    std::vector<Ref<Component>> all;
    for (const Ref<SceneObject>& root : roots())
        for (Ref<Component>& component : root->getBelow<Component>(true)) all.push_back(std::move(component));
    for (const Ref<Component>& component : all)
        if (component && component->created_) visit(*component);
}

void World::callQuitHooks() {
    if (std::exchange(state().hasQuit, true)) return;
    eachComponent([](Component& one) { guard("onQuit", &one, [&] { one.onQuit(); }); });
}

void World::end() {
    callQuitHooks();
    for (const Ref<SceneObject>& root : std::vector(roots())) root->destroyNow();
    RoutineQueue::clear();
    state() = {};
    Object::releaseAllHeld();
}

void World::setPaused(bool paused) {
    eachComponent([&](Component& one) { guard("onAppPause", &one, [&] { one.onAppPause(paused); }); });
}
void World::setFocused(bool focused) {
    eachComponent([&](Component& one) { guard("onAppFocus", &one, [&] { one.onAppFocus(focused); }); });
}

Ref<Component> World::find(const ClassInfo& info) {
    for (const Ref<Component>& component : findAll<Component>())
        if (component->classInfo().isA(info)) return component;
    return nullptr;
}

const std::vector<Ref<SceneObject>>& World::roots() { return state().roots; }

void World::clearScene() {
    for (const Ref<SceneObject>& root : std::vector(roots()))
        if (!root->kept_ && !root->asleep_) root->destroyNow();
}

}  // namespace dorvo
