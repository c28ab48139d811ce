#pragma once
#include <cstdint>
#include <vector>

#include "net/download/IDownloadClient.h"

namespace dorvo {

/// Gives loaders their download workers, and lets them wait in line while there are many. Main thread only.
class DownloadThreadPool {
public:
    DownloadThreadPool() = delete;

    /// Puts the loader at the end of the line and starts what can be started.
    static void add(const Ref<IDownloadClient>& loader);
    /// Gives those in line their workers: new ones while there are few.
    static void startLoad();
    static Ref<DownloadFile> createThread();
    /// The first that has no request; none when all have.
    static Ref<DownloadFile> getThread();
    static std::int32_t getIdleThread();

    // The loader has ended.
    static void downloadEnd(const Ref<IDownloadClient>& loader);
    static void downloadError(const Ref<IDownloadClient>& loader) { downloadEnd(loader); }
    static void downloadUnload(const Ref<IDownloadClient>& loader);

    /// The next in line gets its place with the next frame, as when a worker ends by itself.
    static void removeDownThread(const Ref<DownloadFile>& worker);
    /// Ends all workers, and those in line wait no longer.
    static void killsAllDown();
    /// Counts the frames of a second. The workers look after their time limits themselves.
    static void checkTimeout();

    static inline std::size_t maxThread = 30;        ///< with more than these, no other is made
    static std::vector<Ref<IDownloadClient>> pools;  ///< in line, the oldest first
    static std::vector<Ref<DownloadFile>> downs;     ///< the workers
    static inline std::int32_t _checkTimeout_n = 0;

private:
    static void watch();

    static inline std::int32_t frameId_ = 0;
};

}  // namespace dorvo
