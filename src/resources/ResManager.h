#pragma once
#include "engine/log/Log.h"
#include "resources/ResData.h"

namespace dorvo {

class ResTempData;

/// The registry of loaded resources.
class ResManager {
public:
    static void init() { log::notBuiltYet("ResManager::init"); }
    static void resUpdate() { log::notBuiltYet("ResManager::resUpdate"); }
    static void registerScene(const std::string& scene, bool keep) { log::notBuiltYet("ResManager::registerScene"); }
    static void unRegsterScene(const std::string& scene) { log::notBuiltYet("ResManager::unRegsterScene"); }
    static Ref<ResData> getRes(const Ref<ResTempData>& request) {
        log::notBuiltYet("ResManager::getRes");
        return nullptr;
    }
    static inline bool laterDisposeResBool = false;
};

}  // namespace dorvo
