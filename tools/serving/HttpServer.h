#pragma once
#include <condition_variable>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <ostream>
#include <string>
#include <thread>
#include <vector>

struct ssl_ctx_st;

namespace dorvo::testing {

/// What a client sent.
struct HttpQuestion {
    std::string method;
    std::string path;     ///< without the query
    std::string query;    ///< without the question mark, as it came
    std::string version;  ///< "HTTP/1.1"
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    int connection = 0;  ///< counts the connections; the same number is the same connection

    /// Empty when absent; the name's case doesn't matter.
    std::string header(const std::string& name) const;

    struct Field {
        std::string name;
        std::string value;
        std::string fileName;  ///< of a file in a multipart form
        std::string type;
        bool operator==(const Field&) const = default;
        friend std::ostream& operator<<(std::ostream& out, const Field& field) {
            return out << field.name << "=" << field.value << (field.fileName.empty() ? "" : " in " + field.fileName);
        }
    };
    /// The form in the body, URL-encoded or multipart, field by field in order.
    std::vector<Field> fields() const;
    /// The same, as "name=value" pieces with a space between: short to compare.
    std::string form() const;
};

/// What the server says.
struct HttpAnswer {
    std::string body;
    int status = 200;  ///< 0: it hangs up without an answer
    std::vector<std::pair<std::string, std::string>> headers;
    bool ranged = true;          ///< a "Range" gets its part with 206, or 416
    bool compressed = false;     ///< gzip, when the client takes it
    bool withLength = true;      ///< else the end of the connection ends the answer
    double delay = 0;            ///< seconds before the first byte
    std::size_t pauseAfter = 0;  ///< bytes of the body, then `pause` seconds of nothing; 0: no pause
    double pause = 0;
    std::size_t breakAfter = std::string::npos;   ///< bytes of the body, then it hangs up
    std::size_t flipAt = std::string::npos;       ///< this byte of the whole body comes wrong, in whichever range
    std::size_t rangeEarlier = 0;                 ///< a range begins so many bytes before the one asked for
    std::size_t rangeAtMost = std::string::npos;  ///< a range has no more bytes than these
    double bytesPerSecond = 0;                    ///< on each connection; 0: as fast as it goes
    bool endless = false;                         ///< the body again and again, without a length, up to 4 GB

    static HttpAnswer redirect(const std::string& url) { return {.status = 302, .headers = {{"Location", url}}}; }
};

/// Bytes that don't repeat, so that a piece in the wrong place shows. The same for the same seed.
std::string noise(std::size_t size, unsigned seed = 1);

/// A web server on 127.0.0.1, for one test or for `serve_content`.
///
///     HttpServer server;
///     server.answer("/list.json", {"[1,2]"});
///     … ask for server.url("/list.json") …
///     EXPECT_EQ(server.questions().at(0).header("X-Role"), "7");
class HttpServer {
public:
    enum class Kind { plain, secure, both };
    /// A secure one has a certificate of its own making, which nobody trusts before being told to. Port 0 is a
    /// free one.
    explicit HttpServer(Kind kind = Kind::plain, int port = 0);
    ~HttpServer();

    /// "http://127.0.0.1:PORT" with a path behind it.
    std::string url(const std::string& path = "/") const;
    int port() const { return port_; }
    /// A secure server's certificate as PEM.
    const std::string& certificate() const { return certificate_; }

    /// From now on a path is answered so. What has no answer gets 404.
    void answer(const std::string& path, HttpAnswer answer);
    void answer(const std::string& path, std::function<HttpAnswer(const HttpQuestion&)> answer);
    /// One after another; the last stays.
    void answerInTurn(const std::string& path, std::vector<HttpAnswer> answers);
    /// What has no answer of its own is looked for in a folder.
    void serveFolder(const std::string& folder);
    /// What that folder answers for a path.
    HttpAnswer file(const std::string& path) const { return *fileAnswer(path); }
    /// Only the folder answers from now on.
    void forgetAnswers();
    /// For a server that runs for long: it keeps no more questions.
    void forgetQuestions();

    /// All that was asked so far, in order.
    std::vector<HttpQuestion> questions() const;
    /// The "Range" of each question for a path, without "bytes=", with spaces between; "all" for one that has none.
    std::string ranges(const std::string& path) const;
    /// Waits until so many were asked. False when they don't come.
    bool waitFor(std::size_t count, double seconds = 5) const;

private:
    class Connection;
    // Shared, so that large files aren't copied.
    using Answering = std::function<std::shared_ptr<const HttpAnswer>(const HttpQuestion&)>;
    void setAnswering(const std::string& path, Answering answering);
    std::shared_ptr<const HttpAnswer> fileAnswer(const std::string& path) const;
    void listen();
    void makeCertificate();
    void serve(Connection& connection);
    void send(Connection& connection, const HttpQuestion& question, const HttpAnswer& answer, bool keepsAlive);
    bool write(Connection& connection, std::string_view body, double bytesPerSecond);
    bool sleep(double seconds);

    const Kind kind_;
    int socket_ = -1;
    int port_ = 0;
    ssl_ctx_st* security_ = nullptr;
    std::string certificate_;
    mutable std::mutex lock_;
    mutable std::condition_variable changed_;
    bool ending_ = false;
    std::map<std::string, Answering> answers_;
    std::string folder_;
    // The file that was asked for last, by its path, size and time: a large one is asked for in many ranges.
    mutable std::pair<std::string, std::shared_ptr<const HttpAnswer>> lastFile_;
    bool keepsQuestions_ = true;
    std::vector<HttpQuestion> questions_;
    std::list<Connection> connections_;
    std::thread thread_;
};

}  // namespace dorvo::testing
