/*
 * Checks calls from C++ into scripts by name: how answers are converted, which names count as
 * functions, how errors travel and when calls are turned away. The fixture makes a LuaScriptMgr
 * and raises luaInit, without which the gate answers with defaults; the tests then define globals
 * with run and call them through DorvoCallLuaTool. The proxy tests add script tables that note the
 * calls they get, so the tests can compare what CSUserProxy and the item renderer send with what
 * they return.
 */
#include <gtest/gtest.h>

#include <lua.hpp>

#include "app/DorvoGame.h"
#include "config/DorvoEngConfig.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "script/CSUserProxy.h"
#include "script/DorvoCallLuaFun.h"
#include "script/DorvoCallLuaTool.h"
#include "script/LuaScriptMgr.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

class CallsTest : public testing::Test {
protected:
    void SetUp() override {
        SceneObject::make("UI Root")->add<LuaScriptMgr>();
        LuaScriptMgr::Instance->getLuaState();
        DorvoEngConfig::luaInit = true;
    }
    void run(const std::string& chunk) { LuaScriptMgr::Instance->DoString(chunk, "=test"); }
};

using Gate = DorvoCallLuaTool;

// Fractions are cut toward zero, so 2.9 gives 2 and -2.9 gives -2. NaN becomes 0, and 1e10 stops
// at the largest 32-bit number but fits the long. The text '12' is read as a number while 'x'
// throws. A nil answer is an empty optional for text and an error for a boolean.
TEST_F(CallsTest, AnswersAreConvertedStrictly) {
    run("T = { give = function(what) return ({ a = 2.9, b = -2.9, c = 0/0, d = 1e10, e = 'x', f = true, g = '12' "
        "})[what] end }");
    EXPECT_EQ(Gate::callLuaReInt("T.give", "a"), 2);
    EXPECT_EQ(Gate::callLuaReInt("T.give", "b"), -2);
    EXPECT_EQ(Gate::callLuaReInt("T.give", "c"), 0);
    EXPECT_EQ(Gate::callLuaReInt("T.give", "d"), 2147483647);
    EXPECT_EQ(Gate::callLuaReLong("T.give", "d"), 10000000000);
    EXPECT_EQ(Gate::callLuaReInt("T.give", "g"), 12);
    EXPECT_EQ(Gate::callLuaReFloat("T.give", "c"), 0);
    EXPECT_EQ(Gate::callLuaReStr("T.give", "e"), "x");
    EXPECT_EQ(Gate::callLuaReStr("T.give", "a"), "2.9");
    EXPECT_EQ(Gate::callLuaReStr("T.give", "nothing"), std::nullopt);
    EXPECT_TRUE(Gate::callLuaReBool("T.give", "f"));
    EXPECT_THROW(Gate::callLuaReBool("T.give", "nothing"), ScriptError);
    EXPECT_THROW(Gate::callLuaReInt("T.give", "e"), ScriptError);
}

// A dotted name is followed through tables and their metatables, and something is called if a
// function is really found there. f returns 5, so 0 means that nothing was called.
TEST_F(CallsTest, OnlyAFunctionOfThatNameIsCalled) {
    // Sealed raises an error for unknown names, Inventive returns f whatever the name, and
    // Throwing raises f itself as the error. Module falls back to the globals, so Module.f must
    // not pass for a member. The last line notes each lookup of a missing global in asked.
    run(R"(
function f() return 5 end
T = setmetatable({ value = 1, plain = f }, { __index = { inherited = f } })
Deep = { er = { f = f } }
local function readBy(index) return setmetatable({}, { __index = index }) end
Class = readBy(readBy(function(_, name) return ({ f = f })[name] end))
Sealed = readBy(function(_, name) return ({ f = f })[name] or error("there is no " .. name) end)
Inventive = readBy(function() return f end)
Throwing = readBy(function() error(f) end)
Module = readBy(_G)
asked = ""
setmetatable(_G, { __index = function(_, name) asked = asked .. name end })
)");
    struct {
        const char* name;
        int answer;
    } cases[] = {
        {"T.plain", 5},  {"f", 5},          {"Deep.er.f", 5},   {"T.inherited", 5},
        {"T.value", 0},  {"T.nothing", 0},  {"No.thing", 0},    {"f.f", 0},
        {"", 0},         {".", 0},          {"Class.f", 5},     {"Class.g", 0},
        {"Sealed.f", 5}, {"Sealed.g", 0},   {"Inventive.f", 0}, {"Module.f", 0},
        {"Module.g", 0}, {"Throwing.f", 0},
    };
    for (auto& one : cases) EXPECT_EQ(Gate::callLuaReInt(one.name), one.answer) << one.name;
    // Looking for a name such as No.thing must not set off the __index of the globals, which in a
    // game might raise an error for undeclared names.
    EXPECT_EQ(LuaScriptMgr::Instance->getLuaState()->run("return asked", "=test").toText(), "") << "of the globals";
    // T.plain was called before under this name, so a function remembered from that call would
    // still answer 5.
    run("function T.plain() return 6 end");
    EXPECT_EQ(Gate::callLuaReInt("T.plain"), 6);
}

