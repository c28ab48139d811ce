#pragma once
#include <deque>
#include <mutex>
#include <string>

#include "engine/object/ClassOf.h"

namespace dorvo {

class RequestMessageQueue;

/// What a worker tells the main thread: who it is, and one value.
class RequestMessage : public Object {
public:
    static void describe(ClassOf<RequestMessage>& it);
    RequestMessage() = default;
    RequestMessage(const Ref<Object>& target, const Value& data) : target(target), data(data) {}
    /// Hands itself to the queue's handler.
    virtual void Execute(RequestMessageQueue& queue);

    Ref<Object> target;
    Value data;
};

/// Messages on their way to the main thread. Any thread pushes; the owner pumps once a frame, one message a time.
class RequestMessageQueue : public Object {
public:
    using QueueCallback = Callback<void(const Ref<Object>&, const Value&)>;
    static void describe(ClassOf<RequestMessageQueue>& it);
    explicit RequestMessageQueue(const std::string& name = "", const QueueCallback& handler = nullptr)
        : queueFun(handler), name(name) {}

    void push(const Ref<RequestMessage>& message);
    /// The same for a sender and a value.
    void push(const Ref<Object>& target, const Value& data) { push(create<RequestMessage>(target, data)); }
    std::int32_t Count() const;
    void clear();
    /// The handler runs under the queue's lock. It may push, count, clear or drop this queue; it must not wait for a
    /// worker that pushes here. An error that leaves it reaches the caller.
    void pump();

    QueueCallback queueFun;
    std::string name;

private:
    std::deque<Ref<RequestMessage>> messages_;
    mutable std::recursive_mutex lock_;
};

}  // namespace dorvo
