#include "engine/net/Transfer.h"

#include <curl/curl.h>
#include <openssl/ssl.h>
#include <signal.h>
#include <strings.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <list>

#include "engine/files/Files.h"
#include "engine/log/Secrets.h"
#include "engine/threads/Worker.h"

namespace dorvo {
namespace {

using Time = std::chrono::steady_clock;

/// What needs no proxy: whatever the environment says, and this machine, which a proxy would look for at its own place.
std::string withoutProxy() {
    const char* named = std::getenv("no_proxy");
    if (!named || !*named) named = std::getenv("NO_PROXY");
    const std::string all = named ? named : "";
    return all == "*" ? all : "localhost,127.0.0.1,::1," + all;  // only a "*" by itself means everything
}

}  // namespace

/// Carries out all transfers. It starts with the first one.
class TransferThread {
public:
    static TransferThread& get() {
        static auto* thread = new TransferThread;  // outlives what still runs when the program ends
        return *thread;
    }

    void add(std::shared_ptr<Transfer> transfer) {
        std::lock_guard lock(lock_);
        starting_.push_back(std::move(transfer));
        if (std::exchange(running_, true)) {
            curl_multi_wakeup(multi_.get());
            return;
        }
        multi_ = {curl_multi_init(), curl_multi_cleanup};
        worker_ = Worker();
        worker_.start([this, multi = multi_](Worker::Life& life) {
            life.whenStopping([multi] { curl_multi_wakeup(multi.get()); });
            run(life, multi.get());
        });
    }

    void wake() {
        std::lock_guard lock(lock_);
        if (running_) curl_multi_wakeup(multi_.get());
    }

    void trust(const std::string& file) {
        std::string system = curl_version_info(CURLVERSION_NOW)->cainfo;
        std::string all = file.empty() ? "" : Files::readText(system) + "\n" + Files::readText(file);
        std::lock_guard lock(lock_);
        certificates_ = std::move(all);
    }

private:
    TransferThread() {
        curl_share_setopt(forms_, CURLSHOPT_SHARE, CURL_LOCK_DATA_CONNECT);
        if (const char* file = std::getenv("DORVO_CERTIFICATE")) trust(file);
    }

    /// A transfer and what curl knows of it.
    struct Exchange {
        std::shared_ptr<Transfer> transfer;
        CURL* easy = nullptr;
        curl_slist* headers = nullptr;
        char error[CURL_ERROR_SIZE] = "";
        Time::time_point lastByte = Time::now();
        std::optional<CURLcode> result;  // once curl is done with it
        bool hasFailed = false;          // on our side, for this reason:
        char failure[CURL_ERROR_SIZE] = "";

        ~Exchange() {
            curl_easy_cleanup(easy);
            curl_slist_free_all(headers);
        }
    };

    /// Does something for one exchange. An error is that exchange's own, and doesn't reach curl, which is written in C.
    static bool attempt(Exchange& exchange, const auto& step) noexcept {
        try {
            if (!exchange.hasFailed) step();
        } catch (const std::exception& error) {
            exchange.hasFailed = true;
            std::lock_guard lock(exchange.transfer->lock_);
            exchange.transfer->waiting_ = Bytes();  // first: memory may be what is missing
            std::snprintf(exchange.failure, sizeof exchange.failure, "%s", error.what());
        }
        return !exchange.hasFailed;
    }

    void run(Worker::Life& life, CURLM* multi) {
        // A connection that the other side closed while we write raises this signal, which would end the program.
        sigset_t signals;
        sigemptyset(&signals);
        sigaddset(&signals, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &signals, nullptr);

        std::list<Exchange> exchanges;
        while (!life.isStopping()) {
            try {
                step(exchanges, multi);
            } catch (const std::bad_alloc&) {
                life.sleep(0.1);  // not even room for the books; nothing is lost, the next step goes on from there
            }
        }
        std::lock_guard lock(lock_);
        running_ = false;
        for (auto& transfer : std::exchange(starting_, {})) transfer->end("Request Aborted");
        while (!exchanges.empty()) end(exchanges, multi, exchanges.begin(), "Request Aborted");
    }

