#pragma once
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "core/threads/ThreadBase.h"
#include "engine/net/HttpRequest.h"

namespace dorvo {

class HttpStream;

/// Sends requests that nobody waits for, one after another, ten a second at most. Nobody hears of the answers; what
/// goes wrong is a line in the log.
class SendHttpThread : public ThreadBase {
public:
    static void describe(ClassOf<SendHttpThread>& it);

    /// Texts by name, in order. "url" says where to, "submitType" is "post" or "get"; any other request is dropped.
    /// A post sends them all, those two included.
    using Form = std::vector<std::pair<std::string, std::string>>;
    void run();
    void pushLog(const Form& request);
    /// One that is ready as it is.
    void push(HttpRequest request);
    /// How many wait.
    std::int32_t getSendTotal() const;

    std::int32_t httpThreadIndex = 0;  // in its pool
    bool startUpBool = false;          // busy: the pool gives it nothing

    static const std::string DefaultUserAgent;

private:
    void work(Worker::Life& life);
    void send(HttpRequest request, Worker::Life& life);

    mutable std::mutex lock_;
    std::deque<std::variant<Form, HttpRequest>> https_;
    std::shared_ptr<HttpStream> current_;
};

}  // namespace dorvo
