/*
 * Runs web requests for the main thread and passes on their progress once a frame. Sending starts
 * a transfer and puts the request into a shared list, whose reference keeps it alive. Each frame
 * the list is walked: a request copies the state of its transfer, feeds its receiver if it has
 * one, and otherwise takes the whole body at the end. Dropping the transfer is what removes it
 * from the list. A picture then goes through one more step in the background before the request
 * counts as done.
 */
#include "engine/net/WebRequest.h"

#include <algorithm>

#include "engine/drawing/Texture2D.h"
#include "engine/log/Secrets.h"
#include "engine/net/Transfer.h"
#include "engine/net/WebForm.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "engine/threads/Background.h"

namespace dorvo {
namespace {

// What waits for a receiver between two frames: enough for 60 MB a second at 30 frames.
constexpr std::size_t aheadOfReceiver = 2 << 20;

std::vector<Ref<WebRequest>>& running() {
    static std::vector<Ref<WebRequest>> requests;
    return requests;
}

// An unknown size is 0 and gives 0 instead of a division by zero; 50 of 200 bytes give 0.25.
float share(std::int64_t done, std::int64_t all) {
    return all > 0 ? std::min(1.0f, static_cast<float>(done) / all) : 0;
}

}  // namespace

Ref<WebRequest> WebRequest::of(HttpRequest request) {
    // Every way to make a request leads through here, so a bad address fails before there is an
    // object.
    request.url = Transfer::address(request.url);
    return create<WebRequest>(std::move(request));
}

Ref<WebRequest> WebRequest::get(const std::string& url) { return of({.url = url}); }

Ref<WebRequest> WebRequest::getTexture(const std::string& url) {
    Ref<WebRequest> request = get(url);
    request->isPicture_ = true;
    return request;
}

Ref<WebRequest> WebRequest::post(const std::string& url, const Ref<WebForm>& form) {
    // The form is encoded now; parts added to it later don't reach this request.
    WebForm::Encoded encoded = form->encode();
    return post(url, encoded.body, encoded.contentType);
}

Ref<WebRequest> WebRequest::post(const std::string& url, const Bytes& body, const std::string& contentType) {
    HttpRequest request{.url = url, .body = body};
    request.headers.set("Content-Type", contentType);
    return of(std::move(request));
}

WebRequest::~WebRequest() {
    if (transfer_) transfer_->abort();
}

void WebRequest::setHeader(const std::string& name, const std::string& value) { request_.headers.set(name, value); }
void WebRequest::setTimeout(double seconds) { request_.timeout = seconds; }

void WebRequest::send() {
    // A request is sent once. While a picture is being decoded there is no transfer, yet it isn't
    // done either, hence the check of the picture.
    if (transfer_ || picture_ || done_) return;
    transfer_ = receiver_ ? Transfer::start(request_, aheadOfReceiver) : Transfer::start(request_);
    running().emplace_back(this);
}

void WebRequest::abort() { end("Request Aborted", true); }

void WebRequest::dispose() {
    abort();
    body_ = Bytes();
}

void WebRequest::end(const std::string& error, bool networkError) {
    // The first ending counts: aborting a request that has succeeded leaves its error empty.
    if (done_) return;
    done_ = true;
    error_ = error;
    networkError_ = networkError;
    receiver_ = nullptr;
    if (!error.empty()) picture_ = nullptr;  // a worker may still be writing into it
    if (transfer_) transfer_->abort();
    transfer_ = nullptr;
}

// Success is 1 even if the length was never known. A failed request stays at the share it had
// reached.
float WebRequest::downloadProgress() const { return done_ && error_.empty() ? 1 : share(received_, toReceive_); }
float WebRequest::uploadProgress() const { return status_ != 0 ? 1 : share(sent_, toSend_); }

std::string WebRequest::text() const {
    return text::decode({reinterpret_cast<const char*>(body_.data()), body_.size()});
}

const Ref<Texture2D>& WebRequest::texture() {
    if (!texture_) {
        // The outer pointer is null after a failure or for a request of another kind; the inner
        // value is empty when decoding gave no picture.
        if (!done_ || !picture_ || !*picture_) throw Error("no picture came from " + secrets::address(request_.url));
        texture_ = create<Texture2D>(std::move(**picture_));
        picture_ = nullptr;
    }
    return texture_;
}

void WebRequest::deliverAll() {
    std::vector<Ref<WebRequest>>& all = running();
    for (std::size_t i = 0; i < all.size(); ++i) {  // a receiver may send more
        // A reference of its own, because a receiver that sends another request can make the list
        // move its elements.
        Ref<WebRequest> request = all[i];
        try {
            request->deliver();
        } catch (const std::exception& error) {
            request->end(error.what(), true);
        }
    }
    // Only after the walk, so that ending a request doesn't shift those still to be visited.
    std::erase_if(all, [](const Ref<WebRequest>& one) { return !one->transfer_; });
}

void WebRequest::deliver() {
    // It may have been ended since the last frame and still be in the list.
    if (!transfer_) return;
    // The transfer goes on meanwhile. In this order no block is left behind its end, and none comes before its status.
    const bool hasEnded = transfer_->state().ended;
    const Bytes block = receiver_ ? transfer_->take() : Bytes();
    const Transfer::State now = transfer_->state();
    sent_ = now.sent;
    toSend_ = now.toSend;
    received_ = now.received;
    toReceive_ = now.toReceive;
    if (status_ == 0 && now.status != 0) {
        status_ = now.status;
        answer_ = transfer_->headers();
    }
    if (receiver_) passOn(block);
    // The receiver may have refused the block or aborted the request, and then there is no
    // transfer left to ask.
    if (done_ || !hasEnded) return;
    if (!receiver_) body_ = transfer_->take();
    // A failure goes before a refusal and alone counts as a network error. A 404 that came whole
    // gives its text as the error, and its body can still be read.
    if (isPicture_ && now.failure.empty() && now.refusal.empty())
        decode();
    else
        end(now.failure.empty() ? now.refusal : now.failure, !now.failure.empty());
}

void WebRequest::decode() {
    transfer_ = nullptr;
    picture_ = std::make_shared<std::optional<Picture>>();
    // The worker has its own hold on the result and the bytes, so the request can be aborted or
    // disposed of meanwhile. The second function's reference keeps the request alive after the
    // list has let go of it; if it was aborted, that late ending changes nothing.
    Background::run(
        std::ssize(body_), [picture = picture_, file = body_] { *picture = Picture::decode(file); },
        [request = Ref<WebRequest>(this)] { request->end("", false); });
}

void WebRequest::passOn(const Bytes& block) {
    // Ending the request clears its receiver, while this loop still uses the receiver's buffer.
    Ref<WebReceiver> receiver = receiver_;
    Bytes& buffer = *receiver->buffer_;
    for (std::size_t at = 0; at < block.size() && !done_;) {
        // A block of 10 bytes goes through a buffer of 4 in three calls, with 4, 4 and 2 bytes.
        std::size_t length = std::min(buffer.size(), block.size() - at);
        std::copy_n(block.begin() + at, length, buffer.begin());
        at += length;
        // Stays false if the call doesn't get as far as an answer, which then counts as a refusal.
        bool accepted = false;
        World::guard("onReceived", receiver.behind(),
                     [&] { accepted = receiver->onReceived(*this, buffer.data(), length); });
        if (!accepted) end("The received data was refused", true);
    }
}

void WebRequest::releaseHeld() {
    dispose();
    // Comes last, since the list may hold the last reference.
    std::erase(running(), this);
}

void WebRequest::describe(ClassOf<WebRequest>& it) {
    it.extends<PendingOperation>();
    it.function("get", &WebRequest::get);
    it.function("getTexture", &WebRequest::getTexture);
    it.function("post", +[](std::string url, Ref<WebForm> form) { return post(url, form); });
    it.operation("setHeader", &WebRequest::setHeader);
    it.operation("send", &WebRequest::send);
    it.operation("abort", &WebRequest::abort);
    it.operation("dispose", &WebRequest::dispose);
    it.operation("getHeader", &WebRequest::header);
    it.property("timeout", +[](WebRequest& self) { return self.request_.timeout; }, &WebRequest::setTimeout);
    // A negative limit becomes 0; converted to the unsigned size as it is, -1 would be the largest
    // limit there is.
    it.property(
        "memoryLimit", +[](WebRequest& self) -> std::int64_t { return self.request_.memoryLimit; },
        +[](WebRequest& self, std::int64_t bytes) { self.setMemoryLimit(std::max<std::int64_t>(bytes, 0)); });
    it.property("downloadProgress", &WebRequest::downloadProgress);
    it.property("uploadProgress", &WebRequest::uploadProgress);
    it.property("downloadedBytes", &WebRequest::downloadedBytes);
    it.property("status", &WebRequest::status);
    it.property("error", &WebRequest::error);
    it.property("isNetworkError", &WebRequest::isNetworkError);
    it.property("url", &WebRequest::url);
    it.property("bytes", &WebRequest::bytes);
    it.property("text", &WebRequest::text);
    it.property("texture", &WebRequest::texture);
}

WebReceiver::WebReceiver(std::shared_ptr<Bytes> buffer) : buffer_(std::move(buffer)) {
    // With an empty buffer the loop in passOn would never advance.
    if (!buffer_ || buffer_->empty()) throw ArgumentError("a receiver needs a buffer");
}

void WebReceiver::describe(ClassOf<WebReceiver>& it) { it.extends<Object>(); }
DORVO_CLASS(WebRequest);
DORVO_CLASS(WebReceiver);

}  // namespace dorvo
