#pragma once
#include <cstdint>
#include <string>

#include "sdk/collectors/BehaviourCollections.h"
#include "sdk/collectors/CollectPageCollection.h"
#include "sdk/collectors/ExceptionCollection.h"
#include "sdk/collectors/GamCollection.h"
#include "sdk/collectors/PatchCollection.h"
#include "sdk/collectors/StartupCollection.h"

namespace dorvo::Tolvane {

/// Owns the collectors, which tell the publisher's SDK of the start, of downloads, errors and clicks. Each is made at
/// its first use, and reads its stored switch then. Main thread only.
class CollectionManager {
    template <class T>
    static T& the() {
        static T collector;
        return collector;
    }

public:
    static auto& StartupCollection() { return the<Tolvane::StartupCollection>(); }
    static auto& PatchCollection() { return the<Tolvane::PatchCollection>(); }
    static auto& ExceptionCollection() { return the<Tolvane::ExceptionCollection>(); }
    static auto& pageCollection() { return the<CollectPageCollection>(); }
    static auto& GamCollection() { return the<Tolvane::GamCollection>(); }
    static auto& GameBehaviourFullCollection() { return the<Tolvane::GameBehaviourFullCollection>(); }
    static auto& GameBehaviourCustomCollection() { return the<Tolvane::GameBehaviourCustomCollection>(); }
    static auto& GameBehaviourExceptionCollection() { return the<Tolvane::GameBehaviourExceptionCollection>(); }
    static auto& GameBehaviourStepCollection() { return the<Tolvane::GameBehaviourStepCollection>(); }

    // The remote configuration's switches. One that isn't to act at once holds from the next launch on.
    static void SetStartupCollectionSwitch(bool isOpen, bool atOnce) { StartupCollection().SetSwitch(isOpen, atOnce); }
    static void SetPatchCollectionSwitch(bool isOpen, bool atOnce) { PatchCollection().SetSwitch(isOpen, atOnce); }
    static void SetExceptionCollectionSwitch(bool isOpen, bool atOnce) {
        ExceptionCollection().SetSwitch(isOpen, atOnce);
    }
    static void SetPageEventSwitch(bool isOpen, bool atOnce) { pageCollection().SetSwitch(isOpen, atOnce); }
    static void SetGamCollectionSwitch(bool isOpen, bool atOnce) { GamCollection().SetSwitch(isOpen, atOnce); }
    /// A first character from 1 to 4 says how many are on, at once: exception, custom, full, step. An empty text has
    /// all off from the next launch on.
    static void SetFullCollectionSwitch(const std::string& conf);

    /// "1" or "0".
    static std::string GetIsMainLand();
    static std::string GetFirstReportTime();
    /// Without folders, ending and query.
    static std::string getNameByFileOrUrl(const std::string& url);

    // How a patch download goes. A patch is named by its number, its file or its address.
    static void OnPatchDownloadStart(const std::string& patch, const std::string& url, std::int32_t eventType);
    static void OnPatchDownloadProgress(const std::string& patch, std::int64_t size, const std::string& speed);
    static void OnPatchDownloadFinish(const std::string& patch, std::int64_t size, const std::string& url);
    static void OnPatchCrcValid(const std::string& patch, const std::string& extra);
    static void OnPatchCrcValidSucc(const std::string& patch) { OnPatchCrcValid(patch, ""); }
    static void OnPatchInstallSuccess();
    static void OnPatchDownloadFromBreakPoint(const std::string& patch, std::int64_t startBytes);
    static void OnPatchDownloadSwitchLine(const std::string& url);
    static void OnPatchDownloadRetry();
    static void OnPatchDownloadError(const std::string& patch, const std::string& url, const std::string& error);
    /// Patch and address count only with `isCrcErr`.
    static void OnPatchCrcValidFail(const std::string& error, bool isCrcErr, const std::string& patch,
                                    const std::string& url);
    static void OnPatchApplyFail();

private:
    static inline std::string m_firstReportTime;
};

}  // namespace dorvo::Tolvane
