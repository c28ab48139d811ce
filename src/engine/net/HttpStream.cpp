#include "engine/net/HttpStream.h"

#include <algorithm>
#include <cstring>

#include "engine/net/Transfer.h"

namespace dorvo {

HttpStream::HttpStream(HttpRequest request) : transfer_(Transfer::start(std::move(request), 1 << 20)) {}
HttpStream::~HttpStream() { transfer_->abort(); }

void HttpStream::open() {
    transfer_->wait();
    Transfer::State state = transfer_->state();
    if (state.status == 0 && !state.failure.empty()) throw HttpError(state.failure, 0);
    if (!state.refusal.empty()) throw HttpError(state.refusal, state.status);
}

int HttpStream::status() const { return transfer_->state().status; }
HttpHeaders HttpStream::headers() const { return transfer_->headers(); }

std::int64_t HttpStream::length() const { return headers().bodyLength(); }

double HttpStream::progress() const {
    // Of a packed answer only the packed bytes have a known end.
    const Transfer::State state = transfer_->state();
    const std::int64_t plain = length();
    const double done = plain < 0 ? state.received : read_, all = plain < 0 ? state.toReceive : plain;
    return all > 0 ? std::min(1.0, done / all) : 0;
}

std::size_t HttpStream::read(void* buffer, std::size_t count) {
    // Also when the transfer has ended well: what was read so far isn't all.
    if (aborted_) throw HttpError("Request Aborted", status());
    while (position_ == block_.size()) {
        open();
        const Transfer::State state = transfer_->state();
        block_ = transfer_->take();
        position_ = 0;
        if (!block_.empty() || !state.ended) continue;
        if (!state.failure.empty()) throw HttpError(state.failure, state.status);
        return 0;
    }
    std::size_t taken = std::min(count, block_.size() - position_);
    if (taken > 0) std::memcpy(buffer, block_.data() + position_, taken);
    position_ += taken;
    read_ += taken;
    return taken;
}

Bytes HttpStream::readAll(const std::function<void()>& grown) {
    Bytes all;
    char block[16 * 1024];
    try {
        while (std::size_t count = read(block, sizeof block)) {
            transfer_->request().requireBelievable(all.size(), transfer_->state().received);
            keepInMemory(all, {block, count}, transfer_->request().memoryLimit);
            if (grown) grown();
        }
    } catch (const std::exception&) {
        abort();  // the server may have more
        throw;
    }
    return all;
}

void HttpStream::abort() {
    aborted_ = true;
    transfer_->abort();
}

}  // namespace dorvo
