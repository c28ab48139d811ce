#pragma once
#include <cstdint>
#include <string>

#include "engine/log/Log.h"

namespace dorvo::Tolvane {

/// Collects what is reported of the start-up and of the player's way through the game.
class CollectionManager {
public:
    static CollectionManager& Instance() {
        static CollectionManager manager;
        return manager;
    }

    void OnPatchDownloadFromBreakPoint(const std::string& patch, std::int64_t startBytes) {
        log::notBuiltYet("CollectionManager::OnPatchDownloadFromBreakPoint");
    }

    struct Startup {
        void Report(std::int32_t step) { log::notBuiltYet("StartupCollection::Report"); }
    } startup;
    struct Exception {
        std::int32_t ErrorCode = 0;
        std::string ErrorInfo, ErrorUrl;
        void Report() { log::notBuiltYet("ExceptionCollection::Report"); }
    } exception;
    struct BehaviourException {
        std::int32_t ErrorCode = 0;
        std::string ErrorUrl, ErrorInfo, ExtraParam;
        void Report(const std::string& type) { log::notBuiltYet("GameBehaviourExceptionCollection::Report"); }
    } behaviourException;
    struct BehaviourCustom {
        std::string ModuleId, ButtonId, ExtraParam;
        void Report(std::int32_t event, const std::string& funnel) {
            log::notBuiltYet("GameBehaviourCustomCollection::Report");
        }
    } behaviourCustom;
    struct BehaviourFull {
        std::string ModuleId, ButtonId, ExtraParam;
        void Report(std::int32_t event) { log::notBuiltYet("GameBehaviourFullCollection::Report"); }
    } behaviourFull;
    struct Page {
        void Report(const std::string& page, const std::string& button) {
            log::notBuiltYet("CollectPageCollection::Report");
        }
    } page;
};

}  // namespace dorvo::Tolvane
