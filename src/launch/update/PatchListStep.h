#pragma once
#include "launch/LaunchStage.h"

namespace dorvo {

/// Brings "Patches.json" into `DorvoCore::patches`: the cached one while the remote configuration names its version,
/// else the server's. One failure is repeated silently; after the second the player is asked. Where the configuration
/// wants it the cached packages are checked, and then the download begins.
class PatchListStep : public LaunchStage {
public:
    static void describe(ClassOf<PatchListStep>& it);
    PatchListStep();
    ~PatchListStep() override;

    void loadPatches2();
    void afterPKg_CRC(std::int32_t result);
    /// For when packages and list don't agree. A wrong list that an earlier run has kept would spoil every start, so
    /// the steps begin again with the server's. False when the list is fresh already.
    bool renewCachedList();

private:
    void request();
    void onLoaderComplete22(DorvoEvent&);
    void onLoaderCompleteFromCache(const std::string& text);
    void onLoadError2(DorvoEvent& event);
    void later_load_patches(const Arguments&);
    void onRequestFailed();
    void showErrorCon1();
    bool try_loadPatches(const Value&);
    bool checkPatchError(const std::string& text);
    void onLoaderComplete23(const std::string& text);
    void checkCachedPackages();

    Ref<DorvoLoader> loader;
    bool isFromEarlierRun_ = false;   // the list
    bool loadPatches_force = false;   // no cache is believed, here or on the way
    std::int32_t Patches_loadN = 0;   // failures so far
    std::int32_t patches_time_n = 0;  // the time-out
    std::int32_t confirmWin_n2 = closed;
};

}  // namespace dorvo
