#pragma once
#include "core/ThreadBase.h"
#include "engine/log/Log.h"

namespace dorvo {

/// Sends forms in the background, one after another.
class SendHttpThread : public ThreadBase {
public:
    static void describe(ClassOf<SendHttpThread>& it) { it.extends<ThreadBase>(); }

    using Form = std::vector<std::pair<std::string, std::string>>;
    void run() { log::notBuiltYet("SendHttpThread::run"); }
    /// Posts the fields in their order to the address in the field "url".
    void pushLog(const Form& form) { log::notBuiltYet("SendHttpThread::pushLog"); }
};

}  // namespace dorvo
