#pragma once
#include <deque>
#include <mutex>

#include "core/threads/ThreadBase.h"

namespace dorvo {

/// Bytes to be unscrambled, and where their text goes.
struct DecryptData {
    Bytes byteArray;
    bool isText = false;
    Ref<RequestMessageQueue> decFileQueue;
};

/// Unscrambles files in the background.
class DecryptFileThread : public ThreadBase {
public:
    static void describe(ClassOf<DecryptFileThread>& it);

    void run();
    void pushByte(DecryptData item);

private:
    struct Pending {
        std::mutex lock;
        std::deque<DecryptData> list;
    };
    std::shared_ptr<Pending> pending_ = std::make_shared<Pending>();
};

}  // namespace dorvo
