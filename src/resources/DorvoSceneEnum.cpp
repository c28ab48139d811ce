/*
 * Sets the queue of the "xml" scene to next-frame mode, on the first call only.
 */
#include "resources/DorvoSceneEnum.h"

#include "resources/queues/ResLoadQueue.h"

namespace dorvo {

void DorvoSceneEnum::init() {
    if (!std::exchange(inited, true)) ResLoadQueue::setLoadMode(scene90, ResLoadQueueItem::nextFrameMode);
}

}  // namespace dorvo
