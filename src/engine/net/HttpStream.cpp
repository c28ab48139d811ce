#include "engine/net/HttpStream.h"

#include <algorithm>
#include <charconv>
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
std::string HttpStream::header(const std::string& name) const { return transfer_->headers().get(name); }

std::int64_t HttpStream::length() const {
    std::string text = header("Content-Length");
    std::int64_t length = -1;
    if (header("Content-Encoding").empty()) std::from_chars(text.data(), text.data() + text.size(), length);
    return length;
}

std::size_t HttpStream::read(void* buffer, std::size_t count) {
    if (aborted_ || position_ == block_.size()) {
        open();
        Transfer::State state = transfer_->state();
        block_ = transfer_->take();
        position_ = 0;
        if ((aborted_ || block_.empty()) && !state.failure.empty()) throw HttpError(state.failure, state.status);
    }
    std::size_t taken = std::min(count, block_.size() - position_);
    if (taken > 0) std::memcpy(buffer, block_.data() + position_, taken);
    position_ += taken;
    return taken;
}

Bytes HttpStream::readAll() {
    Bytes all;
    std::uint8_t block[16 * 1024];
    while (std::size_t count = read(block, sizeof block)) all.insert(all.end(), block, block + count);
    return all;
}

void HttpStream::abort() {
    aborted_ = true;
    transfer_->abort();
}

}  // namespace dorvo
