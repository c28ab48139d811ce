#pragma once
#include "core/DorvoManaBase.h"
#include "core/threads/DelDictThread.h"
#include "core/threads/WriteChatLogThread.h"

namespace dorvo {

class PkgCrcThread;
class SendHttpThread;

/// Owns the framework's workers and the queues by which they answer, and stops them all when the application quits.
class ThreadManager : public DorvoManaBase {
public:
    static void describe(ClassOf<ThreadManager>& it);
    static const Ref<ThreadManager>& Instance();

    void init();
    /// Serves each queue once. An error in one handler doesn't keep the others from theirs.
    void onUpdate() override;

    // Each starts its worker at the first call.
    void startSendHttp();
    void startWriteLog3();
    /// Measures the image cache and deletes it when it has grown too large.
    void startDelDict();
    /// Checks the packages of an app version.
    void pkgCRC_check(const std::string& appVersion);

    /// Stops every worker and waits for them together, for a bounded time. On a phone the process ends here.
    void close();

    static Ref<RequestMessageQueue> logQueue;  // the lines of the workers
    static bool checkTimeoutEnabled;

    Ref<WriteChatLogThread> writeLogThread3;
    Ref<SendHttpThread> sendHttp;

private:
    void onFrame(const Arguments&) { onUpdate(); }
    void log(const Ref<Object>&, const Value& line);
    void delDict(const Ref<Object>&, const Value& size);
    void _pkgCRC_check(const Ref<Object>&, const Value& result);

    static Ref<ThreadManager> sinstance_;
    static bool inited_;
    std::int32_t frameId_ = 0;
    Ref<DelDictThread> delThead_;
    Ref<PkgCrcThread> pkgcrc_;
    Ref<RequestMessageQueue> delDictQueue_, pkgcrcQueue_;
};

}  // namespace dorvo
