/*
 * Gives the launch stages their common tools for reports, dialogs, loaders and small texts. Its
 * centre is `attempt`: timers from `setTimeout` and listeners from `newLoader` are wrapped in it,
 * so an exception in a late callback ends in `onFailed` like one in a direct call. Dialogs are
 * built by `tell` and `ask`, whose id a stage keeps in a slot until `close` or a button empties
 * it. Some helpers reach through `Loading` to its update stage, so they need the launch to be set
 * up.
 */
#include "launch/LaunchStage.h"

#include "app/LoginScreens.h"
#include "base/DorvoIO.h"
#include "config/CacheFolder.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoLang.h"
#include "config/PackConfig.h"
#include "core/DorvoEventEnum.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/files/File.h"
#include "engine/files/FileError.h"
#include "engine/log/Log.h"
#include "engine/time/Clock.h"
#include "launch/Loading.h"
#include "launch/Loading1.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "sdk/CollectionContants.h"
#include "sdk/GameReport.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoUITools.h"
#include "ui/popups/DorvoConfirmWinData.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

constexpr std::int32_t launchEvent = Tolvane::GameCustomBehaviourEventContants::behEvt_enterGame;

// Shared by `tell` and `ask`. An empty label is skipped, so that the one the dialog brings along
// isn't overwritten.
Ref<DorvoConfirmWinData> dialog(const std::string& text, const auto& yes) {
    Ref<DorvoConfirmWinData> request = create<DorvoConfirmWinData>();
    request->info = text;
    if (!yes.label.empty()) request->okBtn_label = yes.label;
    request->okBtnClickCall = yes.action;
    request->okBtnArgs = yes.argument;
    return request;
}

/// By trying: quotas, and what is kept back for the system, show nowhere else.
bool isCacheFull() {
    constexpr std::size_t least = 4 << 20;  // a download gives back the last block, for which there was no room
    const std::string path = CacheFolder::path + "/room.tmp";
    bool isFull = false;
    try {
        File(path, File::Mode::write).write(std::string(least, '\0'));
    } catch (const FileError& error) {
        isFull = error.isDiskFull();
    }
    DorvoIO::DeleteFile(path);
    return isFull;
}

/// A download can recover before the dialog about its failure is even there.
Routine closeOnceLoaded(std::int32_t id) {
    while (DorvoPopupwinManager::Instance()->isPendingById(id)) {
        co_await nextFrame();
    }
    DorvoPopupwinManager::Instance()->closePopwinByPopId(id);
}

}  // namespace

// Reports -------------------------------------------------------------------------------------------------------------

void LaunchStage::reportStep(std::int32_t step, const std::string& extra) {
    GameReport::gameReportDataByDefault(std::to_string(step), extra);
    DorvoLuaIO::gameStartReport(step);
}

void LaunchStage::reportAs(const std::string& module, const std::string& extra) {
    DorvoLuaIO::gameFullBehaviourReport(launchEvent, module, "", extra);
}

void LaunchStage::reportFunnel(const std::string& funnel, const std::string& extra) {
    DorvoLuaIO::gameCustomBehaviourReport(launchEvent, funnel, extra, "", "");
}

// Failures ------------------------------------------------------------------------------------------------------------

void LaunchStage::attempt(const std::function<void()>& step) {
    try {
        step();
    } catch (const std::exception& error) {
        log::exception(sign_, error);
        onFailed();
    }
}

// Once the game's scripts have started, the launch no longer puts its dialog over them, and the
// log entry from `attempt` is all that remains.
void LaunchStage::onFailed() {
    if (!DorvoEngConfig::scriptsStarted) updateStage().showErrorCon32();
}

std::int32_t LaunchStage::setTimeout(const setFunction& callback, float seconds, const std::string& sign,
                                     const Arguments& args) {
    return DorvoDyBehaviour::setTimeout(attempting(callback), seconds, sign, args);
}

// The player ----------------------------------------------------------------------------------------------------------

