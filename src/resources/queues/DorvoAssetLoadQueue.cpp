/*
 * Runs LoadSequence with an asset loader, and raises the closing event itself for an empty list,
 * because load() starts no entry then.
 */
#include "resources/queues/DorvoAssetLoadQueue.h"

#include "core/DorvoEventEnum.h"
#include "resources/DorvoAssetLoader.h"

namespace dorvo {

void DorvoAssetLoadQueue::load(Entries entries) {
    DorvoDebug::loadLog("startloadQueue:", entries.size());
    // Asked before the move, after which `entries` no longer tells.
    const bool isEmpty = entries.empty();
    url_a = std::move(entries);
    load();
    if (isEmpty) dispatchEvent(DorvoEventEnum::onAllCompleteEvent);
}

Ref<ResLoader> DorvoAssetLoadQueue::makeLoader() { return create<DorvoAssetLoader>(); }

void DorvoAssetLoadQueue::describe(ClassOf<DorvoAssetLoadQueue>& it) { it.extends<LoadSequence>(); }
DORVO_CLASS(DorvoAssetLoadQueue);

}  // namespace dorvo
