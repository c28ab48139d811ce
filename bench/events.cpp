// What it costs to send an event: to many listeners, beside calling as many plain function objects, and from a script
// to a script's listener, beside the same written by hand. And what it costs to come and go among many listeners.
#include <benchmark/benchmark.h>

#include <functional>
#include <lua.hpp>

#include "core/DorvoBehaviour.h"
#include "core/DorvoDyBehaviour.h"
#include "core/EventDispatcher.h"
#include "engine/object/ClassOf.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptState.h"

using namespace dorvo;

namespace {

// Sending is measured on two levels, each beside a bare counterpart. In C++, dispatch goes through
// an EventDispatcher and callFunctions through a plain list, and both add to this counter so that
// the calls have an effect. In Lua, scriptListener and scriptListenerByHand only prepare a sender
// and an event, and sendFromScript then runs the same loop over either. comeAndGo sends nothing
// and times adding and removing alone.
int heard = 0;

class Listener : public DorvoBehaviour {
public:
    static void describe(ClassOf<Listener>& it) { it.extends<DorvoBehaviour>(); }
    void hear(DorvoEvent& event) { heard += event.index; }
};

void dispatch(benchmark::State& bench) {
    std::vector<Ref<Listener>> listeners;
    Ref<EventDispatcher> dispatcher = create<EventDispatcher>();
    for (int i = 0; i < bench.range(0); ++i) {
        listeners.push_back(SceneObject::make()->add<Listener>());
        dispatcher->addEventListener("onClickEvent", {listeners.back(), &Listener::hear});
    }
    // One event serves all passes, so making it is not part of the result.
    Ref<DorvoEvent> event = create<DorvoEvent>("onClickEvent");
    for (auto _ : bench) benchmark::DoNotOptimize(dispatcher->dispatchEvent(event));
}

void callFunctions(benchmark::State& bench) {
    std::vector<std::function<void(DorvoEvent&)>> functions;
    // A global cannot be captured directly. The named capture gives each function object a
    // reference of its own, so it carries some state as a listener does.
    for (int i = 0; i < bench.range(0); ++i)
        functions.push_back([&heard = heard](DorvoEvent& event) { heard += event.index; });
    Ref<DorvoEvent> event = create<DorvoEvent>("onClickEvent");
    for (auto _ : bench) {
        for (auto& function : functions) function(*event);
        benchmark::DoNotOptimize(heard);
    }
}

void comeAndGo(benchmark::State& bench) {
    std::vector<Ref<Listener>> listeners;
    for (int i = 0; i < bench.range(0); ++i) listeners.push_back(create<Listener>());
    Ref<EventDispatcher> dispatcher = create<EventDispatcher>();
    for (auto _ : bench) {
        for (const Ref<Listener>& one : listeners) dispatcher->addEventListener("x", {one, &Listener::hear});
        // Listeners leave in the order in which they came. An item is one coming and going, so
        // comparing 100 with 10,000 listeners shows whether the cost of each grows with their
        // number.
        for (const Ref<Listener>& one : listeners) dispatcher->removeEventListener("x", {one, &Listener::hear});
        Object::freeUnreferenced();
    }
    bench.SetItemsProcessed(bench.iterations() * bench.range(0));
}

// Events sent by one call from C++. The benchmark counts each event as an iteration, so the cost
// of entering the script is spread over 1,000 of them.
constexpr int eventsARun = 1000;

/// Lets a script send events to its own listener, through whatever `setUp` calls `sender` and `event`.
void sendFromScript(benchmark::State& bench, ScriptState& state, const std::string& setUp) {
    // setUp is pasted in after the listener, so it can name it. It has to leave behind locals
    // called sender and event, which the returned function keeps using.
    std::string chunk = "local heard = 0 local function listener(event) heard = heard + 1 end " + setUp +
                        " return function(count) for i = 1, count do sender:dispatchEvent(event) end return heard end";
    Ref<ScriptFunction> send = state.run(chunk, "=bench").as<ScriptFunction>();
    while (bench.KeepRunningBatch(eventsARun)) send->call({eventsARun});
    // A call with 0 sends nothing and only returns the script's count, which must equal the number
    // of events timed.
    if (send->call({0}).int64() != bench.iterations()) bench.SkipWithError("the listener has missed events");
    state.close();
}

void scriptListener(benchmark::State& bench) {
    Ref<ScriptState> state = create<ScriptState>();
    // Both classes have to be registered before the chunk runs, because it creates an object of
    // each.
    state->registerClass(classOf<DorvoDyBehaviour>());
    state->registerClass(classOf<DorvoEvent>());
    sendFromScript(bench, *state, R"(
        local sender, event = DorvoDyBehaviour.New(), DorvoEvent.New('onClickEvent')
        sender:addEventListener('onClickEvent', listener))");
}

/// The least that a binding must do: check both objects, find the listeners by name, and call each under protection.
int dispatchByHand(lua_State* script) {
    using Sender = std::map<std::string, std::vector<int>>;
    // The userdata holds only a pointer to the C++ object, hence the second level. A wrong
    // argument raises a Lua error here.
    Sender* sender = *static_cast<Sender**>(luaL_checkudata(script, 1, "Sender"));
    std::string* name = *static_cast<std::string**>(luaL_checkudata(script, 2, "Event"));
    // at() throws for a name that has no entry, so listen must have been called first.
    for (int listener : sender->at(*name)) {
        // Pushes the function and then the event. lua_pcall takes both off again, and after an
        // error only its message is left to pop, so a failing listener neither stops the others
        // nor lets the stack grow.
        lua_rawgeti(script, LUA_REGISTRYINDEX, listener);
        lua_pushvalue(script, 2);
        if (lua_pcall(script, 1, 0, 0)) lua_pop(script, 1);
    }
    return 0;
}

void scriptListenerByHand(benchmark::State& bench) {
    // These are static because Lua accepts only plain C functions: the lambda given to
    // lua_register may not capture anything, yet it has to reach both.
    static std::map<std::string, std::vector<int>> sender;
    static std::string name = "onClickEvent";
    Ref<ScriptState> state = create<ScriptState>();
    lua_State* script = state->handle();
    auto expose = [&](const char* kind, void* object) {
        *static_cast<void**>(lua_newuserdata(script, sizeof object)) = object;
        // The kind names the metatable, which dispatchByHand checks, as well as the global through
        // which the script finds the object.
        luaL_newmetatable(script, kind);
        lua_pushcfunction(script, dispatchByHand);
        lua_setfield(script, -2, "dispatchEvent");
        // The metatable becomes its own __index, so looking up dispatchEvent on the userdata finds
        // it there.
        lua_pushvalue(script, -1);
        lua_setfield(script, -2, "__index");
        lua_setmetatable(script, -2);
        lua_setglobal(script, kind);
    };
    expose("Sender", &sender);
    expose("Event", &name);
    lua_register(script, "listen", [](lua_State* script) {
        // luaL_ref takes the listener off the stack and keeps it from being collected. Assigning a
        // new list drops the number from an earlier run, which belonged to another state.
        sender[name] = {luaL_ref(script, LUA_REGISTRYINDEX)};
        return 0;
    });
    sendFromScript(bench, *state, "local sender, event = Sender, Event listen(listener)");
}

BENCHMARK(scriptListener);
BENCHMARK(scriptListenerByHand);
BENCHMARK(comeAndGo)->Arg(100)->Arg(10000);
BENCHMARK(dispatch)->Arg(1)->Arg(10)->Arg(100);
BENCHMARK(callFunctions)->Arg(1)->Arg(10)->Arg(100);

}  // namespace

BENCHMARK_MAIN();
