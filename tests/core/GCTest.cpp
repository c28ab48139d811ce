/*
 * Drives the garbage collection by hand, without a running game: a test calls the per-frame check
 * or the release of assets many times in a row and compares what was counted. The scripts' own
 * collections are seen through a small Lua hook that the fixture installs and whose counter it
 * reads back. A camera handed to DorvoCamera stands for a 3D scene, which holds both kinds of
 * collection off.
 */
#include <gtest/gtest.h>

#include "app/DorvoGame.h"
#include "config/DorvoEngConfig.h"
#include "core/GC.h"
#include "engine/drawing/Camera.h"
#include "engine/log/Log.h"
#include "engine/time/Clock.h"
#include "scene/DorvoCamera.h"
#include "script/DorvoCallLuaTool.h"
#include "script/LuaScriptMgr.h"

namespace dorvo {
namespace {

class GCTest : public ::testing::Test {
protected:
    void SetUp() override {
        log::setPrinting(false);
        Clock::setStep(0.03);
        Clock::sample();
        SceneObject::make("UI Root")->add<LuaScriptMgr>();
        LuaScriptMgr::Instance->getLuaState();
        DorvoEngConfig::luaInit = DorvoEngConfig::scriptsStarted = true;
        LuaScriptMgr::Instance->DoString(
            "n = 0 DorvoLuaHooks = { luagc = function() n = n + 1 end } function count() return n end", "=test");
    }
    /// How often the scripts have collected after so many more frames.
    int after(int frames) {
        for (int i = 0; i < frames; ++i) GC::startCheck();
        return DorvoCallLuaTool::callLuaReInt("count");
    }
};

TEST_F(GCTest, TheScriptsCollectEveryNineSeconds) {
    EXPECT_EQ(after(270), 0);
    DorvoGame::isPause = true;
    EXPECT_EQ(after(100), 0);
    DorvoGame::isPause = false;
    // The 271st unpaused call collects although 100 paused ones lie before it, so a pause puts the
    // collection off without losing the count.
    EXPECT_EQ(after(1), 1);
    EXPECT_EQ(after(271), 2);
    Ref<Camera> camera = SceneObject::make("battle")->add<Camera>();
    DorvoCamera::add(camera);
    EXPECT_EQ(after(300), 2);  // a 3D scene is on screen
    camera->setEnabled(false);
    EXPECT_EQ(after(242), 3);
}

TEST_F(GCTest, AssetsAreReleasedAtEveryThirdCall) {
    for (int total : {0, 0, 1, 1, 1, 2}) {
        EXPECT_TRUE(GC::resGC(false));
        EXPECT_EQ(GC::luagc_total, total);
    }
    DorvoCamera::add(SceneObject::make("battle")->add<Camera>());
    // With the camera there a plain call refuses; passing true forces it through, yet the total
    // stays at 2.
    EXPECT_FALSE(GC::resGC(false));
    EXPECT_TRUE(GC::resGC(true));
    EXPECT_EQ(GC::luagc_total, 2);
}

}  // namespace
}  // namespace dorvo
