#pragma once
#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "update/download/IUpdateListener.h"
#include "update/download/SpeedMeter.h"

namespace dorvo {
class FileError;
}

namespace dorvo::Tolvane {

class HeadRequestHandler;
class PatchDownloadHandler;

/// Downloads one package over one connection: set what it is to fetch, then `StartDownload`.
///
/// It asks for the file's length, fills "PATH.tmp" from wherever that ends, asks again after every failure until it is
/// stopped, and moves the file into its place once the checksum is right. A file that is in its place already is only
/// checked. What an earlier start has left and fails the check may be of another version: it is fetched anew.
class UpdateManager : public Component {
public:
    static void describe(ClassOf<UpdateManager>& it);

    /// Makes the one downloader, unless it is there.
    static void Initialize();
    static void Deinitialize();
    static Ref<UpdateManager> instan;

    Ref<IUpdateListener> UpdateListener;
    std::string RemoteUrl, LocalPath;
    std::string FileName;  ///< what the listener knows it by
    std::string Crc;       ///< CRC-32 as a decimal number
    std::uint32_t Size = 0;

    /// In place of a download that still runs.
    void StartDownload();
    /// Stops at once and silently. What has come stays for the next start.
    void ForceStop();
    void Reset() { ForceStop(); }
    /// The same, and the listener hears of it.
    static void StopUpdate();
    /// Lets the request that is under way end, and makes no other.
    void pause();
    void resume();
    bool isDownloading() const { return isDownloading_; }
    /// How much the temporary file holds, once the server has told the length.
    std::int64_t startBytes() const { return startBytes_; }

    static void Log(const std::string& text);
    void onDestroyed() override { ForceStop(); }

private:
    // The stages. Each starts the next.
    void begin();
    static Routine probe(Ref<UpdateManager> self);
    static Routine fetch(Ref<UpdateManager> self, bool isResumed);
    static Routine check(Ref<UpdateManager> self, std::string path, bool isFromBefore);
    static Routine accept(Ref<UpdateManager> self, std::string path);
    void reject(const std::string& path, const std::string& crc, bool isFromBefore);

    bool prepareFile();
    void askForTheRest();
    void onBlock(std::string_view block);
    bool goesOnAfter(const PatchDownloadHandler& request);
    void giveUp(std::int32_t code);
    void giveUp(const FileError& error);
    template <class Operation, class... A>
    bool tell(Operation operation, A... arguments);
    std::string tmpPath() const { return LocalPath + ".tmp"; }

    bool isDownloading_ = false;
    std::int32_t stops_ = 0;  // how a stage sees that the listener has ended it
    Ref<HeadRequestHandler> probe_;
    Ref<PatchDownloadHandler> currentDownload_;
    std::shared_ptr<Bytes> buffer_;
    std::int64_t startBytes_ = 0;
    SpeedMeter speed_;
    double reportedAt_ = 0;
};

}  // namespace dorvo::Tolvane
