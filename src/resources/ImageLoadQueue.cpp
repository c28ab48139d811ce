/*
 * Images wait in one line, first come, first served: addImage appends, and each Update takes some
 * from the front and lets them start.
 */
#include "resources/ImageLoadQueue.h"

#include <deque>

#include "core/DorvoDebug.h"
#include "engine/scene/World.h"
#include "resources/loading/Kept.h"

namespace dorvo {
namespace {

constexpr int startsInAFrame = 10;

auto& line() { return kept<std::deque<Ref<IQueuedImage>>, ImageLoadQueue>(); }

}  // namespace

void ImageLoadQueue::addImage(const Ref<IQueuedImage>& image) {
    DorvoDebug::loadLog("ImageLoadQueue", image->queuedSource());
    // Taking it out first keeps an image from standing in the line twice.
    removeImage(image);
    line().push_back(image);
}

void ImageLoadQueue::removeImage(const Ref<IQueuedImage>& image) {
    std::erase_if(line(), [&](const Ref<IQueuedImage>& waiting) { return waiting.object() == image.object(); });
}

void ImageLoadQueue::Update() {
    // With 25 waiting, three updates start 10, 10 and 5. An empty reference uses up a turn too.
    for (int started = 0; started < startsInAFrame && !line().empty(); ++started) {
        const Ref<IQueuedImage> image = line().front();
        // It leaves the line before its call, so loadImgInQueue may add or remove images, itself
        // included.
        line().pop_front();
        if (image) World::guard("image load", image.object(), [&] { image->loadImgInQueue(); });
    }
}

}  // namespace dorvo
