/*
 * Answers HTTP requests on the loopback address, plain, over TLS, or both at one port, and can
 * delay, slow down, alter or break off its answers when told to. One thread accepts clients and
 * gives each a thread of its own, which parses requests, looks for an answer set for the path or
 * else a file in the folder, and sends it. One lock guards the answers, the questions, the cached
 * file, the list of connections and the flag for the end. Pauses wait on the condition variable,
 * so the destructor can cut them short before it joins the threads.
 */
#include "HttpServer.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <signal.h>
#include <strings.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cctype>
#include <chrono>
#include <cstring>
#include <fstream>
#include <stdexcept>
#include <utility>

namespace dorvo::testing {
namespace {

std::string gzip(const std::string& text) {
    z_stream stream{};
    // Adding 16 to the 15 bits of the window makes zlib write a gzip header and trailer instead of
    // its own. The buffer has the size of deflateBound, so a single call with Z_FINISH is enough.
    deflateInit2(&stream, 9, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY);
    std::string packed(deflateBound(&stream, text.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    stream.avail_in = text.size();
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = packed.size();
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

// Undoes percent encoding; a percent sign without two hex digits behind it stays, so "a%20b%zz"
// becomes "a b%zz". `plus` is what a '+' turns into: a blank in forms, itself in paths.
std::string decoded(const std::string& text, char plus = ' ') {
    auto isDigit = [&](std::size_t i) { return i < text.size() && std::isxdigit(static_cast<unsigned char>(text[i])); };
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '+')
            plain += plus;
        else if (text[i] == '%' && isDigit(i + 1) && isDigit(i + 2))
            plain += static_cast<char>(std::stoi(text.substr(i + 1, 2), nullptr, 16)), i += 2;
        else
            plain += text[i];
    }
    return plain;
}

/// What stands between two marks; the text is cut behind it.
std::string until(std::string& text, const std::string& mark) {
    // Without the mark, the whole text is returned and nothing is left of it. The loops that cut
    // up headers and forms rely on this to end.
    std::size_t end = text.find(mark);
    std::string part = text.substr(0, end);
    text.erase(0, end == text.npos ? end : end + mark.size());
    return part;
}

// The "; " in front keeps `name` from being found within `filename`. The 4 stands for the two
// characters of "; " and the two of `="`. A missing key gives an empty text.
std::string quotedAfter(const std::string& text, const std::string& key) {
    std::size_t at = text.find("; " + key + "=\"");
    if (at == text.npos) return "";
    at += key.size() + 4;
    return text.substr(at, text.find('"', at) - at);
}

// Names are compared without regard to case, and the first of several equal ones counts. A missing
// header looks the same as an empty one.
std::string headerOf(const std::vector<std::pair<std::string, std::string>>& headers, const std::string& name) {
    for (const auto& [key, value] : headers)
        if (strcasecmp(key.c_str(), name.c_str()) == 0) return value;
    return "";
}

}  // namespace

std::string noise(std::size_t size, unsigned seed) {
    // A stream cipher's output: tests are built without optimisation, and the library's loops are fast all the same.
    std::string bytes(size, '\0');
    auto data = reinterpret_cast<unsigned char*>(bytes.data());
    unsigned char key[16] = {};
    std::memcpy(key, &seed, sizeof seed);
    EVP_CIPHER_CTX* cipher = EVP_CIPHER_CTX_new();
    int written = 0;
    EVP_EncryptInit(cipher, EVP_aes_128_ctr(), key, key);
    // The buffer holds zeros and is encrypted in place, which leaves the bare key stream: the same
    // seed and size give the same bytes again.
    EVP_EncryptUpdate(cipher, data, &written, data, static_cast<int>(size));
    EVP_CIPHER_CTX_free(cipher);
    return bytes;
}

std::string HttpQuestion::header(const std::string& name) const { return headerOf(headers, name); }

std::vector<HttpQuestion::Field> HttpQuestion::fields() const {
    std::vector<Field> all;
    std::string type = header("Content-Type"), rest = body;
    if (type.find("multipart/") == type.npos) {
        while (!rest.empty()) {
            std::string value = until(rest, "&"), name = until(value, "=");
            all.push_back({decoded(name), decoded(value), "", ""});
        }
        return all;
    }
    // Everything behind "boundary=" is taken, so it has to come last in the header and without
    // quotes.
    std::string mark = "--" + type.substr(type.find("boundary=") + 9);
    until(rest, mark + "\r\n");
    // Behind each mark there is either a line break and another part, or the "--" that closes the
    // form.
    while (!rest.empty() && rest != "--\r\n") {
        std::string part = until(rest, "\r\n" + mark);
        if (rest.starts_with("\r\n")) rest.erase(0, 2);
        std::string head = until(part, "\r\n\r\n");
        std::size_t at = head.find("\r\nContent-Type: ");
        // By now `part` has lost its head and is the content alone. The 16 is the length of the
        // line break and "Content-Type: ".
        all.push_back({quotedAfter(head, "name"), part, quotedAfter(head, "filename"),
                       at == head.npos ? "" : head.substr(at + 16)});
    }
    return all;
}

std::string HttpQuestion::form() const {
    std::string text;
    for (const Field& field : fields()) text += (text.empty() ? "" : " ") + field.name + "=" + field.value;
    return text;
}

/// One client. It is read and written by its own thread; the server only shuts it down.
class HttpServer::Connection {
public:
    Connection(int socket, int number, SSL_CTX* security) : socket_(socket), number(number) {
        if (!security) return;
        secure_ = SSL_new(security);
        SSL_set_fd(secure_, socket);
    }
    // The thread is joined first, as it still uses the socket; closed earlier, its number could go
    // to another client. SSL_set_fd doesn't hand over the descriptor, so SSL_free leaves it open.
    ~Connection() {
        if (thread.joinable()) thread.join();
        SSL_free(secure_);
        close(socket_);
    }
    /// With `mayBePlain` the first byte decides: a handshake begins with 22.
    bool begin(bool mayBePlain) {
        // Peeking leaves the byte in the socket, for the handshake or the request to read again.
        // With `secure_` null, reading and writing take the plain way from here on.
        if (char first = 0; mayBePlain && (recv(socket_, &first, 1, MSG_PEEK) != 1 || first != 22))
            SSL_free(std::exchange(secure_, nullptr));
        return !secure_ || SSL_accept(secure_) == 1;
    }
    // Wakes a thread that is blocked on the socket, but keeps the descriptor taken until the
    // destructor closes it.
    void end() { shutdown(socket_, SHUT_RDWR); }
    /// Before the end: over TLS, clients see these last bytes first.
    void sayGoodbye() {
        if (secure_) SSL_shutdown(secure_);
    }

