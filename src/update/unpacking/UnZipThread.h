#pragma once
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

class RequestMessageQueue;
class ResTempData;
class ZipWorker;

/// Starts the workers that unzip, and knows those that run. Each answers once, unless it is killed: through `complete`,
/// or with the error's text through `error`. None tells of its progress. Any queue may be none.
class UnZipThread {
public:
    using Queue = Ref<RequestMessageQueue>;

    /// A zip file into a folder.
    static Ref<ZipWorker> unzip(const std::string& zipFile, const std::string& folder, const Queue& progress,
                                const Queue& complete, const Queue& error);
    /// The script archive, opened with the request's password. Answers a `Dictionary` of sources by module name.
    static Ref<ZipWorker> unzipToCache(const ResTempData& request, Bytes archive, const Queue& progress,
                                       const Queue& complete, const Queue& error);
    /// The same with compiled functions. The script state is lent meanwhile.
    static Ref<ZipWorker> unzipToCacheNew(const ResTempData& request, Bytes archive, const Queue& progress,
                                          const Queue& complete, const Queue& error);

    /// From any thread.
    static void removeDownThread(const ZipWorker& worker);
    static void killsAllDown();
};

}  // namespace dorvo
