/*
 * Runs three clean-ups, each on its own frame counter, and all or some of them on demand.
 * startCheck advances the counters and also finishes the countdown that runNow leaves in update_n.
 * The switches can be changed through the variables that describe registers.
 */
#include "core/GC.h"

#include <malloc.h>

#include "app/GameMain.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoDebug.h"
#include "core/DorvoTimeUtils.h"
#include "core/WatchFun.h"
#include "engine/assets/AssetSource.h"
#include "scene/DorvoCamera.h"
#include "script/LuaScriptMgr.h"

namespace dorvo {

bool GC::gc_enabled = true;
std::int32_t GC::luagc_total = 0;
bool GC::lua_Gc = true;
bool GC::lua_Gc2 = true;
bool GC::lua_Gc3 = true;
std::int32_t GC::check_n = 0, GC::check_n2 = 0, GC::check_n3 = 0, GC::update_n = -1, GC::calls_ = 0;

void GC::gc1() {
    if (LuaScriptMgr::Instance) LuaScriptMgr::Instance->LuaGC();
}
void GC::gc2() { malloc_trim(0); }
void GC::gc3() { AssetSource::releaseUnused(); }

// With the scene camera on nothing is released: a forced call answers true, an unforced one false
// without being counted. Otherwise unforced calls 1 and 2 merely answer true, and call 3 releases.
bool GC::resGC(bool force) {
    if (DorvoCamera::checkCamEnabled()) return force;
    if (!force) {
        if (++calls_ % 3 != 0) return true;
        ++luagc_total;
    }
    gc3();
    DorvoDebug::Log("gc UnloadUnusedAssets");
    return true;
}

void GC::startCheck() {
    if (!gc_enabled || DorvoGame::isPause || !DorvoEngConfig::scriptsStarted) return;
    // After runNow(5) the fifth frame brings this to 0 and cleans up everything; the frame after
    // that takes it to -1, where it rests.
    if (update_n >= 0 && --update_n == 0) return runNow(0);

    // At a target of 30 the first turns come at frames 271, 541 and 691 if nothing delays them.
    std::int32_t second = DorvoEngConfig::targetFrameRate;
    if (++check_n > 9 * second && LuaScriptMgr::Instance) {
        if (!(lua_Gc && DorvoCamera::checkCamEnabled()) && lua_Gc3) {
            gc1();
            DorvoDebug::Log("gc startCheck");
        }
        // Also after a collection that was held back, which then waits a full period.
        check_n = 0;
    }
    // Not right after a frame that took too long: then it is tried again in the next.
    if (++check_n2 > 18 * second && (!lua_Gc2 || DorvoTimeUtils::getDeltaTimeFrame() == 0)) {
        resGC(true);
        check_n2 = 0;
    }
    if (++check_n3 > 23 * second) {
        gc2();
        DorvoDebug::Log("gc Collect");
        check_n3 = 0;
    }
}

void GC::runNow(std::int32_t n) {
    if (!GameMain::Instance()) return;
    if (n == 1) {
        WatchFun::start();
        gc3();
        WatchFun::stop("gc2");
    } else if (n == 0) {
        WatchFun::start();
        // The scripts go first, since their collection can free assets for gc3 to release;
        // malloc_trim comes last, to return what both have freed.
        gc1();
        gc3();
        gc2();
        WatchFun::stop("gc1");
    } else {
        update_n = n;
    }
    DorvoDebug::profileLog("------gc------", n);
}

void GC::describe(ClassOf<GC>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("runNow", &runNow);
    it.function("startCheck", &startCheck);
    it.function("gc1", &gc1);
    it.function("gc2", &gc2);
    it.function("gc3", &gc3);
    it.function("resGC", &resGC);
    it.variable("gc_enabled", &gc_enabled);
    it.variable("luagc_total", &luagc_total);
    it.variable("lua_Gc", &lua_Gc);
    it.variable("lua_Gc2", &lua_Gc2);
    it.variable("lua_Gc3", &lua_Gc3);
}
DORVO_CLASS(GC);

}  // namespace dorvo
