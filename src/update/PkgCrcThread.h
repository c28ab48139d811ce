#pragma once
#include <string>

#include "core/threads/ThreadBase.h"

namespace dorvo {

/// Checks the cached packages of an app version against the patch list, in the background. Packages that the list
/// doesn't know are passed over.
class PkgCrcThread : public ThreadBase {
public:
    static void describe(ClassOf<PkgCrcThread>& it);

    /// Once.
    void run(const std::string& appVer);

    /// Gets one message unless it is killed: 0 when all is well, 1 when a package is wrong or can't be read.
    Ref<RequestMessageQueue> completeCall;

private:
    bool areSound(const std::string& folder, const Dictionary& crc_map, const Worker::Life& life);

    bool started_ = false;
};

}  // namespace dorvo
