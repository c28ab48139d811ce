#pragma once
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/net/HttpRequest.h"

namespace dorvo {

class Transfer;

/// A web request failed on its way, or the server answered with an error.
class HttpError : public Error {
public:
    HttpError(const std::string& what, int status) : Error(what), status_(status) {}
    /// 0 when there was no answer.
    int status() const { return status_; }

private:
    int status_;
};

/// A web request for workers, who wait for its answer and read that like a file. Any thread may abort it: then the
/// worker gets an `HttpError` that says "Aborted".
///
///     HttpStream answer(request);
///     while (std::size_t count = answer.read(block, sizeof block)) file.write(block, count);
class HttpStream {
public:
    /// Sends it.
    explicit HttpStream(HttpRequest request);
    ~HttpStream();
    HttpStream(const HttpStream&) = delete;

    /// Waits for the answer. Fails when none comes, and with the status of an answer that is an error.
    void open();
    int status() const;
    HttpHeaders headers() const;
    /// How many bytes there are to read; -1 when the server didn't say, or packs them.
    std::int64_t length() const;
    /// Waits for the next bytes, at most `count`. 0 is the end of the whole answer; one that breaks off fails.
    std::size_t read(void* buffer, std::size_t count);
    /// All that is left, up to the request's limit for memory. Says so each time there is more.
    Bytes readAll(const std::function<void()>& grown = nullptr);
    /// The share that was read, from 0 to 1; 0 while the length isn't known.
    double progress() const;
    void abort();

private:
    std::shared_ptr<Transfer> transfer_;
    std::atomic<bool> aborted_ = false;
    Bytes block_;
    std::size_t position_ = 0;  // in the block
    std::int64_t read_ = 0;
};

}  // namespace dorvo
