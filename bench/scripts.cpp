// Calls from the framework into scripts beside the same by hand, and what it takes to make classes known to a state.
#include <benchmark/benchmark.h>

#include <chrono>
#include <lua.hpp>

#include "config/DorvoEngConfig.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "script/DorvoCallLuaTool.h"
#include "script/LuaScriptMgr.h"

using namespace dorvo;

namespace {

lua_State* startedScripts() {
    log::setPrinting(false);
    Folders::set({".", ".", ".", "."});
    if (!LuaScriptMgr::Instance) SceneObject::make("UI Root")->add<LuaScriptMgr>();
    DorvoEngConfig::luaInit = true;
    lua_State* script = LuaScriptMgr::Instance->GetL();
    LuaScriptMgr::Instance->DoString("Shop = { price = function(item, count) return item * count end }", "=bench");
    return script;
}

void callThroughTheGate(benchmark::State& bench) {
    startedScripts();
    for (auto _ : bench) benchmark::DoNotOptimize(DorvoCallLuaTool::callLuaReInt("Shop.price", 3, 4));
}

void callByHand(benchmark::State& bench) {
    lua_State* script = startedScripts();
    for (auto _ : bench) {
        lua_getglobal(script, "Shop");
        lua_getfield(script, -1, "price");
        lua_pushnumber(script, 3);
        lua_pushnumber(script, 4);
        lua_pcall(script, 2, 1, 0);
        benchmark::DoNotOptimize(lua_tonumber(script, -1));
        lua_pop(script, 2);
    }
}

class Part : public Object {
public:
    static void describe(ClassOf<Part>& it) { it.extends<Object>(); }
    std::int32_t read() const { return 0; }
    void write(std::int32_t) {}
};

/// Classes with the names of a whole catalogue: 100 of them with 30 names each, one below the other in lines of five.
std::vector<ClassInfo*> madeUpClasses() {
    std::vector<ClassInfo*> classes;
    for (int number = 0; number < 100; ++number) {
        auto* info = new ClassInfo;
        ClassOf<Part> it(*info);
        std::string own = std::to_string(number);
        for (int i = 0; i < 20; ++i) it.operation("operation" + own + "_" + std::to_string(i), &Part::write);
        for (int i = 0; i < 10; ++i) it.property("property" + own + "_" + std::to_string(i), &Part::read, &Part::write);
        info->settle(number % 5 ? classes.back() : &classOf<Object>(), "Class" + own, sizeof(Part));
        classes.push_back(info);
    }
    return classes;
}

/// 3,000 names in 40 steps, as the spread registration takes them: the longest step is what a player could notice.
void registerInSteps(benchmark::State& bench) {
    static const std::vector<ClassInfo*> classes = madeUpClasses();
    double total = 0;
    for (auto _ : bench) {
        Ref<ScriptState> state = create<ScriptState>();
        double longest = 0;
        for (std::size_t step = 0; step < 40; ++step) {
            auto start = std::chrono::steady_clock::now();
            for (std::size_t i = classes.size() * step / 40; i < classes.size() * (step + 1) / 40; ++i)
                state->registerClass(*classes[i]);
            std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
            longest = std::max(longest, taken.count());
        }
        total += longest;
    }
    bench.counters["longest step in ms"] = total / static_cast<double>(bench.iterations());
}

BENCHMARK(callThroughTheGate);
BENCHMARK(callByHand);
BENCHMARK(registerInSteps)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