    void step(std::list<Exchange>& exchanges, CURLM* multi) {
        begin(exchanges, multi);
        int busy = 0, left = 0;
        curl_multi_perform(multi, &busy);
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            std::ranges::find(exchanges, message->easy_handle, &Exchange::easy)->result = message->data.result;
        }
        double next = 60;
        for (auto one = exchanges.begin(); one != exchanges.end();) next = std::min(next, watch(exchanges, multi, one));
        curl_multi_poll(multi, nullptr, 0, static_cast<int>(next * 1000) + 1, nullptr);
    }

    void begin(std::list<Exchange>& exchanges, CURLM* multi) {
        std::lock_guard lock(lock_);
        for (; !starting_.empty(); starting_.pop_front()) {
            Exchange& exchange = exchanges.emplace_back();
            exchange.transfer = std::move(starting_.front());
            attempt(exchange, [&] {
                exchange.easy = curl_easy_init();
                if (!exchange.easy) throw std::bad_alloc();
                prepare(exchange, certificates_);
                if (curl_multi_add_handle(multi, exchange.easy) != CURLM_OK) throw std::bad_alloc();
            });
        }
    }

    static void prepare(Exchange& exchange, const std::string& certificates) {
        const HttpRequest& request = exchange.transfer->request_;
        auto set = [&](CURLoption option, auto value) { curl_easy_setopt(exchange.easy, option, value); };
        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, request.followsRedirects ? 1L : 0L);
        set(CURLOPT_MAXREDIRS, 20L);
        set(CURLOPT_HTTP_VERSION, request.isHttp10 ? CURL_HTTP_VERSION_1_0 : CURL_HTTP_VERSION_1_1);
        if (request.isHttp10) set(CURLOPT_SSL_ENABLE_ALPN, 0L);  // Apache names 1.1 anyway, and curl 7 hangs up
        if (!request.usesProxy) set(CURLOPT_PROXY, "");
        set(CURLOPT_NOPROXY, withoutProxy().c_str());
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // an aborted transfer holds up no other while its name is looked up
        set(CURLOPT_ERRORBUFFER, exchange.error);
        if (!certificates.empty()) {
            curl_blob blob{const_cast<char*>(certificates.data()), certificates.size(), CURL_BLOB_COPY};
            set(CURLOPT_CAINFO_BLOB, &blob);
        }
        // Told of the folder with the system's certificates, curl would read all of them anew for each connection. So
        // the folder comes in here, where it is only asked for one that is missing.
        set(CURLOPT_CAPATH, nullptr);
        set(
            CURLOPT_SSL_CTX_FUNCTION, +[](CURL*, SSL_CTX* context, void*) {
                X509_STORE_load_path(SSL_CTX_get_cert_store(context), curl_version_info(CURLVERSION_NOW)->capath);
                return CURLE_OK;
            });

        if (request.body) {
            set(CURLOPT_POST, 1L);
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
            set(CURLOPT_POSTFIELDS, request.body->empty() ? "" : reinterpret_cast<const char*>(request.body->data()));
            // A form has a connection of its own, also where it is led on. One that has served before may end just now;
            // then curl would send the form again, though the server may have done already what it asks for.
            set(CURLOPT_SHARE, get().forms_);
            set(CURLOPT_FORBID_REUSE, 1L);
        }
        auto add = [&](const std::string& line) {
            exchange.headers = curl_slist_append(exchange.headers, line.c_str());
        };
        for (const auto& [name, value] : request.headers.lines) {
            if (strcasecmp(name.c_str(), "Accept-Encoding") == 0 && !value.empty())
                set(CURLOPT_ACCEPT_ENCODING, value.c_str());
            else
                add(value.empty() ? name + ";" : name + ": " + value);
        }
        if (!request.headers.has("Accept-Encoding")) set(CURLOPT_ACCEPT_ENCODING, "gzip, deflate");
        // What curl has read when a transfer is held back, it keeps unpacked: that may be a thousand times as much.
        const bool isPlain = request.headers.has("Accept-Encoding") && request.headers.get("Accept-Encoding").empty();
        set(CURLOPT_BUFFERSIZE, isPlain ? 128L << 10 : 4L << 10);
        add("Expect:");  // no waiting for a permission to send
        set(CURLOPT_HTTPHEADER, exchange.headers);

