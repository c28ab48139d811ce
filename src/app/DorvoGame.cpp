/*
 * Gives each part of the framework its turn in every frame and carries the app through pause,
 * return and shutdown. The engine's notices of pause and of focus both end in pauseTime() or
 * resumeTime(), where the flag isPause lets one event through for each change. appQuit() is
 * guarded in the same way by quited and takes the parts down in a fixed order. Scripts can read
 * and set the three static flags through the names in describe().
 */
#include "app/DorvoGame.h"

#include "base/FrameRate.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "core/DorvoBehaviourCache.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "core/GC.h"
#include "core/TimeManager.h"
#include "core/threads/ThreadManager.h"
#include "engine/assets/AssetSource.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "net/socket/DorvoSocketManager.h"
#include "resources/BundleLoadQueue.h"
#include "resources/ImageLoadQueue.h"
#include "resources/ResManager.h"
#include "script/LuaScriptMgr.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoInputManager.h"
#include "ui/atlases/GuiStatistics.h"
#include "ui/popups/DorvoPopupwinManager.h"
#include "update/UpdateVerControl.h"

namespace dorvo {

bool DorvoGame::touchEnabled = false;
bool DorvoGame::quited = false;
bool DorvoGame::isPause = false;

void DorvoGame::onCreated() {
    if (DorvoCore::game) DorvoDebug::LogError("DorvoGame inited");
    DorvoCore::game = Ref<DorvoGame>(this);
    forceSign = true;
}

void DorvoGame::onStart() {
    // A second start would set up the behaviour again and call changeServer() once more, the hook
    // that a derived class fills.
    if (started) return;
    startBeh();
    changeServer();
}

/// Each of these applies its own budget, so that no frame pays for everything at once. One that fails is logged, and
/// the others still get their turn.
void DorvoGame::onUpdate() {
    // The names serve the log alone. The work is done from top to bottom, and a step that needs an
    // instance is wrapped in a lambda, which looks it up in each frame.
    struct {
        const char* name;
        void (*step)();
    } steps[] = {
        {"package queue", &BundleLoadQueue::Update},
        {"picture queue", &ImageLoadQueue::Update},
        {"input", &DorvoInputManager::onFrame},
        {"memory check", &GC::startCheck},
        {"disposal", &DorvoBehaviourCache::Update},
        {"pop-ups", [] { DorvoPopupwinManager::Instance()->onUpdate(); }},
        {"resources", &ResManager::resUpdate},
        {"atlases", &GuiStatistics::Update},
        {"render queue", &DorvoCompRenderQueue::Update},
        {"frame rate", &FrameRate::measure},
        {"package store", &UpdateVerControl::Update},
    };
    for (auto& one : steps) {
        try {
            one.step();
        } catch (const std::exception& error) {
            log::exception(one.name, error);
        }
    }
    // Stands outside the loop, so an exception thrown here isn't caught by it.
    gestures_.update(touchEnabled);
}

void DorvoGame::onAppPause(bool paused) {
    DorvoDebug::Log("OnApplicationPause", paused);
    // A phone can report one move to the background both as a pause and as a loss of focus; the
    // second report then changes nothing.
    paused ? pauseTime() : resumeTime();
    if (const Ref<WriteChatLogThread>& chat = ThreadManager::Instance()->writeLogThread3; chat && paused)
        chat->runNow();  // a paused app may be ended without a word
}

void DorvoGame::onAppFocus(bool focused) {
    DorvoDebug::Log("OnApplicationFocus", focused);
    focused ? resumeTime() : pauseTime();
}

void DorvoGame::pauseTime() {
    // The flag is changed before the event goes out, so a listener that calls this again returns
    // here.
    if (std::exchange(isPause, true)) return;
    trace("pauseTime");
    dispatchEvent(DorvoEventEnum::ApplicationPause);
}

void DorvoGame::resumeTime() {
    if (!std::exchange(isPause, false)) return;
    trace("resumeTime");
    // Skipped while no server time is known, that is, while the timer is 0. It has to come before
    // the event.
    if (TimeManager::serverTimer > 0) DorvoTimeUtils::advanceServerTime();  // listeners bring countdowns up to date
    dispatchEvent(DorvoEventEnum::ApplicationFocus);
}

void DorvoGame::appQuit() {
    // Set at the very beginning, so that a call that comes back here during the shutdown ends at
    // once.
    if (std::exchange(quited, true)) return;
    log::information("---appQuit");
    World::quit();  // when a script has asked for it, nothing else would end the frames
    // Stores, sockets and threads are closed while the script state still exists; it is destroyed
    // after them.
    UpdateVerControl::closeAll();
    DorvoSocketManager::closeAll();
    ThreadManager::Instance()->close();
    if (LuaScriptMgr::Instance) LuaScriptMgr::Instance->Destroy();
    if (ToolUtils::isPC()) AssetSource::releaseUnused();
}

void DorvoGame::describe(ClassOf<DorvoGame>& it) {
    it.extends<DorvoBaseLua>();
    it.operation("onCreated", &DorvoGame::onCreated);
    it.operation("onStart", &DorvoGame::onStart);
    it.operation("changeServer", &DorvoGame::changeServer);
    it.operation("onUpdate", &DorvoGame::onUpdate);
    it.operation("onQuit", &DorvoGame::onQuit);
    it.operation("pauseTime", &DorvoGame::pauseTime);
    it.operation("resumeTime", &DorvoGame::resumeTime);
    it.variable("touchEnabled", &DorvoGame::touchEnabled);
    it.variable("quited", &DorvoGame::quited);
    it.variable("isPause", &DorvoGame::isPause);
}
DORVO_CLASS(DorvoGame);

}  // namespace dorvo
