#include "core/threads/DelDictThread.h"

#include "config/CacheFolder.h"
#include "engine/files/Files.h"

namespace dorvo {
namespace {

constexpr std::int32_t limit = 102400;  // KB

/// Adds up the files in KB. What was counted before an error stays.
void measure(const std::string& folder, const Worker::Life& life, std::int32_t& size) {
    for (const Ref<FileEntry>& entry : Files::list(folder)) {
        if (life.isStopping()) return;
        if (entry->isFolder)
            measure(entry->path, life, size);
        else
            size = static_cast<std::int32_t>(std::min<std::int64_t>(size + entry->size / 1024, INT32_MAX));
    }
}

}  // namespace

void DelDictThread::run() {
    std::string folder = CacheFolder::path + "/img";
    Ref<RequestMessageQueue> complete = std::move(completeCall);
    startThread([self = Ref<DelDictThread>(this), folder, complete](Worker::Life& life) {
        std::int32_t size = 0;
        // The cache is only a cache: what can't be read or deleted now is there next time.
        try {
            if (Files::isFolder(folder)) measure(folder, life, size);
        } catch (const std::exception&) {
        }
        try {
            if (size > limit && !life.isStopping()) Files::remove(folder);
        } catch (const std::exception&) {
        }
        if (complete) complete->push(Ref<Object>(self.behind()), size);
    });
}

void DelDictThread::describe(ClassOf<DelDictThread>& it) { it.extends<ThreadBase>(); }
DORVO_CLASS(DelDictThread);

}  // namespace dorvo
