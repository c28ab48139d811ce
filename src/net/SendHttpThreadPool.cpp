#include "net/SendHttpThreadPool.h"

#include <algorithm>

#include "engine/object/ClassOf.h"

namespace dorvo {

constinit std::vector<Ref<DorvoHttp>> SendHttpThreadPool::pools;
constinit std::vector<Ref<SendHttpThread>> SendHttpThreadPool::sendHttps;

void SendHttpThreadPool::add(const Ref<DorvoHttp>& client) {
    std::erase(pools, client);
    pools.push_back(client);
    startLoad();
}

void SendHttpThreadPool::startLoad() {
    if (pools.empty()) return;
    Ref<SendHttpThread> thread = sendHttps.size() <= maxThread ? createThread() : getThread();
    if (!thread) return;
    Ref<DorvoHttp> client = pools.front();
    pools.erase(pools.begin());
    if (std::optional<HttpRequest> request = client->takeRequest()) thread->push(std::move(*request));
}

Ref<SendHttpThread> SendHttpThreadPool::createThread() {
    Ref<SendHttpThread> thread = create<SendHttpThread>();
    thread->httpThreadIndex = static_cast<std::int32_t>(sendHttps.size());
    thread->run();
    sendHttps.push_back(thread);
    return thread;
}

Ref<SendHttpThread> SendHttpThreadPool::getThread() {
    Ref<SendHttpThread> free;
    for (const Ref<SendHttpThread>& thread : sendHttps) {
        if (thread->startUpBool) continue;
        if (thread->getSendTotal() < 2) return thread;
        if (!free) free = thread;
    }
    return free;
}

std::int32_t SendHttpThreadPool::getIdleThread() {
    return static_cast<std::int32_t>(
        std::ranges::count(sendHttps, false, [](const auto& thread) { return thread->startUpBool; }));
}

void SendHttpThreadPool::sendEnd(const Ref<DorvoHttp>& client) {
    if (std::ranges::find(pools, client) != pools.end()) startLoad();
}

void SendHttpThreadPool::sendloadUnload(const Ref<DorvoHttp>& client) {
    std::erase(pools, client);
    startLoad();
}

void SendHttpThreadPool::removeSendThread(const Ref<SendHttpThread>& thread) { std::erase(sendHttps, thread); }

void SendHttpThreadPool::killsAllDown() {
    for (const Ref<SendHttpThread>& thread : std::exchange(sendHttps, {})) thread->killThread();
}

}  // namespace dorvo