std::string LaunchStage::reason(const std::string& usual) { return isCacheFull() ? DorvoLang::s311 : usual; }

std::int32_t LaunchStage::tell(const std::string& text, const Choice& only) {
    Ref<DorvoConfirmWinData> request = dialog(text, only);
    request->btnType = 1;
    // The id is read only after the dialog has been handed over for opening; keep this order here
    // and in `ask`.
    openConfirm(request);
    return request->popId;
}

std::int32_t LaunchStage::ask(const std::string& text, const Choice& yes, const Choice& no) {
    Ref<DorvoConfirmWinData> request = dialog(text, yes);
    request->noBtn_label = no.label;
    request->noBtnClickCall = no.action;
    openConfirm(request);
    return request->popId;
}

// The slot is emptied at once, though the dialog may go later. With 7 in the slot, the routine
// gets 7 and the slot holds -1, so a new dialog can take it meanwhile. An empty slot does nothing,
// so calling this twice does no harm.
void LaunchStage::close(std::int32_t& slot) {
    if (slot != closed) RoutineQueue::start(closeOnceLoaded(std::exchange(slot, closed)));
}

void LaunchStage::moveBar(float value, float seconds) {
    if (Loading::getProgressBool()) LoginScreens::setProgress(value, seconds > 0, seconds);
}

// Both dereference without a check: the main scene must have started, and for `updateStage` the
// stages must have been created too.
Loading& LaunchStage::loading() { return *Loading::Instance(); }
Loading1& LaunchStage::updateStage() { return *loading().ld1; }

// Files ---------------------------------------------------------------------------------------------------------------

Ref<DorvoLoader> LaunchStage::newLoader(const DorvoEvent::EventCallback& onComplete,
                                        const DorvoEvent::EventCallback& onError) {
    Ref<DorvoLoader> loader = create<DorvoLoader>();
    loader->addEventListener(DorvoEventEnum::onCompleteEvent, attempting(onComplete));
    loader->addEventListener(DorvoEventEnum::onErrorEvent, attempting(onError));
    return loader;
}

// The member is emptied first, so the stage can start another loader straight away, while the
// local reference keeps the old one alive to the end. Listeners go before the disposal, so that it
// can't call back into the stage. An empty or already disposed loader is left alone.
void LaunchStage::drop(Ref<DorvoLoader>& loader) {
    Ref<DorvoLoader> ending = std::exchange(loader, nullptr);
    if (!ending || ending->isDispose) return;
    ending->removeAllEventListener();
    ending->disposeAndDelCache(true);
}

Ref<ResTempData> LaunchStage::textRequest(const std::string& url, const std::string& path) {
    Ref<ResTempData> request = DorvoUITools::createDeleteData();
    request->type = EngObjectEnum::TextAsset_t;
    request->url = url;
    request->clientURL = path;
    request->checkURLBool = false;
    return request;
}

std::string LaunchStage::packagedText(const std::string& resource) {
    Ref<TextAsset> asset = Resources::load<TextAsset>(resource);
    return asset ? asset->text() : "";
}

// An empty file and an unreadable one give the same answer, so a caller can't tell them apart
// except by the log.
std::string LaunchStage::cachedText(const std::string& path) {
    try {
        return DorvoIO::readFile(path);
    } catch (const std::exception& error) {
        LogWarning("a file of the cache can't be read", error.what());
        return "";
    }
}

std::string LaunchStage::freshQuery() { return std::to_string(Random::whole(1, 10000)); }

// Adds the slash itself: "a/b.txt" becomes `Inner_URL` followed by "/a/b.txt".
std::string LaunchStage::innerAddress(const std::string& file) {
    return PackConfig::GetInstance()->Inner_URL + "/" + file;
}

void LaunchStage::describe(ClassOf<LaunchStage>& it) { it.extends<DorvoDyBehaviour>(); }
DORVO_CLASS(LaunchStage);

}  // namespace dorvo
