#pragma once
#include "core/threads/RequestMessageQueue.h"
#include "launch/LaunchStage.h"

namespace dorvo {

class PatchDownloadStep;
class PatchListStep;
class ScriptCacheStep;
class ServerListStep;

/// The update stage. It sends players with too old an app to the store, lets an expansion stage run where the build
/// has one, and then goes through its steps (in `launch/update`): the patch list, the packages that are missing, the
/// script cache. The server list comes beside them and holds nothing up.
///
/// It also keeps what the steps and the expansion stages share: the download line, and the dead ends.
class Loading1 : public LaunchStage {
public:
    static void describe(ClassOf<Loading1>& it);
    Loading1();
    ~Loading1() override;

    /// Once, when the SDK has started or needn't.
    void init();
    /// Begins the steps. `fromPkg`: an expansion stage hands back.
    void loadPatches(bool fromPkg);
    /// The checkers of the cached packages answer here; 0 when all are sound.
    static void afterPKg_CRC(std::int32_t result);

    /// The address of the download line in use; empty when there is none.
    std::string getCDN();
    /// The next line, in a circle. It counts as chosen by hand.
    static void forceChangeDomain();
    /// The player has chosen another line.
    void changeDomain();
    /// "https://" or "http://", as the remote configuration wants it for packages.
    static std::string https_str();
    /// Where the packages of this app version are kept.
    std::string packageFolder() const;

    /// False, and a dialog that quits, when so many MiB wouldn't leave enough room.
    bool checkDiskFull(std::int32_t needm);
    /// A notice, once, when the room is getting short.
    void warnOfLittleRoom();

    // Dead ends. Their button empties the cache and quits.
    void showErrorCon2();   ///< there is no download line
    void showErrorCon32();  ///< cached packages are damaged or missing

    // Actions for dialogs. The second empties the cache first.
    bool quitGame(const Value&);
    bool quitGame2(const Value&);

    std::string appVer;  // in every patch path
    Ref<PatchListStep> patchList;
    Ref<PatchDownloadStep> download;
    Ref<ScriptCacheStep> scriptCache;
    Ref<ServerListStep> serverList;

    static inline std::int32_t cdn_index = -1;     // of the line in use; -1 until one is
    static Ref<RequestMessageQueue> delDictQueue;  // tells when the scripts of the packages are read

private:
    bool mustUpdateApp() const;
    void confirmNewVerion();
    bool haveBigVersion(const Value&);
    void showFullDisk();
    void showFreeDisk();
    bool _showfulldisk_call(const Value&);

    bool isStarted_ = false;
    bool hasLookedAtRoom_ = false;
    std::int32_t confirmWin_n = closed, confirmWin_n3 = closed, confirmWin_n4 = closed;
};

}  // namespace dorvo
