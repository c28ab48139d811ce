#include "core/threads/RequestMessageQueue.h"

namespace dorvo {

void RequestMessage::Execute(RequestMessageQueue& queue) {
    if (queue.queueFun) queue.queueFun(target, data);
}

void RequestMessageQueue::push(const Ref<RequestMessage>& message) {
    std::lock_guard guard(lock_);
    messages_.push_back(message);
}

std::int32_t RequestMessageQueue::Count() const {
    std::lock_guard guard(lock_);
    return static_cast<std::int32_t>(messages_.size());
}

void RequestMessageQueue::clear() {
    std::lock_guard guard(lock_);
    messages_.clear();
}

void RequestMessageQueue::pump() {
    std::lock_guard guard(lock_);
    if (messages_.empty()) return;
    Ref<RequestMessage> message = std::move(messages_.front());
    messages_.pop_front();
    if (message) message->Execute(*this);
}

void RequestMessage::describe(ClassOf<RequestMessage>& it) { it.extends<Object>(); }
void RequestMessageQueue::describe(ClassOf<RequestMessageQueue>& it) {
    it.extends<Object>();
    it.holds(&RequestMessageQueue::queueFun, &RequestMessageQueue::messages_);
}
DORVO_CLASS(RequestMessage);
DORVO_CLASS(RequestMessageQueue);

}  // namespace dorvo
