// What a described operation costs a script, beside C functions written by hand for the same job.
#include <benchmark/benchmark.h>

#include <lua.hpp>

#include "engine/object/ClassOf.h"
#include "engine/script/ScriptState.h"

using namespace dorvo;

namespace {

// Two objects with the same job share one Lua state: an Adder, whose script side is declared in
// describe, and a HandMade userdata whose metatable holds plain C functions. loop builds that
// state, compiles a script that repeats one statement, and times calls to it. The benchmark
// functions come in pairs that differ only in the statement handed to loop, so each result is to
// be read against its partner.
class Adder : public Object {
public:
    static void describe(ClassOf<Adder>& it) {
        it.extends<Object>();
        it.constructor();
        it.operation("add", &Adder::add);
        it.property("sum", &Adder::sum, &Adder::setSum);
    }
    double add(double a, double b) { return sum_ = a + b; }
    double sum() const { return sum_; }
    void setSum(double sum) { sum_ = sum; }

private:
    double sum_ = 0;
};

struct HandMade {
    double sum;
};
// luaL_checkudata raises a Lua error instead of returning when argument 1 is not a userdata with
// this metatable, so the callers use the result without a null test.
HandMade* check(lua_State* L) { return static_cast<HandMade*>(luaL_checkudata(L, 1, "HandMade")); }
int handAdd(lua_State* L) {
    HandMade* self = check(L);
    self->sum = luaL_checknumber(L, 2) + luaL_checknumber(L, 3);
    lua_pushnumber(L, self->sum);
    return 1;
}
int handGet(lua_State* L) {
    lua_pushnumber(L, check(L)->sum);
    return 1;
}
int handSet(lua_State* L) {
    check(L)->sum = luaL_checknumber(L, 2);
    return 0;
}

/// Runs a loop of `body` in a state that has both kinds of object.
void loop(benchmark::State& bench, const std::string& body) {
    Ref<ScriptState> state = create<ScriptState>();
    state->registerClass(classOf<Adder>());
    lua_State* L = state->handle();
    luaL_newmetatable(L, "HandMade");
    lua_newtable(L);
    for (auto [name, function] : {luaL_Reg{"add", handAdd}, {"get", handGet}, {"set", handSet}}) {
        lua_pushcfunction(L, function);
        lua_setfield(L, -2, name);
    }
    lua_setfield(L, -2, "__index");
    static_cast<HandMade*>(lua_newuserdata(L, sizeof(HandMade)))->sum = 0;
    // The metatable lies just below the userdata. Its copy is consumed by lua_setmetatable and the
    // userdata by lua_setglobal, which leaves the metatable itself for the final pop.
    lua_pushvalue(L, -2);
    lua_setmetatable(L, -2);
    lua_setglobal(L, "hand");
    lua_pop(L, 1);
    // The parameters hide the globals of the same names, so the statement reaches both objects as
    // locals and pays for no global lookup.
    state->run("object = Adder.New() function run(object, hand) for i = 1, 10000 do " + body + " end end", "=bench");
    Value run = state->run("local o, h = object, hand return function() run(o, h) end", "=bench");
    for (auto _ : bench) run.as<ScriptFunction>()->call({});
    // An item is one statement, so this factor must match the loop count inside the script.
    bench.SetItemsProcessed(bench.iterations() * 10000);
}

void describedOperation(benchmark::State& bench) { loop(bench, "object:add(i, 2)"); }
void handWrittenOperation(benchmark::State& bench) { loop(bench, "hand:add(i, 2)"); }
void describedPropertyRead(benchmark::State& bench) { loop(bench, "local x = object.sum"); }
void handWrittenRead(benchmark::State& bench) { loop(bench, "local x = hand:get()"); }
void describedPropertyWrite(benchmark::State& bench) { loop(bench, "object.sum = i"); }
void handWrittenWrite(benchmark::State& bench) { loop(bench, "hand:set(i)"); }

BENCHMARK(describedOperation);
BENCHMARK(handWrittenOperation);
BENCHMARK(describedPropertyRead);
BENCHMARK(handWrittenRead);
BENCHMARK(describedPropertyWrite);
BENCHMARK(handWrittenWrite);

}  // namespace

BENCHMARK_MAIN();
