#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

/// An image widget that can wait in the `ImageLoadQueue`.
class IQueuedImage {
public:
    virtual ~IQueuedImage() = default;
    /// It is its turn to hand its request to its loader.
    virtual void loadImgInQueue() = 0;
    /// What it is going to show, for the log.
    virtual std::string queuedSource() const = 0;
};

/// Starts picture loads, ten in a frame.
class ImageLoadQueue {
public:
    /// One that waits already goes to the end.
    static void addImage(const Ref<IQueuedImage>& image);
    static void removeImage(const Ref<IQueuedImage>& image);
    static void Update();
};

}  // namespace dorvo
