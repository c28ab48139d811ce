/*
 * Downloads one package in stages that run across frames: it asks the server for the length, fills
 * the temporary file, checks it and moves it to its final name. Each stage hands over to the next
 * through start(), with the fields and a few arguments as their shared state. The listener may
 * stop or restart the download from inside a call, so ForceStop counts in stops_, and a stage
 * whose tell() gives false has to return at once, since the fields may already belong to another
 * download.
 */
#include "update/download/UpdateManager.h"

#include "base/ErrorEnum.h"
#include "core/DorvoDebug.h"
#include "engine/data/Checksum.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "sdk/CollectionManager.h"
#include "services/DorvoLuaIO.h"
#include "update/download/FileFlush.h"
#include "update/download/HeadRequestHandler.h"
#include "update/download/PatchDownloadHandler.h"
#include "update/download/WebRequestUtil.h"

namespace dorvo::Tolvane {
namespace {

constexpr std::size_t receiveBuffer = 1 << 20;
constexpr std::int64_t slice = 2 << 20;  // of the check
// With slices of 2 MiB, one frame checks at most 10 MiB.
constexpr int slicesPerFrame = 5;

}  // namespace

constinit Ref<UpdateManager> UpdateManager::instan;

void UpdateManager::Initialize() {
    if (instan) return;
    Ref<SceneObject> host = SceneObject::make("UpdateManager");
    host->keepAcrossScenes();
    instan = host->add<UpdateManager>();
    atEnd([] { instan = nullptr; });
}

void UpdateManager::Deinitialize() {
    // The static reference goes first, so StopUpdate finds nothing from here on, while the local
    // one still holds the object for the steps below.
    Ref<UpdateManager> ending = std::exchange(instan, nullptr);
    if (!ending) return;
    ending->ForceStop();  // now: the next one may write the same file within this frame
    ending->UpdateListener = nullptr;
    ending->sceneObject().destroy();
}

void UpdateManager::Log(const std::string& text) { log::information("[UpdateManager] " + text); }

/// Calls the listener. False when that has stopped this download, and maybe started another.
template <class Operation, class... A>
bool UpdateManager::tell(Operation operation, A... arguments) {
    // The flag isDownloading_ wouldn't do here: a listener that stops and starts again leaves it
    // true, but the count has moved on.
    const std::int32_t before = stops_;
    // The local reference keeps the listener alive even if it clears UpdateListener during its own
    // call. Without a listener the result is true.
    if (Ref<IUpdateListener> listener = UpdateListener) (listener.get()->*operation)(arguments...);
    return stops_ == before;
}

// Starting and stopping -----------------------------------------------------------------------------------------------

void UpdateManager::StartDownload() {
    DorvoDebug::Log("download pkg", secrets::address(RemoteUrl), LocalPath);
    DorvoDebug::loadLog("OnStartDownload", secrets::address(RemoteUrl));
    begin();
}

void UpdateManager::resume() { begin(); }

void UpdateManager::begin() {
    // This has to come first, because it clears the flag set below and ends the running routines.
    ForceStop();
    isDownloading_ = true;
    DorvoDebug::loadLog("DownloadPatch", secrets::address(RemoteUrl));
    start(Files::isFile(LocalPath) ? check(this, LocalPath, true) : probe(this));
}

void UpdateManager::ForceStop() {
    ++stops_;
    isDownloading_ = false;
    // The routines end before their requests go: probe and fetch look at these two fields in each
    // frame and would otherwise meet a null.
    stopRoutines();
    if (probe_) std::exchange(probe_, nullptr)->dispose();
    if (currentDownload_) std::exchange(currentDownload_, nullptr)->dispose();
}

void UpdateManager::StopUpdate() {
    // Held locally, since the listener may call Deinitialize while it is being told.
    Ref<UpdateManager> self = instan;
    if (!self) return;
    self->ForceStop();
    self->tell(&IUpdateListener::OnUpdateStop);
}

void UpdateManager::pause() {
    isDownloading_ = false;
    // With a request under way, fetch sees the cleared flag when that request ends, and returns
    // without a check or a message. In the other stages there is no such point, so they are
    // stopped outright.
    if (!currentDownload_) ForceStop();
}

void UpdateManager::giveUp(std::int32_t code) {
    // Stopping comes before telling, so that a download which the listener starts in its answer
    // isn't ended by this one.
    ForceStop();
    tell(&IUpdateListener::OnDownloadError, code);
}

void UpdateManager::giveUp(const FileError& error) {
    // A full disk has a code of its own; other file errors share the one for a wrong length.
    DorvoDebug::Log(error.isDiskFull() ? "ReceiveDataAction error3" : "file error", error.what());
    giveUp(error.isDiskFull() ? ErrorEnum::error_fullDisk_code : ErrorEnum::error_head_code);
}

// Fetching ------------------------------------------------------------------------------------------------------------

Routine UpdateManager::probe(Ref<UpdateManager> self) {
    self->probe_ = create<HeadRequestHandler>();
    self->probe_->send(self->RemoteUrl);
    do co_await nextFrame();
    while (!self->probe_->isDone());

    const std::int64_t length = std::exchange(self->probe_, nullptr)->ContentLength();
    Log("patch size:" + std::to_string(length) + " " + secrets::address(self->RemoteUrl));
    // A length that differs ends the download before the temporary file is touched, so what an
    // earlier start left there is kept.
    if (length != self->Size)
        self->giveUp(ErrorEnum::error_head_code);
    else if (self->prepareFile())
        self->start(fetch(self, self->startBytes_ > 0));
}

/// False when the download has ended over it.
bool UpdateManager::prepareFile() {
    // Asked before the opening below, which creates a missing file.
    const bool existed = Files::isFile(tmpPath());
    try {
        File file(tmpPath(), File::Mode::update);
        // With a Size of 100, a leftover of 120 bytes is emptied and one of 60 is continued. One
        // of exactly 100 stays too: fetch then requests nothing and goes straight to the check.
        if (file.size() > Size) file.setSize(0);  // of another version
        startBytes_ = file.size();
    } catch (const FileError& error) {
        giveUp(error);
        return false;
    }
    if (!existed) {
        DorvoDebug::Log("not Exists file", tmpPath());
        return true;
    }
    if (!tell(&IUpdateListener::OnUpdatePatchBreakPointDownload, FileName)) return false;
    DorvoDebug::Log("Exists file", startBytes_);
    CollectionManager::OnPatchDownloadFromBreakPoint(FileName, startBytes_);
    return true;
}

// Makes one request after another until the temporary file holds Size bytes. isResumed is only
// passed on: it decides in reject whether a wrong checksum earns another try.
Routine UpdateManager::fetch(Ref<UpdateManager> self, bool isResumed) {
    self->speed_ = {};
    self->reportedAt_ = Clock::realTime();
    while (self->startBytes_ < self->Size) {
        self->askForTheRest();
        while (!self->currentDownload_->isDone()) co_await nextFrame();

        // Taken out of the field before the listener can be called, so that a ForceStop from there
        // doesn't dispose of it a second time. The local reference keeps its error and status
        // readable for goesOnAfter.
        Ref<PatchDownloadHandler> request = std::exchange(self->currentDownload_, nullptr);
        const bool failed = !request->error().empty();
        request->dispose();
        // A pause ends the routine here, even after a request that succeeded; resume then begins
        // from what is on the disk.
        if (!self->isDownloading_ || (failed && !self->goesOnAfter(*request))) co_return;
        Wait pause = seconds(WebRequestUtil::pauseAfterFailure);
        // A request that ends short without an error is followed by the next one at once.
        if (failed) co_await pause;
    }
    self->start(check(self, self->tmpPath(), isResumed));
}

void UpdateManager::askForTheRest() {
    if (!buffer_) buffer_ = std::make_shared<Bytes>(receiveBuffer);
    // The file's own size replaces the count kept by onBlock, so the request begins exactly where
    // the file ends: with 60 bytes there, the first wanted byte is number 60, counted from 0.
    startBytes_ = Files::size(tmpPath());
    currentDownload_ =
        create<PatchDownloadHandler>(buffer_, WantedBytes{.first = startBytes_, .fileSize = Size},
                                     PatchDownloadHandler::ReceiveDataAction(this, &UpdateManager::onBlock));
    currentDownload_->send(RemoteUrl, tmpPath());
}

void UpdateManager::onBlock(std::string_view block) {
    startBytes_ += std::ssize(block);
    speed_.add(std::ssize(block));
    const double passed = Clock::realTime() - reportedAt_;
    // Between reports the bytes just add up in the meter. The block that completes the file is
    // reported however little time has passed, so the listener sees the full size.
    if (startBytes_ < Size && passed < SpeedMeter::interval) return;
    speed_.sample(passed);
    reportedAt_ = Clock::realTime();
    tell(&IUpdateListener::OnDownloadProgress, FileName, startBytes_, Size, speed_.currSpeed(), std::ssize(block));
}

/// Tells of a request that has failed.
bool UpdateManager::goesOnAfter(const PatchDownloadHandler& request) {
    // Trying again can't help on a full disk, so this failure alone ends the download; after
    // others fetch asks again.
    if (request.writeError() && request.writeError()->isDiskFull()) {
        DorvoDebug::Log("Disk full", request.writeError()->what());
        giveUp(*request.writeError());
        return false;
    }
    Log(request.error() + " " + std::to_string(request.status()));
    // The speed is shown as 0 during the wait. If the listener stops the download in the first
    // call, the second isn't made.
    return tell(&IUpdateListener::OnDownloadProgress, FileName, startBytes_, Size, 0, 0) &&
           tell(&IUpdateListener::OnDownloadError, ErrorEnum::error_head_code);
}

// Checking ------------------------------------------------------------------------------------------------------------

Routine UpdateManager::check(Ref<UpdateManager> self, std::string path, bool isFromBefore) {
    if (!self->tell(&IUpdateListener::onStartCheckCrc)) co_return;
    std::string found;  // stays empty when the file can't be read
    try {
        File file(path, File::Mode::read);
        const std::int64_t size = file.size();
        std::uint32_t crc = 0;
        // Counting from 1 puts the first wait after the fifth slice. A file of 25 MiB takes 13
        // slices, with waits after the fifth and the tenth.
        for (int slices = 1; file.position() < size; ++slices) {
            // The sum so far goes back in, so the slices give the checksum of the whole file.
            crc = checksum::crc32(file, std::min(slice, size - file.position()), crc);
            if (!self->tell(&IUpdateListener::onCheckCrcProgress, file.position(), size)) co_return;
            if (slices % slicesPerFrame == 0) co_await nextFrame();
        }
        found = std::to_string(crc);
    } catch (const FileError& error) {
        Log(error.what());
    }
    // Without the first test, an unset Crc would match a file that couldn't be read.
    if (!found.empty() && found == self->Crc)
        self->start(accept(self, path));
    else
        self->reject(path, found, isFromBefore);
}

Routine UpdateManager::accept(Ref<UpdateManager> self, std::string path) {
    // A file that was found in its place and passed the check needs no move.
    if (path != self->LocalPath) {
        // The content is flushed before the move, so that the final name doesn't come to stand for
        // bytes not yet written out.
        Ref<FileFlush> flush = create<FileFlush>(path);
        while (!flush->isDone()) co_await nextFrame();
        try {
            flush->requireSuccess();
            Files::move(path, self->LocalPath);
        } catch (const FileError& error) {
            self->giveUp(error);
            co_return;
        }
    }
    // From here on there is no co_await, so the routine still reaches its end after stopping
    // itself. The listener already finds isDownloading() false and may start the next download.
    self->ForceStop();
    if (self->UpdateListener) DorvoLuaIO::gameFullBehaviourReport(1, "UpdateManager.m_UpdateListener", "", "");
    self->tell(&IUpdateListener::OnDownloadFinish, self->FileName);
}

void UpdateManager::reject(const std::string& path, const std::string& crc, bool isFromBefore) {
    DorvoDebug::Log("crc error", crc, Crc, path);
    try {
        Files::remove(path);
    } catch (const FileError& error) {
        return giveUp(error);
    }
    // The file is gone by now, so the tries run out. At worst a bad file in place is removed, then
    // a resumed temporary file, and the third check is of a file fetched from byte 0, whose
    // failure is final.
    if (isFromBefore) {
        start(probe(this));
        return;
    }
    DorvoLuaIO::gameFullBehaviourReport(1, "UpdateManager.crc1", "", "");
    ForceStop();
    tell(&IUpdateListener::OnPatchCrcInvalid, FileName);
}

void UpdateManager::describe(ClassOf<UpdateManager>& it) {
    it.extends<Component>();
    it.holds(&UpdateManager::UpdateListener, &UpdateManager::probe_, &UpdateManager::currentDownload_);
}

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::UpdateManager);
}
