#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "engine/net/HttpRequest.h"
#include "engine/threads/Worker.h"

namespace dorvo {

/// Fetches one address into a file or into memory, on a thread of its own that also tells how it goes.
class BackgroundDownload {
public:
    /// From 0 to 100, each time it has grown. Without a known length there is none.
    using Progress = std::function<void(int percent)>;
    /// The last call. The error is empty when all went well; the content too when it went to a file.
    using Ended = std::function<void(const std::string& error, Bytes content)>;

    /// With an empty path it goes to memory. What lies at the path is overwritten; after an error the part that came is
    /// left there.
    BackgroundDownload(HttpRequest request, const std::string& path, Progress progress, Ended ended);
    /// Ends it. Nobody is called any more, unless that is happening now.
    ~BackgroundDownload() { worker_.stop(); }

private:
    Worker worker_;
};

}  // namespace dorvo
