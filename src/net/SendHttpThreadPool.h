#pragma once
#include <cstdint>
#include <vector>

#include "net/DorvoHttp.h"
#include "net/SendHttpThread.h"

namespace dorvo {

/// Workers that post the forms of HTTP clients who don't want to hear of the answer. Main thread only.
class SendHttpThreadPool {
public:
    /// Puts the client at the end of the line and starts what can be started.
    static void add(const Ref<DorvoHttp>& client);
    /// Gives the first in line to a worker: a new one, while there are few.
    static void startLoad();
    static Ref<SendHttpThread> createThread();
    /// One that isn't busy, rather one with little to do; none when all are.
    static Ref<SendHttpThread> getThread();
    static std::int32_t getIdleThread();

    // The client ended in another way.
    static void sendEnd(const Ref<DorvoHttp>& client);
    static void sendloadError(const Ref<DorvoHttp>& client) { sendEnd(client); }
    static void sendloadUnload(const Ref<DorvoHttp>& client);

    static void removeSendThread(const Ref<SendHttpThread>& thread);
    static void killsAllDown();

    static inline std::size_t maxThread = 10;
    static std::vector<Ref<DorvoHttp>> pools;           // in line, the oldest first
    static std::vector<Ref<SendHttpThread>> sendHttps;  // the workers
};

}  // namespace dorvo
