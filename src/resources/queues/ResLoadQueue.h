#pragma once
#include <string>
#include <vector>

#include "engine/time/Routine.h"

namespace dorvo {

class ResTempData;
class Task;

/// The line of one scene's requests. It keeps book of whose turn it is, and starts nothing: loaders start themselves.
class ResLoadQueueItem : public Object {
public:
    static void describe(ClassOf<ResLoadQueueItem>& it);
    static constexpr std::int32_t nextFrameMode = 2;  // in any other mode the turn passes at once

    void add(const Ref<ResTempData>& request);
    // The request leaves the line, and the turn passes.
    void loadComplete(const Ref<ResTempData>& request);
    void loadError(const Ref<ResTempData>& request) { loadComplete(request); }
    /// The place of the first with this `resIdNoScene2`, or -1.
    std::int32_t haveRes(const std::string& id) const;
    void stop();

    std::vector<Ref<ResTempData>> loadLs;
    bool isrunning = false;  // it is the turn of the first
    std::int32_t loadMode = 0;

private:
    void nextframe();
    void callFun() { isrunning = !loadLs.empty(); }
    static Routine callSoon(Ref<ResLoadQueueItem> queue);

    Ref<Task> task_;
};

/// One line for each resource scene.
class ResLoadQueue {
public:
    static void loader(const Ref<ResTempData>& request, bool isAsset);
    /// None before the scene's first request.
    static Ref<ResLoadQueueItem> queueOf(const std::string& scene);
    static std::int32_t getLoadMode(const std::string& scene);
    /// Only the first mode of a scene counts.
    static void setLoadMode(const std::string& scene, std::int32_t mode);

    // However a request ends, it leaves its line.
    static void loaderComplete(const Ref<ResTempData>& request);
    static void loaderError(const Ref<ResTempData>& request) { loaderComplete(request); }
    static void loaderUnload(const Ref<ResTempData>& request) { loaderComplete(request); }
    static void stop(const std::string& scene);
};

}  // namespace dorvo