    bool write(std::string_view text) {
        for (std::size_t sent = 0; sent < text.size();) {
            // One call may take only a part, hence the loop. SSL_write has no counterpart to
            // MSG_NOSIGNAL, which is why `serve` blocks SIGPIPE.
            long count = secure_ ? SSL_write(secure_, text.data() + sent, static_cast<int>(text.size() - sent))
                                 : ::send(socket_, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
            if (count <= 0) return false;
            sent += count;
        }
        return true;
    }
    /// Reads until the text holds so many bytes, or the mark.
    bool read(std::string& text, std::size_t size, const char* mark = nullptr) {
        // With a mark, `size` doesn't count. More may arrive than was asked for; it stays in the
        // text, for the body or the next request. The limits are 1 MiB for a search and 1 GiB for
        // a body.
        while (mark ? text.find(mark) == text.npos : text.size() < size) {
            char block[16384];
            long count = secure_ ? SSL_read(secure_, block, sizeof block) : recv(socket_, block, sizeof block, 0);
            if (count <= 0 || text.size() > (mark ? 1u << 20 : 1u << 30)) return false;
            text.append(block, count);
        }
        return true;
    }

private:
    int socket_;
    SSL* secure_ = nullptr;

public:
    const int number;
    std::thread thread;
    std::atomic<bool> ended = false;
};

HttpServer::HttpServer(Kind kind, int port) : kind_(kind) {
    socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // Lets a fixed port be taken again soon after a previous run, while its old connections still
    // linger.
    if (const int yes = 1; port != 0) setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_port = htons(port);
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(socket_, 64) != 0)
        throw std::runtime_error(std::string("the server can't listen: ") + std::strerror(errno));
    if (kind != Kind::plain) makeCertificate();
    // For port 0 the system has chosen one at `bind`, and only the socket knows it.
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { listen(); });
}

HttpServer::~HttpServer() {
    {
        // `listen` adds connections under this same lock and looks at the flag first, so none can
        // slip in after the others were shut down.
        std::lock_guard lock(lock_);
        ending_ = true;
        for (Connection& connection : connections_) connection.end();
        changed_.notify_all();
    }
    // Makes `accept4` fail, so that `listen` sees the end. Clearing the list then joins the
    // clients' threads; it happens without the lock, because they may need it to finish.
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    connections_.clear();
    close(socket_);
    SSL_CTX_free(security_);
}

std::string HttpServer::url(const std::string& path) const {
    return (kind_ == Kind::secure ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(port_) + path;
}

void HttpServer::answer(const std::string& path, HttpAnswer answer) {
    setAnswering(path, [answer = std::make_shared<HttpAnswer>(std::move(answer))](auto&) { return answer; });
}

void HttpServer::answer(const std::string& path, std::function<HttpAnswer(const HttpQuestion&)> answer) {
    // Runs on the client's thread and without the lock, so several calls may overlap, and what the
    // function shares must bear that.
    setAnswering(path, [answer](auto& question) { return std::make_shared<HttpAnswer>(answer(question)); });
}

void HttpServer::answerInTurn(const std::string& path, std::vector<HttpAnswer> answers) {
    auto all = std::make_shared<std::vector<HttpAnswer>>(std::move(answers));
    setAnswering(path, [all, turn = std::make_shared<std::atomic<std::size_t>>(0)](auto&) {
        // The last answer repeats: of three, the fourth request gets the third again. The pointer
        // shares ownership of the whole vector, which must not be empty.
        return std::shared_ptr<HttpAnswer>(all, &all->at(std::min((*turn)++, all->size() - 1)));
    });
}

void HttpServer::setAnswering(const std::string& path, Answering answering) {
    std::lock_guard lock(lock_);
    answers_[path] = std::move(answering);
}

void HttpServer::serveFolder(const std::string& folder) {
    std::lock_guard lock(lock_);
    folder_ = folder;
}

void HttpServer::forgetAnswers() {
    std::lock_guard lock(lock_);
    answers_.clear();
}

void HttpServer::forgetQuestions() {
    std::lock_guard lock(lock_);
    // From here on `questions`, `ranges` and `waitFor` see no new requests either.
    keepsQuestions_ = false;
    questions_.clear();
}

std::shared_ptr<const HttpAnswer> HttpServer::fileAnswer(const std::string& asked) const {
    std::lock_guard lock(lock_);
    const std::string name = decoded(asked, '+'), path = folder_ + name;
    // Looks at the decoded name, so "/%2e%2e/x" is refused like "/../x", and hidden files with
    // them. A zero byte would end the path early in `stat`.
    const bool liesInside = name.starts_with('/') && name.find("/.") == name.npos && name.find('\0') == name.npos;
    struct stat found;
    if (folder_.empty() || !liesInside || stat(path.c_str(), &found) != 0 || !S_ISREG(found.st_mode))
        return std::make_shared<HttpAnswer>(HttpAnswer{"not here", 404});
    // Path, size, time and inode together tell whether the cached file is still the same. Many
    // ranges of one large file thus read it once; another file replaces it.
    std::string version = path;
    for (long long fact : {found.st_size, found.st_mtim.tv_sec, found.st_mtim.tv_nsec, static_cast<long>(found.st_ino)})
        version += " " + std::to_string(fact);
    if (lastFile_.first != version) {
        std::string body(found.st_size, '\0');
        if (!std::ifstream(path, std::ios::binary).read(body.data(), std::ssize(body)))
            return std::make_shared<HttpAnswer>(HttpAnswer{"can't be read", 500});
        lastFile_ = {version, std::make_shared<HttpAnswer>(HttpAnswer{std::move(body)})};
    }
    return lastFile_.second;
}

std::string HttpServer::ranges(const std::string& path) const {
    std::string all;
    for (const HttpQuestion& question : questions()) {
        if (question.path != path) continue;
        std::string range = question.header("Range");
        // Cuts off "bytes=", so a whole request followed by one for "bytes=100-199" gives "all
        // 100-199".
        all += (all.empty() ? "" : " ") + (range.empty() ? "all" : range.substr(6));
    }
    return all;
}

std::vector<HttpQuestion> HttpServer::questions() const {
    std::lock_guard lock(lock_);
    return questions_;
}

bool HttpServer::waitFor(std::size_t count, double seconds) const {
    std::unique_lock lock(lock_);
    return changed_.wait_for(lock, std::chrono::duration<double>(seconds), [&] { return questions_.size() >= count; });
}

/// False when the test is over.
bool HttpServer::sleep(double seconds) {
    std::unique_lock lock(lock_);
    // The wait returns what the condition says, so zero or negative seconds don't pause but still
    // report the end.
    return !changed_.wait_for(lock, std::chrono::duration<double>(seconds), [&] { return ending_; });
}

void HttpServer::listen() {
    for (int number = 1;; ++number) {
        int client = accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC);
        // The pause keeps a lasting failure from spinning, and returns false once the server is
        // being destroyed.
        if (client < 0 && !sleep(0.05)) return;
        std::lock_guard lock(lock_);
        // Joins the removed threads under the lock. That is brief, as `ended` is the last thing
        // they set.
        connections_.remove_if([](const Connection& one) { return one.ended.load(); });
        if (client < 0) continue;  // such as for want of descriptors, which those that have ended gave back
        if (ending_) return void(close(client));
        Connection& connection = connections_.emplace_back(client, number, security_);
        connection.thread = std::thread([this, &connection] {
            serve(connection);
            connection.sayGoodbye();
            connection.end();
            connection.ended = true;
        });
    }
}

void HttpServer::serve(Connection& connection) {
    sigset_t signals;  // clients hang up while we write
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    if (!connection.begin(kind_ == Kind::both)) return;
    std::string waiting;
    for (bool keepsAlive = true; keepsAlive && connection.read(waiting, 0, "\r\n\r\n");) {
        std::string head = until(waiting, "\r\n\r\n"), line = until(head, "\r\n");
        HttpQuestion question;
        question.connection = connection.number;
        // "GET /a?b=1 HTTP/1.1" is cut from the left: the method is "GET", `query` first holds
        // "/a?b=1" and gives up "/a" as the path, and the version is left in `line`.
        question.method = until(line, " ");
        question.query = until(line, " ");
        question.path = until(question.query, "?");
        question.version = line;
        while (!head.empty()) {
            std::string value = until(head, "\r\n"), name = until(value, ":");
            question.headers.emplace_back(name, value.starts_with(" ") ? value.substr(1) : value);
        }
        // A missing header gives 0, and so an empty body.
        std::size_t length = std::strtoul(question.header("Content-Length").c_str(), nullptr, 10);
        if (!connection.read(waiting, length)) return;
        question.body = waiting.substr(0, length);
        waiting.erase(0, length);
        std::string alive = question.header("Connection");
        keepsAlive = question.version == "HTTP/1.1" ? strcasecmp(alive.c_str(), "close") != 0
                                                    : strcasecmp(alive.c_str(), "keep-alive") == 0;

        // The function is copied and called after the lock is released: it may take long, and
        // `fileAnswer` locks for itself.
        Answering find;
        {
            std::lock_guard lock(lock_);
            if (keepsQuestions_) questions_.push_back(question);
            changed_.notify_all();
            if (auto known = answers_.find(question.path); known != answers_.end()) find = known->second;
        }
        auto answer = find ? find(question) : fileAnswer(question.path);
        // Without a length, only the closing of the connection tells the client where the body
        // ends.
        keepsAlive = keepsAlive && answer->withLength && !answer->endless;
        if (answer->delay > 0 && !sleep(answer->delay)) return;
        if (answer->status == 0) return;
        send(connection, question, *answer, keepsAlive);
        if (answer->breakAfter != std::string::npos) return;  // unannounced
    }
}

void HttpServer::send(Connection& connection, const HttpQuestion& question, const HttpAnswer& answer, bool keepsAlive) {
    int status = answer.status;
    std::string_view body = answer.body;
    std::string changed, head;
    // The answer is shared with other requests, so the bit is flipped in a copy. `body` only views
    // `changed`, which must live until all is sent. Flipping comes before packing, and ranges
    // count in the packed bytes.
    if (answer.flipAt < body.size()) {
        body = changed = answer.body;
        changed[answer.flipAt] ^= 1;
    }
    if (answer.compressed && question.header("Accept-Encoding").find("gzip") != std::string::npos) {
        body = changed = gzip(std::string(body));
        head += "Content-Encoding: gzip\r\n";
    }
    std::size_t first = 0, last = 0;
    if (std::string range = question.header("Range"); answer.ranged && status == 200 && !range.empty()) {
        int found = sscanf(range.c_str(), "bytes=%zu-%zu", &first, &last);
        // An open range such as "bytes=900-" ends at the last byte, as does one that reaches too
        // far. For an empty body this wraps around, but `first` is then not below the size, and
        // 416 follows.
        if (found < 2 || last >= body.size()) last = body.size() - 1;
        std::string size = std::to_string(body.size());
        if (first >= body.size() || first > last) {
            status = 416;
            head += "Content-Range: bytes */" + size + "\r\n";
            body = "";
        } else {
            status = 206;
            // With "bytes=100-199", `rangeAtMost` 50 and `rangeEarlier` 10, `last` becomes 149 and
            // then `first` 90, so 60 bytes are sent and announced as 90-149.
            if (last - first >= answer.rangeAtMost) last = first + answer.rangeAtMost - 1;
            first -= std::min(first, answer.rangeEarlier);
            head += "Content-Range: bytes " + std::to_string(first) + "-" + std::to_string(last) + "/" + size + "\r\n";
            body = body.substr(first, last - first + 1);
        }
    }
    for (const auto& [name, value] : answer.headers) head += name + ": " + value + "\r\n";
    // Announces the full length even if `breakAfter` cuts the body short, so the client can notice
    // the loss.
    if (answer.withLength && !answer.endless) head += "Content-Length: " + std::to_string(body.size()) + "\r\n";
    head += keepsAlive ? "Connection: keep-alive\r\n" : "Connection: close\r\n";
    const char* reason = status < 300 ? "OK" : status < 400 ? "Elsewhere" : status == 404 ? "Not Found" : "Error";
    if (!connection.write("HTTP/1.1 " + std::to_string(status) + " " + reason + "\r\n" + head + "\r\n")) return;
    if (question.method == "HEAD") return;

    std::size_t pause = answer.pauseAfter > 0 ? std::min(answer.pauseAfter, body.size()) : 0;
    std::size_t end = std::min(answer.breakAfter, body.size());
    if (pause > 0 && (!write(connection, body.substr(0, pause), answer.bytesPerSecond) || !sleep(answer.pause))) return;
    // Of 1000 bytes with `pauseAfter` 400 and `breakAfter` 700, 400 go before the pause and 300
    // after it. The inner minimum keeps the difference from wrapping.
    write(connection, body.substr(pause, end - std::min(pause, end)), answer.bytesPerSecond);
    // Repeats the body until the client is gone, the server ends or the limit is reached. An empty
    // one would never get there.
    for (std::size_t sent = 0; answer.endless && !body.empty() && sent < 4'000'000'000; sent += body.size())
        if (!write(connection, body, answer.bytesPerSecond)) return;
}

bool HttpServer::write(Connection& connection, std::string_view body, double bytesPerSecond) {
    if (bytesPerSecond <= 0) return connection.write(body);
    const auto start = std::chrono::steady_clock::now();
    // About fifty pieces a second; the 1 keeps slow rates from giving a step of zero. At 10000
    // bytes a second a piece has 201.
    const std::size_t piece = 1 + bytesPerSecond / 50;
    for (std::size_t sent = 0; sent < body.size(); sent += piece) {
        std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
        // Waits until the bytes sent so far were due, counted from the start, so that late
        // wake-ups don't add up.
        if (!sleep(sent / bytesPerSecond - passed.count()) || !connection.write(body.substr(sent, piece))) return false;
    }
    return true;
}

void HttpServer::makeCertificate() {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    // The field counts from zero: 2 means version 3, which extensions need.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    // An hour back, for clients whose clock is a little behind.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 30 * 24 * 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test server"), -1, -1,
                               0);
    X509_set_issuer_name(certificate, name);
    // Clients compare the address with this extension, not with the common name.
    X509_EXTENSION* address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(certificate, address, -1);
    X509_EXTENSION_free(address);
    // The signature covers all that was set above, so it has to come last.
    X509_sign(certificate, key, EVP_sha256());

    BIO* text = BIO_new(BIO_s_mem());
    PEM_write_bio_X509(text, certificate);
    char* data = nullptr;
    long size = BIO_get_mem_data(text, &data);
    // Copied, because the data belongs to the BIO that is freed next.
    certificate_.assign(data, size);
    BIO_free(text);

    security_ = SSL_CTX_new(TLS_server_method());
    SSL_CTX_use_certificate(security_, certificate);
    SSL_CTX_use_PrivateKey(security_, key);
    // The context holds its own references to both, so they outlive these calls.
    X509_free(certificate);
    EVP_PKEY_free(key);
}

}  // namespace dorvo::testing
