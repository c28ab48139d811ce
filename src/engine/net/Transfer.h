#pragma once
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>

#include "engine/net/HttpRequest.h"

namespace dorvo {

/// One exchange with a web server: what `WebRequest` and the clients of workers stand on. One thread carries out all of
/// them. Any other may look at one, take what has come, wait for more, and end it.
///
/// Certificates are always checked. Whatever goes wrong with one transfer, a lack of memory too, ends that one only.
class Transfer {
public:
    static constexpr std::size_t everything = SIZE_MAX;

    /// At most about `ahead` bytes of the answer wait to be taken; then the server is held back. Without that the whole
    /// answer waits, up to the request's limit.
    static std::shared_ptr<Transfer> start(HttpRequest request, std::size_t ahead = everything);
    /// The address as it goes over the line: encoded where it must be, with "http://" before a bare "www.". Fails on
    /// one that can't be used.
    static std::string address(const std::string& url);
    /// One more certificate to trust besides the system's: a PEM file, or "" for none. At the start it is the one that
    /// the environment names in DORVO_CERTIFICATE.
    static void trust(const std::string& file);
    /// Ends it. The error says "Aborted", unless it had ended before.
    void abort();

    struct State {
        int status = 0;       ///< 0 until the answer's first byte
        std::string refusal;  ///< an answer that is an error, such as "HTTP 404 Not Found"
        std::string failure;  ///< why there is no whole answer
        bool ended = false;
        // Bytes on the way, packed where the answer is. 0 for a size that isn't known.
        std::int64_t sent = 0, toSend = 0, received = 0, toReceive = 0;
    };
    State state() const;
    /// The answer's, complete as soon as there is a status.
    HttpHeaders headers() const;
    const HttpRequest& request() const { return request_; }
    /// The bytes of the answer's body since the last call. After a state that has ended these are the last.
    Bytes take();
    /// Sleeps until there is something to take, or it has ended.
    void wait() const;

private:
    friend class TransferThread;
    void answered(int status);
    void end(const std::string& failure);

    HttpRequest request_;
    std::size_t ahead_ = 0;

    mutable std::mutex lock_;
    mutable std::condition_variable changed_;
    State state_;
    HttpHeaders headers_;
    std::string reason_;  // the words behind the status
    Bytes waiting_;
    std::atomic<bool> aborted_ = false;
    std::atomic<bool> held_ = false;  // until somebody takes what waits
    std::atomic<bool> released_ = false;
};

}  // namespace dorvo