        set(
            CURLOPT_HEADERFUNCTION, +[](char* data, std::size_t, std::size_t size, Exchange* self) {
                return attempt(*self, [&] { receiveHeader(*self, {data, size}); }) ? size : 0;
            });
        set(CURLOPT_HEADERDATA, &exchange);
        set(
            CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t size, Exchange* self) {
                std::size_t taken = 0;
                attempt(*self, [&] { taken = receive(*self, {data, size}); });
                return taken;
            });
        set(CURLOPT_WRITEDATA, &exchange);
        set(
            CURLOPT_XFERINFOFUNCTION,
            +[](Exchange* self, curl_off_t toReceive, curl_off_t received, curl_off_t toSend, curl_off_t sent) {
                std::lock_guard lock(self->transfer->lock_);
                Transfer::State& state = self->transfer->state_;
                if (received != state.received || sent != state.sent) self->lastByte = Time::now();
                state.received = received;
                state.toReceive = toReceive;
                state.sent = sent;
                state.toSend = toSend;
                return 0;
            });
        set(CURLOPT_XFERINFODATA, &exchange);
        set(CURLOPT_NOPROGRESS, 0L);
    }

    static void receiveHeader(Exchange& exchange, std::string_view line) {
        exchange.lastByte = Time::now();
        while (!line.empty() && std::string_view("\r\n \t").find(line.back()) != std::string_view::npos)
            line.remove_suffix(1);
        Transfer& transfer = *exchange.transfer;
        std::lock_guard lock(transfer.lock_);
        if (line.starts_with("HTTP/")) {  // an answer begins; a redirect's went before
            staySecure(exchange);
            transfer.headers_.lines.clear();
            std::size_t space = line.find(' ');
            space = space == line.npos ? space : line.find(' ', space + 1);
            transfer.reason_ = space == line.npos ? "" : line.substr(space + 1);
            return;
        }
        std::size_t colon = line.find(':');
        if (colon == line.npos) return;
        std::size_t value = line.find_first_not_of(" \t", colon + 1);
        transfer.headers_.lines.emplace_back(line.substr(0, colon), value == line.npos ? "" : line.substr(value));
    }

    /// From the first secure address on, redirects lead to secure ones only: headers and forms go along with them.
    static void staySecure(Exchange& exchange) {
        const char* url = nullptr;
        curl_easy_getinfo(exchange.easy, CURLINFO_EFFECTIVE_URL, &url);
        if (url && strncasecmp(url, "https:", 6) == 0)
            curl_easy_setopt(exchange.easy, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    }

    static std::size_t receive(Exchange& exchange, std::string_view block) {
        exchange.lastByte = Time::now();
        Transfer& transfer = *exchange.transfer;
        std::lock_guard lock(transfer.lock_);
        if (transfer.waiting_.size() >= transfer.ahead_) {
            transfer.held_ = true;
            return CURL_WRITEFUNC_PAUSE;
        }
        transfer.answered(status(exchange));
        const bool isKept = transfer.ahead_ == Transfer::everything;
        if (isKept) transfer.request_.requireBelievable(transfer.waiting_.size(), transfer.state_.received);
        keepInMemory(transfer.waiting_, block, isKept ? transfer.request_.memoryLimit : Transfer::everything);
        transfer.changed_.notify_all();
        return block.size();
    }

    /// Looks after one transfer and goes on to the next. Answers how many seconds it may be left alone.
    double watch(std::list<Exchange>& exchanges, CURLM* multi, std::list<Exchange>::iterator& one) {
        Exchange& exchange = *one;
        Transfer& transfer = *exchange.transfer;
        auto after = std::next(one);
        double next = 60;
        if (transfer.aborted_) {
            end(exchanges, multi, one, "Request Aborted");
        } else if (exchange.hasFailed || exchange.result) {
            end(exchanges, multi, one, why(exchange));
        } else if (transfer.released_.exchange(false)) {
            exchange.lastByte = Time::now();
            if (CURLcode code = curl_easy_pause(exchange.easy, CURLPAUSE_CONT)) exchange.result = code;
            next = 0;
        } else if (transfer.request_.timeout > 0 && !transfer.held_) {
            next = transfer.request_.timeout - std::chrono::duration<double>(Time::now() - exchange.lastByte).count();
            if (next <= 0) {
                end(exchanges, multi, one, "Request timeout");
                next = 60;
            }
        }
        one = after;
        return next;
    }

    static int status(const Exchange& exchange) {
        long status = 0;
        curl_easy_getinfo(exchange.easy, CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }
    /// Empty when it ended well.
    static std::string why(const Exchange& exchange) {
        if (exchange.hasFailed) return exchange.failure;
        if (exchange.result == CURLE_OK) return "";
        if (exchange.result == CURLE_UNSUPPORTED_PROTOCOL && status(exchange) / 100 == 3)
            return "the redirect leads to an address that isn't safe";
        return exchange.error[0] ? exchange.error : curl_easy_strerror(*exchange.result);
    }

    static void end(std::list<Exchange>& exchanges, CURLM* multi, std::list<Exchange>::iterator one,
                    const std::string& failure) {
        {
            std::lock_guard lock(one->transfer->lock_);
            if (failure.empty()) one->transfer->answered(status(*one));
        }
        curl_multi_remove_handle(multi, one->easy);
        one->transfer->end(failure);
        exchanges.erase(one);
    }

    std::mutex lock_;
    std::list<std::shared_ptr<Transfer>> starting_;
    CURLSH* const forms_ = curl_share_init();  // their connections; each is closed after its one use
    std::shared_ptr<CURLM> multi_;
    std::string certificates_;  // the system's and the added one, empty without an added one
    bool running_ = false;
    Worker worker_;
};

std::string Transfer::address(const std::string& url) {
    std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    char *scheme = nullptr, *whole = nullptr;
    std::string full = url.starts_with("www.") ? "http://" + url : url;
    bool good =
        curl_url_set(parts.get(), CURLUPART_URL, full.c_str(), CURLU_URLENCODE | CURLU_ALLOW_SPACE) == CURLUE_OK &&
        curl_url_get(parts.get(), CURLUPART_SCHEME, &scheme, 0) == CURLUE_OK &&
        (scheme == std::string("http") || scheme == std::string("https")) &&
        curl_url_get(parts.get(), CURLUPART_URL, &whole, CURLU_URLENCODE) == CURLUE_OK;
    std::string answer = good ? whole : "";
    curl_free(scheme);
    curl_free(whole);
    if (!good) throw ArgumentError("'" + secrets::address(url) + "' is no web address");
    return answer;
}

std::shared_ptr<Transfer> Transfer::start(HttpRequest request, std::size_t ahead) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK) throw Error("the web library doesn't start");
    request.url = address(request.url);
    auto transfer = std::make_shared<Transfer>();
    transfer->request_ = std::move(request);
    transfer->ahead_ = ahead;
    TransferThread::get().add(transfer);
    return transfer;
}

