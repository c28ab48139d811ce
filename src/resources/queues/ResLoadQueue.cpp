/*
 * Keeps a line of requests for each scene, in which `isrunning` says that the first has its turn.
 * loader() finds or makes the line and adds the request; loaderComplete() takes it out wherever it
 * stands, and nextframe() then passes the turn, at once or through a task. Requests are matched by
 * resIdNoScene2(), not by identity.
 */
#include "resources/queues/ResLoadQueue.h"

#include <map>

#include "core/DorvoDebug.h"
#include "core/Task.h"
#include "resources/ResTempData.h"
#include "resources/loading/Kept.h"

namespace dorvo {
namespace {

auto& loadMap() { return kept<std::map<std::string, Ref<ResLoadQueueItem>>, ResLoadQueue>(); }
auto& loadModes() { return kept<std::map<std::string, std::int32_t>, ResLoadQueue>(); }

}  // namespace

void ResLoadQueueItem::add(const Ref<ResTempData>& request) {
    if (request->resAdds.empty()) DorvoDebug::LogError("ResLoadQueueItem resAdds is null");
    loadLs.push_back(request);
    // While the first has its turn, a newcomer only waits; loadComplete() passes the turn later.
    if (!isrunning) nextframe();
}

void ResLoadQueueItem::nextframe() {
    // An empty line has no turn to delay, so `isrunning` is cleared at once in every mode.
    // Otherwise one pending task is enough: three requests added in the same frame in mode 2 share
    // it.
    if (loadLs.empty() || loadMode != nextFrameMode)
        callFun();
    else if (!task_ || !task_->Running())
        task_ = create<Task>(callSoon(this), true);
}

/// A task takes its first step in the next frame.
Routine ResLoadQueueItem::callSoon(Ref<ResLoadQueueItem> queue) {
    // `queue` is taken by value and so lives in the coroutine, which keeps the line alive until
    // this step.
    queue->callFun();
    co_return;
}

void ResLoadQueueItem::loadComplete(const Ref<ResTempData>& request) {
    // This is the case for a request that ends after stop().
    if (loadLs.empty()) return callFun();
    const std::int32_t place = haveRes(request->resIdNoScene2());
    if (place < 0) return;
    loadLs.erase(loadLs.begin() + place);
    isrunning = false;
    nextframe();
}

std::int32_t ResLoadQueueItem::haveRes(const std::string& id) const {
    for (std::int32_t place = 0; place < std::ssize(loadLs); ++place)
        if (loadLs[place]->resIdNoScene2() == id) return place;
    return -1;
}

void ResLoadQueueItem::stop() {
    // `task_` is emptied too, so a request added right afterwards gets a task of its own.
    if (Ref<Task> task = std::exchange(task_, nullptr); task && task->Running()) task->Stop();
    loadLs.clear();
    isrunning = false;
}

void ResLoadQueueItem::describe(ClassOf<ResLoadQueueItem>& it) {
    it.extends<Object>();
    it.holds(&ResLoadQueueItem::loadLs, &ResLoadQueueItem::task_);
}
DORVO_CLASS(ResLoadQueueItem);

void ResLoadQueue::loader(const Ref<ResTempData>& request, bool) {
    if (request->scene.empty()) return DorvoDebug::LogError("ResLoadQueue , error");
    Ref<ResLoadQueueItem>& queue = loadMap()[request->scene];
    if (!queue) queue = create<ResLoadQueueItem>();
    // Read again for each request, so a mode set after the line was made counts from the next
    // request on.
    queue->loadMode = getLoadMode(request->scene);
    queue->add(request);
}

Ref<ResLoadQueueItem> ResLoadQueue::queueOf(const std::string& scene) {
    auto found = loadMap().find(scene);
    return found == loadMap().end() ? nullptr : found->second;
}

std::int32_t ResLoadQueue::getLoadMode(const std::string& scene) {
    auto found = loadModes().find(scene);
    return found == loadModes().end() ? 0 : found->second;
}

// try_emplace leaves an existing entry alone: after 2, a call with 0 changes nothing.
void ResLoadQueue::setLoadMode(const std::string& scene, std::int32_t mode) { loadModes().try_emplace(scene, mode); }

void ResLoadQueue::loaderComplete(const Ref<ResTempData>& request) {
    if (Ref<ResLoadQueueItem> queue = request ? queueOf(request->scene) : nullptr) queue->loadComplete(request);
}

void ResLoadQueue::stop(const std::string& scene) {
    if (Ref<ResLoadQueueItem> queue = queueOf(scene)) queue->stop();
}

}  // namespace dorvo
