#include <gtest/gtest.h>

#include "config/DorvoEngConfig.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "script/DorvoCallLuaTool.h"
#include "script/LuaScriptMgr.h"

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

TEST_F(CallsTest, AnswersAreConvertedStrictly) {
    run("T = { give = function(what) return ({ a = 2.9, b = -2.9, c = 0/0, d = 1e10, e = 'x', f = true, g = '12' })[what] end }");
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

}  // namespace
}  // namespace dorvo
