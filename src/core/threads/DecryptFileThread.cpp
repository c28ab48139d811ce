#include "core/threads/DecryptFileThread.h"

#include "base/SEncrypt.h"
#include "core/DorvoDebug.h"

namespace dorvo {

void DecryptFileThread::run() {
    startThread([pending = pending_](Worker::Life& life) {
        do {
            DecryptData item;
            {
                std::lock_guard guard(pending->lock);
                if (pending->list.empty()) continue;
                item = std::move(pending->list.front());
                pending->list.pop_front();
            }
            Bytes decoded = SEncrypt::ByteDecrypt(item.byteArray);
            if (item.isText && item.decFileQueue)
                item.decFileQueue->push(Ref<Object>(), std::string(decoded.begin(), decoded.end()));
        } while (life.sleep(0.01));
    });
    DorvoDebug::threadLog("DecryptFileThread start");
}

void DecryptFileThread::pushByte(DecryptData item) {
    std::lock_guard guard(pending_->lock);
    pending_->list.push_back(std::move(item));
}

void DecryptFileThread::describe(ClassOf<DecryptFileThread>& it) { it.extends<ThreadBase>(); }
DORVO_CLASS(DecryptFileThread);

}  // namespace dorvo
