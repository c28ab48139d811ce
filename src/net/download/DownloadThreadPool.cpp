/*
 * Pairs the loaders in `pools` with the workers in `downs`. `add` and the frame listener both lead
 * to `startLoad`, which drops ended workers, serves the line from its front and lets `watch`
 * decide whether the listener is still needed. The lists are static and have no lock.
 */
#include "net/download/DownloadThreadPool.h"

#include <algorithm>

#include "config/DorvoEngConfig.h"
#include "core/TimeManager.h"
#include "engine/scene/World.h"
#include "net/download/DownloadFile.h"

namespace dorvo {
namespace {

bool isIdle(const Ref<DownloadFile>& worker) { return !worker->startDownBool(); }

}  // namespace

constinit std::vector<Ref<IDownloadClient>> DownloadThreadPool::pools;
constinit std::vector<Ref<DownloadFile>> DownloadThreadPool::downs;

void DownloadThreadPool::add(const Ref<IDownloadClient>& loader) {
    // A loader that is added again moves to the end instead of standing in line twice.
    std::erase(pools, loader);
    pools.push_back(loader);
    startLoad();
}

void DownloadThreadPool::startLoad() {
    // Goes first, so that ended workers neither count towards the limit nor get handed out.
    std::erase_if(downs, [](const Ref<DownloadFile>& worker) { return worker->hasEnded(); });
    while (!pools.empty()) {
        // Below the limit a new worker is made even if another is idle. With `maxThread` at 30,
        // the thirty-first is still made; from then on only idle ones are used, and the loop stops
        // when there is none.
        Ref<DownloadFile> worker = downs.size() <= maxThread ? createThread() : getThread();
        if (!worker) break;
        Ref<IDownloadClient> loader = pools.front();
        // Out of the line before its turn, so a loader that calls back into the pool isn't served
        // twice; the local reference keeps it alive.
        pools.erase(pools.begin());
        World::guard("startDownload", loader.object(), [&] { loader->startDownload(worker); });
    }
    watch();
}

/// Workers end on their own threads, so the pool looks at them in each frame while any of them has something to do.
void DownloadThreadPool::watch() {
    // With no workers `all_of` is true, so an empty pool counts as not busy and gives up its
    // listener.
    const bool isBusy = !pools.empty() || !std::ranges::all_of(downs, isIdle);
    if (isBusy == (frameId_ != 0)) return;
    if (!isBusy) return TimeManager::Instance()->removeFrameListener(std::exchange(frameId_, 0));
    frameId_ = TimeManager::Instance()->addFrameListener([](const Arguments&) { startLoad(); }, "DownloadThreadPool");
    TimeManager::Instance()->skipPause(frameId_, true);
}

Ref<DownloadFile> DownloadThreadPool::createThread() {
    // A static is initialised once, so the clean-up is registered with the first worker only.
    [[maybe_unused]] static const bool emptiedAtEnd = (Object::atEnd([] { pools.clear(), downs.clear(); }), true);
    Ref<DownloadFile> worker = create<DownloadFile>();
    // The count before it is added, so the first worker gets 0. Nobody is renumbered when others
    // leave.
    worker->downThreadIndex = static_cast<std::int32_t>(downs.size());
    downs.push_back(worker);
    return worker;
}

Ref<DownloadFile> DownloadThreadPool::getThread() {
    auto idle = std::ranges::find_if(downs, isIdle);
    return idle == downs.end() ? nullptr : *idle;
}

std::int32_t DownloadThreadPool::getIdleThread() {
    return static_cast<std::int32_t>(std::ranges::count_if(downs, isIdle));
}

void DownloadThreadPool::downloadEnd(const Ref<IDownloadClient>& loader) {
    if (std::ranges::find(pools, loader) != pools.end()) startLoad();
}

void DownloadThreadPool::downloadUnload(const Ref<IDownloadClient>& loader) {
    std::erase(pools, loader);
    startLoad();
}

void DownloadThreadPool::removeDownThread(const Ref<DownloadFile>& worker) { std::erase(downs, worker); }

void DownloadThreadPool::killsAllDown() {
    pools.clear();
    // The list is emptied before the first kill, so the loop runs over its own copy whatever
    // happens to `downs` meanwhile.
    for (const Ref<DownloadFile>& worker : std::exchange(downs, {})) worker->killThread();
    watch();
}

void DownloadThreadPool::checkTimeout() {
    if (++_checkTimeout_n > DorvoEngConfig::targetFrameRate) _checkTimeout_n = 0;
}

}  // namespace dorvo