// The C++ caller gets the message and the trace, and the Lua stack has its old height after a
// failure as well as after nested calls.
TEST_F(CallsTest, AScriptErrorReachesTheCallerAndLeavesNothingBehind) {
    run("function fail() error('broken') end function nest(n) if n > 0 then return again(n - 1) end return 7 end");
    Ref<LuaState> state = LuaScriptMgr::Instance->getLuaState();
    // again calls back through the gate, so nest(5) goes through C++ five more times down to
    // nest(0), which returns 7.
    state->native("again", +[](std::int32_t n) { return Gate::callLuaReInt("nest", n); })->push(state->handle());
    lua_setglobal(state->handle(), "again");
    int top = lua_gettop(state->handle());
    try {
        Gate::callLua("fail");
        FAIL();
    } catch (const ScriptError& error) {
        EXPECT_STREQ(error.what(), "test:1: broken");
        EXPECT_NE(error.trace().find("in function <test:1>"), std::string::npos) << error.trace();
    }
    EXPECT_EQ(Gate::callLuaReInt("nest", 5), 7);
    EXPECT_EQ(lua_gettop(state->handle()), top);
}

// Either flag alone closes the gate. The answer is then an empty text, not the empty optional of a
// nil, and called staying none proves that f didn't run.
TEST_F(CallsTest, TheGateIsShutBeforeTheScriptsAreReadyAndAfterQuit) {
    run("function f() called = true return 'x' end");
    DorvoEngConfig::luaInit = false;
    EXPECT_EQ(Gate::callLuaReStr("f"), "");
    DorvoEngConfig::luaInit = true;
    DorvoGame::quited = true;
    EXPECT_EQ(Gate::callLuaReStr("f"), "");
    EXPECT_TRUE(LuaScriptMgr::Instance->getLuaState()->run("return called", "=test").isNone());
}

/// With the proxy registry that scripts bring along.
class ProxyTest : public CallsTest {
protected:
    void SetUp() override {
        CallsTest::SetUp();
        log::setPrinting(false);
        run(R"(
calls, data = "", { name = "Ada", level = 4, at = "1,2,3" }
local function note(...) calls = calls .. table.concat({ ... }, " ") .. "; " end
LuaDataProxy = {
    getTableAttri = function(id, key) note("get", id, key) return data[key] end,
    setTableAttri = function(id, key, value) note("set", id, key) data[key] = value end,
    callTableFun = function(id, name, ...) note("call", id, name, ...) end,
    callTableFunRet = function(id, name, ...) note("ask", id, name, ...) return 5 end,
    removeByIdFromCS = function(id) note("remove", id) end,
}
DorvoLuaHooks = { registerItemRendererBehaviour = function(item, ...) note("item", ...) end }
)");
    }
    // Clears the notes as it returns them, so each expectation covers the calls since the previous
    // one.
    std::string happened() {
        return LuaScriptMgr::Instance->getLuaState()->run("local all = calls calls = '' return all", "=test").toText();
    }
};

// Setting the same id again does nothing; another id first sends releasePID to the table held so
// far.
TEST_F(ProxyTest, AHandleReleasesItsTableBeforeItTakesAnother) {
    CSUserProxy user;
    user.setUser(7);
    user.setUser(7);
    EXPECT_EQ(happened(), "");
    user.setUser(9);
    EXPECT_EQ(happened(), "call 7 releasePID; ");
    EXPECT_EQ(user.getstr("name"), "Ada");
    EXPECT_EQ(user.getInt("level"), 4);
    EXPECT_EQ(user.getVector3("at"), Vector3(1, 2, 3));
    user.setint("level", 5);
    user.callFun("jump", 3, "high");
    EXPECT_EQ(user.callFunReLong("age"), 5);
    EXPECT_EQ(happened(), "get 9 name; get 9 level; get 9 at; set 9 level; call 9 jump 3 high; ask 9 age; ");
    // With the gate shut a number reads as 0, whereas a handle without a user gives -100 further
    // down. The two cases stay distinguishable, and the latter doesn't call the script.
    DorvoEngConfig::luaInit = false;
    EXPECT_EQ(user.getInt("level"), 0);
    DorvoEngConfig::luaInit = true;
    user.disposeUser();
    EXPECT_EQ(happened(), "call 9 releasePID; ");
    EXPECT_EQ(user.getInt("level"), -100);
    EXPECT_EQ(user.callFunReInt("age"), -100);
    EXPECT_EQ(user.getstr("name"), "");
    EXPECT_EQ(happened(), "");
}

// The second registration is refused and leaves the first class in place. Ids of 0 and below are
// dropped before they reach the script.
TEST_F(ProxyTest, AnItemGetsItsScriptClassOnce) {
    Ref<DorvoItemRender> item = SceneObject::make("item")->add<DorvoItemRender>();
    EXPECT_TRUE(DorvoCallLuaFun::registerItemRendererBehaviour(item, "HeroCell", 2, "bag", 31));
    EXPECT_FALSE(DorvoCallLuaFun::registerItemRendererBehaviour(item, "OtherCell", 2, "bag", 31));
    EXPECT_EQ(item->itemRendererClassLua, "HeroCell");
    EXPECT_EQ(happened(), "item HeroCell 2 bag 31; ");
    Gate::removeByIdFromCS(0);
    Gate::removeByIdFromCS(-3);
    Gate::removeByIdFromCS(3);
    EXPECT_EQ(happened(), "remove 3; ");
}

}  // namespace
}  // namespace dorvo
