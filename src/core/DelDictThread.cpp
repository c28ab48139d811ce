/*
 * Measures the img folder under the cache path on a worker thread and removes it whole when it
 * exceeds 102400 KB. run() starts the job, and sizeInKB adds up the files until the worker is told
 * to stop. The callback gets the size measured before removal, or 0 if measuring threw.
 */
#include "core/DelDictThread.h"

#include "engine/files/Files.h"
#include "services/DorvoLuaUtil.h"

namespace dorvo {
namespace {

constexpr std::int32_t limit = 102400;  // KB

std::int32_t sizeInKB(const std::string& folder, const Worker::Life& life) {
    std::int64_t size = 0;
    for (const Ref<FileEntry>& file : Files::list(folder, true)) {
        if (life.isStopping()) break;
        // Whole KB per file: 1023 bytes add 0, 2047 add 1.
        size += file->size / 1024;
    }
    return static_cast<std::int32_t>(std::min<std::int64_t>(size, INT32_MAX));
}

}  // namespace

void DelDictThread::run() {
    std::string folder = DorvoLuaUtil::getCachePath() + "/img";
    startThread([self = Ref<DelDictThread>(this), folder, complete = completeCall](Worker::Life& life) {
        std::int32_t size = 0;
        try {
            if (Files::isFolder(folder)) size = sizeInKB(folder, life);
            if (size > limit && !life.isStopping()) Files::remove(folder);
        } catch (const std::exception&) {
            // The cache is only a cache: what can't be read or deleted now is there next time.
        }
        if (complete) complete->push(Ref<Object>(self.behind()), size);
    });
}

void DelDictThread::describe(ClassOf<DelDictThread>& it) { it.extends<ThreadBase>(); }

}  // namespace dorvo