void Transfer::trust(const std::string& file) { TransferThread::get().trust(file); }

void Transfer::abort() {
    end("Request Aborted");
    aborted_ = true;
    TransferThread::get().wake();
}

Transfer::State Transfer::state() const {
    std::lock_guard lock(lock_);
    return state_;
}

HttpHeaders Transfer::headers() const {
    std::lock_guard lock(lock_);
    return headers_;
}

Bytes Transfer::take() {
    Bytes taken;
    {
        std::lock_guard lock(lock_);
        taken.swap(waiting_);
    }
    if (held_.exchange(false)) {
        released_ = true;
        TransferThread::get().wake();
    }
    return taken;
}

void Transfer::wait() const {
    std::unique_lock lock(lock_);
    changed_.wait(lock, [this] { return state_.ended || !waiting_.empty(); });
}

/// The answer's first byte is there, or its end. Before that there may have been redirects.
void Transfer::answered(int status) {
    if (state_.status != 0) return;
    state_.status = status;
    // Callers look for this word whatever the server calls it.
    if (status == 416) reason_ = "Range Not Satisfiable";
    if (status >= 400) state_.refusal = "HTTP " + std::to_string(status) + (reason_.empty() ? "" : " " + reason_);
}

void Transfer::end(const std::string& failure) {
    std::lock_guard lock(lock_);
    if (state_.ended) return;
    state_.failure = failure;
    state_.ended = true;
    changed_.notify_all();
}

}  // namespace dorvo
