#pragma once
#include "engine/object/Object.h"

namespace dorvo {

class DownloadFile;

/// Somebody who waits for a worker of the `DownloadThreadPool`: a loader.
class IDownloadClient {
public:
    virtual ~IDownloadClient() = default;
    /// It is its turn: it pushes its request to this worker, or leaves the worker to the next.
    virtual void startDownload(const Ref<DownloadFile>& worker) = 0;
};

}  // namespace dorvo
