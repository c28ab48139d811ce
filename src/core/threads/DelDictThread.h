#pragma once
#include "core/threads/ThreadBase.h"

namespace dorvo {

/// Measures the image cache, and deletes it when it has grown past its limit.
class DelDictThread : public ThreadBase {
public:
    static void describe(ClassOf<DelDictThread>& it);

    /// Posts the measured size in KB to `completeCall`, also when the folder was deleted after that.
    void run();

    Ref<RequestMessageQueue> completeCall;  // `run` takes it along
};

}  // namespace dorvo
