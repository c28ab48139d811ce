/*
 * Sends log lines to two file writers and brings engine errors to the player. HandleLog listens to
 * the engine's log and passes errors to updateServer, which writes them down and queues them under
 * errorLock. A frame listener runs showErrors, which empties the queue, opens the error pop-up and
 * sends an event. Listening starts with registerLogCallback, and HandleLog itself ends it when
 * logging has been switched off, except in the Windows player.
 */
#include "core/WriteLog.h"

#include <mutex>
#include <vector>

#include "app/GameMain.h"
#include "app/GameuiPanel.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "core/TimeManager.h"
#include "core/threads/WriteLogThread.h"
#include "engine/platform/Platform.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

// They live to the very end: anything may still log.
WriteLogThread& outLog() {
    static auto* writer = new WriteLogThread("outLog.txt", WriteLogThread::Early::keep);
    return *writer;
}
WriteLogThread& outWarning() {
    static auto* writer = new WriteLogThread("outWarning.txt", WriteLogThread::Early::drop);
    return *writer;
}

bool stopped = false;
std::atomic<bool> registered = false;
std::atomic<int> listener = 0;  // 0: not listening

/// Errors on their way to the main thread, which shows them.
struct GameError {
    std::string message, stack;
};
std::mutex errorLock;
std::vector<GameError> errors;
std::int32_t errorTimer = 0;
thread_local bool showing = false;  // an error in the error pop-up doesn't open another one
bool windowAsked = false;           // and it isn't known yet what came of that

void openWindow(const std::string& sign, const GameError& error) {
    DorvoPopupwinManager::Instance()->movePopwinFront();
    Ref<DorvoPopupwinData> popup = create<DorvoPopupwinData>();
    popup->isTop = true;
    popup->setPopSign(sign);
    popup->popCls = "GameErrorPopwin";
    popup->data = error.message;
    popup->data2 = error.stack;
    // Set before the call, so that showErrors looks into the outcome even if opening throws.
    windowAsked = true;
    DorvoPopupwinManager::Instance()->openPopupwin(popup);
}

}  // namespace

void WriteLog::run() {
    outLog().reset();
    outWarning().reset();
}

void WriteLog::startWriters() {
    // Only the line with the path depends on this; both writers are told to run either way.
    if (!outLog().isRunning()) log::information(">>>" + CacheFolder::path + "/outLog.txt");
    outLog().run();
    outWarning().run();
}
void WriteLog::stopWriters() {
    outLog().killThread();
    outWarning().killThread();
    stopped = true;
}
void WriteLog::resumeWriters() {
    // Starts the writers only if stopWriters ended them, and only once for each such stop.
    if (std::exchange(stopped, false)) startWriters();
}

void WriteLog::Log(std::string line) {
    if (line.empty()) return;
    // On a release device the line goes straight to the file writer; elsewhere it goes to the
    // engine's log.
    if (ToolUtils::isRelease() && !ToolUtils::isPC())
        writeLog(std::move(line));
    else
        log::information(line);
}

void WriteLog::writeLog(std::string line) {
    if (!line.empty() && DorvoDebug::luaSetLogEnabled) outLog().pushLog(std::move(line));
}
void WriteLog::Log3(const std::string& line) {
    if (!line.empty() && DorvoDebug::luaSetLogEnabled) outWarning().pushLog(line);
}
void WriteLog::Log2(const std::string& line) {
    if (!ToolUtils::isPC()) writeLog(line);
}

void WriteLog::registerLogCallback(bool force) {
    // The exchange lets a single caller through, even when two threads register at once.
    if (registered.exchange(true)) return;
    if (!ToolUtils::isEditor() && !ToolUtils::isWinPlayer() && !DorvoCore::isTest2() && !force && !DorvoDebug::enabled)
        return;
    DorvoDebug::Log("--RegisterLogCallback--");
    listener = log::listen(&WriteLog::HandleLog);
    // The frame listener outlives unRegisterLogCallback, so registering again mustn't add a second
    // one.
    if (errorTimer) return;
    errorTimer = TimeManager::Instance()->addFrameListener([](const Arguments&) { showErrors(); }, "WriteLog");
    // Errors are to be shown while the game is paused, too.
    TimeManager::Instance()->skipPause(errorTimer, true);
}

void WriteLog::unRegisterLogCallback() {
    // Swapping in 0 gives the id to one caller only, so the listener isn't taken off twice.
    if (int id = listener.exchange(0)) log::stopListening(id);
    registered = false;
    DorvoDebug::Log("--unRegisterLogCallback--");
}

void WriteLog::HandleLog(const log::Line& line) {
    if (!ToolUtils::isWinPlayer() && !(DorvoDebug::enabled && DorvoDebug::luaSetLogEnabled))
        return unRegisterLogCallback();
    if (ToolUtils::isEditor() || ToolUtils::isWinPlayer()) {
        Log2(line.message);
        Log2(line.stack);
    }
    if (line.kind == log::Kind::error || line.kind == log::Kind::exception) updateServer(line.message, line.stack);
}

/// Writes an engine error down at once, and hands it to the main thread to be shown.
void WriteLog::updateServer(const std::string& message, const std::string& stack) {
    if (!DorvoDebug::enabled || !DorvoDebug::luaSetLogEnabled) return;
    if (Platform::isPhone() || ToolUtils::isWinPlayer()) {
        Log(stack);
        Log("---------------------------");
        Log(message);
        // The flag belongs to the thread that is showing errors. An error it causes meanwhile is
        // written down but not queued, while one from another thread still gets into the queue.
        if (!showing) {
            std::lock_guard guard(errorLock);
            errors.push_back({message, stack});
        }
    }
    Log2(stack);
}

void WriteLog::showErrors() {
    std::vector<GameError> taken;
    {
        // Held just for the swap: other threads can go on queueing while pop-ups open, and what
        // they add is shown in the next frame.
        std::lock_guard guard(errorLock);
        taken.swap(errors);
    }
    const std::string sign = DorvoVer::res_v + "popwin/sh/gameErrorPopwin";
    // What was logged while the window failed to open may be that failure's own: it must not open the window again.
    bool hasFailed = false;
    // Asked for in an earlier frame and no longer pending, the window is either there or has
    // failed. A failure keeps this batch from opening it; as windowAsked is cleared, a later batch
    // may try again.
    if (windowAsked && !DorvoPopupwinManager::Instance()->isPending(sign)) {
        windowAsked = false;
        hasFailed = !DorvoPopupwinManager::Instance()->getPopupwin(sign);
    }
    showing = true;
    for (const GameError& error : taken) {
        // One try for each error, so that a failure doesn't cost the others their turn. The
        // failure is logged while showing is still set, which keeps it out of the queue.
        try {
            if (!hasFailed) openWindow(sign, error);
            const Ref<GameMain>& game = GameMain::Instance();
            if (game && game->panels.repairPanel) game->panels.repairPanel->sceneObject().setActive(false);
            // Sent even if the window isn't opened.
            DorvoBehaviour::sendAppEvent(
                create<DorvoEvent>(DorvoEventEnum::gameErrorEvent, error.stack, error.message));
        } catch (const std::exception& failed) {
            log::exception("game error", failed);
        }
    }
    showing = false;
}

void WriteLog::describe(ClassOf<WriteLog>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("run", &run);
    it.function("registerLogCallback", &registerLogCallback);
    it.function("unRegisterLogCallback", &unRegisterLogCallback);
    it.function("Log", &Log);
    it.function("Log3", &Log3);
    it.function("writeLog", &writeLog);
}
DORVO_CLASS(WriteLog);

}  // namespace dorvo
