#pragma once
#include <memory>
#include <string>

#include "engine/net/HttpRequest.h"
#include "engine/time/Routine.h"

namespace dorvo {

class Picture;
class Texture2D;
class Transfer;
class WebForm;
class WebRequest;

/// Takes an answer block by block, on the main thread, through a buffer of its maker's own, which others may use
/// before and after.
class WebReceiver : public Object {
public:
    static void describe(ClassOf<WebReceiver>& it);
    explicit WebReceiver(std::shared_ptr<Bytes> buffer);

    /// The next `length` bytes lie in the buffer. The request already knows its status and headers. False refuses them,
    /// which ends the request with an error.
    virtual bool onReceived(WebRequest& request, const std::uint8_t* data, std::size_t length) = 0;

private:
    friend class WebRequest;
    std::shared_ptr<Bytes> buffer_;
};

/// A web request of the main thread. It runs in the background; what is known of it changes between frames only.
///
///     Ref<WebRequest> request = WebRequest::get(url);
///     request->send();
///     Wait wait = until(request);
///     co_await wait;
///     if (request->error().empty()) use(request->text());
///
/// One that was sent runs to its end even when nobody holds it any more.
class WebRequest : public PendingOperation {
public:
    // Each fails on an address that can't be used.
    static Ref<WebRequest> get(const std::string& url);
    /// A picture, which is decoded in the background too.
    static Ref<WebRequest> getTexture(const std::string& url);
    static Ref<WebRequest> post(const std::string& url, const Ref<WebForm>& form);
    static Ref<WebRequest> post(const std::string& url, const Bytes& body, const std::string& contentType);
    static Ref<WebRequest> of(HttpRequest request);
    ~WebRequest() override;
    static void describe(ClassOf<WebRequest>& it);

    // Before it is sent.
    /// An empty "Accept-Encoding" asks for an answer that isn't compressed.
    void setHeader(const std::string& name, const std::string& value);
    /// It fails after this many seconds without a byte. 0 waits for ever.
    void setTimeout(double seconds);
    /// An answer of more bytes, unpacked, is an error. Without this call they are 256 MB; a receiver has no limit.
    void setMemoryLimit(std::size_t bytes) { request_.memoryLimit = bytes; }
    /// The answer goes there and isn't kept here.
    void setReceiver(const Ref<WebReceiver>& receiver) { receiver_ = receiver; }
    void send();

    /// Ends it with an error.
    void abort();
    /// Ends it, if need be, and lets go of the answer. Nobody hears of it any more.
    void dispose();

    bool isDone() const override { return done_; }
    /// Of the answer; 0 while its length isn't known.
    float progress() const override { return downloadProgress(); }
    float downloadProgress() const;
    float uploadProgress() const;
    std::int64_t downloadedBytes() const { return received_; }
    std::int64_t uploadedBytes() const { return sent_; }

    /// 0 until the server answers.
    int status() const { return status_; }
    /// Of the answer; empty when it has no such header.
    std::string header(const std::string& name) const { return answer_.get(name); }
    const HttpHeaders& headers() const { return answer_; }
    /// Why it failed: the way there, or a status from 400 on. Empty when all is well.
    const std::string& error() const { return error_; }
    /// There is no whole answer.
    bool isNetworkError() const { return networkError_; }
    const std::string& url() const { return request_.url; }
    /// How many bytes it posts.
    std::size_t bodySize() const { return request_.body ? request_.body->size() : 0; }

    /// The answer's body; empty before the end.
    const Bytes& bytes() const { return body_; }
    std::string text() const;
    /// Of a request for one. Fails when the answer isn't a picture.
    const Ref<Texture2D>& texture();

    /// Hands out what has come since the last frame. The frame loop calls it.
    static void deliverAll();

protected:
    void releaseHeld() override;

private:
    template <class U, class... A>
    friend Ref<U> create(A&&...);
    explicit WebRequest(HttpRequest request) : request_(std::move(request)) {}
    void deliver();
    void passOn(const Bytes& block);
    void end(const std::string& error, bool networkError);
    void decode();

    HttpRequest request_;
    std::shared_ptr<Transfer> transfer_;
    Ref<WebReceiver> receiver_;
    HttpHeaders answer_;
    Bytes body_;
    bool isPicture_ = false;
    std::shared_ptr<std::optional<Picture>> picture_;
    Ref<Texture2D> texture_;
    std::string error_;
    int status_ = 0;
    bool networkError_ = false;
    bool done_ = false;
    std::int64_t sent_ = 0, toSend_ = 0, received_ = 0, toReceive_ = 0;
};

}  // namespace dorvo
