/*
 * Checks web requests from end to end against HTTP servers that run within the test. The fixture
 * gives each test a plain server of its own; the test sets answers for paths, creates a request,
 * adjusts it and passes it to finish(), which sends it and runs frames until it is done. Results
 * and failures are then read from the request, while server.questions() tells what really arrived.
 * The last tests use HttpStream instead, which makes its caller, such as a worker, wait for the
 * bytes and throws on failure.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <ranges>
#include <regex>

#include "../../tools/serving/HttpServer.h"
#include "engine/drawing/Texture2D.h"
#include "engine/net/HttpStream.h"
#include "engine/net/Transfer.h"
#include "engine/net/WebForm.h"
#include "engine/net/WebRequest.h"
#include "engine/object/ClassOf.h"
#include "engine/threads/Worker.h"
#include "support/Frames.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

using testing::framesUntil;
using testing::HttpAnswer;
using testing::HttpQuestion;
using testing::HttpServer;

class WebRequestTest : public ::testing::Test {
protected:
    /// Sends and waits for the end.
    static Ref<WebRequest> finish(const Ref<WebRequest>& request, double seconds = 5) {
        request->send();
        EXPECT_TRUE(framesUntil([&] { return request->isDone(); }, seconds)) << request->url();
        return request;
    }
    Ref<WebRequest> fetch(const std::string& path) { return finish(WebRequest::get(server.url(path))); }

    HttpServer server;
};

TEST_F(WebRequestTest, TellsStatusErrorAndTransportFailureApart) {
    // The body is 3 + 7 + 100,000 + 2 = 100,012 bytes long, so a break after 5000 leaves the
    // 95,012 that the error must name.
    std::string text = "\xEF\xBB\xBF{\"a\": \"" + std::string(100'000, 'x') + "\"}";
    server.answer("/good", {text});
    server.answer("/packed", {.body = text, .compressed = true});
    server.answer("/moved", {.status = 302, .headers = {{"Location", "/good"}}});
    server.answer("/empty", {""});
    server.answer("/cut", {.body = text, .breakAfter = 5000});
    struct {
        const char* path;
        int status;
        const char* error;  // a pattern: the words for a cut answer are curl's own, and change
        bool network;
        std::size_t bytes;
    } cases[] = {
        {"/good", 200, "", false, text.size()},
        {"/packed", 200, "", false, text.size()},
        {"/moved", 200, "", false, text.size()},
        {"/empty", 200, "", false, 0},
        {"/missing", 404, "HTTP 404 Not Found", false, 8},
        {"/cut", 200, ".* 95012 bytes .*", true, 5000},
    };
    for (auto& one : cases) {
        Ref<WebRequest> request = fetch(one.path);
        EXPECT_EQ(request->status(), one.status) << one.path;
        EXPECT_TRUE(std::regex_match(request->error(), std::regex(one.error))) << one.path << request->error();
        EXPECT_EQ(request->isNetworkError(), one.network) << one.path;
        EXPECT_EQ(request->bytes().size(), one.bytes) << one.path;
        // bytes() keeps the byte order mark and text() drops it, hence substr(3). Only rows whose
        // whole body arrived are compared.
        EXPECT_TRUE(one.bytes != text.size() || request->text() == text.substr(3)) << one.path;
    }
    Ref<WebRequest> nobody = finish(WebRequest::get("http://127.0.0.1:1/"));
    EXPECT_EQ(nobody->status(), 0);
    EXPECT_TRUE(nobody->isNetworkError());
    EXPECT_NE(nobody->error(), "");
    for (const char* url : {"", "nothing", "file:///etc/passwd", "http://", "http://a b/"})
        EXPECT_THROW(WebRequest::get(url), ArgumentError) << url;
}

TEST_F(WebRequestTest, PostsFormsFieldByField) {
    server.answer("/form", {"thanks"});
    Ref<WebForm> fields = create<WebForm>();
    // The value holds characters that have a meaning of their own in an encoded form, such as &, =
    // and +. The name that comes twice checks that the fields stay a list in order and don't
    // replace each other.
    fields->addField("name", "Ann & \"Bo\"=1+1 \n");
    fields->addField("city", "上海");
    fields->addField("name", "");
    Ref<WebRequest> request = WebRequest::post(server.url("/form"), fields);
    request->setHeader("X-Role", "7");
    // A line break in a value would start a second header, so the call throws, and the earlier
    // X-Role of 7 stays in place.
    EXPECT_THROW(request->setHeader("X-Role", "7\r\nX-Other: 8"), ArgumentError);
    EXPECT_EQ(finish(request)->text(), "thanks");

    Ref<WebForm> files = create<WebForm>();
    files->addField("note", "two\r\nlines");
    files->addFile("photo", {0, 13, 10, 255}, "a\"b\r\n.jpg");
    files->addFile("photo", {'d', 'o', 'r', 'v', 'o', '-', 'f', 'o', 'r', 'm'}, "a.jpg");
    finish(WebRequest::post(server.url("/form"), files));

    auto questions = server.questions();
    ASSERT_EQ(questions.size(), 2u);
    EXPECT_EQ(questions[0].method, "POST");
    EXPECT_EQ(questions[0].header("X-Role"), "7");
    using Fields = std::vector<HttpQuestion::Field>;
    EXPECT_EQ(questions[0].fields(), (Fields{{"name", "Ann & \"Bo\"=1+1 \n"}, {"city", "上海"}, {"name", ""}}));
    // The quote and the line break in the file name arrive percent-encoded, since raw ones would
    // end the quoted name in the header of that part. The contents stay as they are; the explicit
    // length 4 keeps the leading zero byte in the expected string.
    EXPECT_EQ(questions[1].fields(),
              (Fields{{"note", "two\r\nlines"},
                      {"photo", std::string("\0\r\n\xFF", 4), "a%22b%0D%0A.jpg", "application/octet-stream"},
                      {"photo", "dorvo-form", "a.jpg", "application/octet-stream"}}));
    EXPECT_NE(questions[0].connection, questions[1].connection);  // or curl might send one twice
}

TEST_F(WebRequestTest, AFormReachesTheServerOnceAlsoWhenThatHangsUp) {
    HttpServer secure(HttpServer::Kind::secure), other(HttpServer::Kind::secure);
    testing::TemporaryFolder folder;
    // The temporary stream closes at the end of this statement, so the file is complete when
    // trust() gets its path. It holds both certificates because a redirect further down leads to
    // the second server.
    std::ofstream(folder / "own.pem") << secure.certificate() << other.certificate();
    Transfer::trust(folder / "own.pem");
    struct {
        bool followsForm;  // or a page, whose connection may serve again
        const char* path;
        bool isForm;
        // What the server should see, in order. 307 and 308 repeat the form at the new address,
        // while /again2 turns it into a GET. A hang-up after a form must not cause a second POST;
        // the page in the fourth row, asked over a used connection, is asked once more.
        const char* asked;
        const char* error;
    } cases[] = {
        {true, "/buy", true, "POST /buy ", "Empty reply from server"},
        {true, "/again", true, "POST /again POST /buy ", "Empty reply from server"},
        {true, "/elsewhere", true, "POST /elsewhere POST /again2 GET /list ", ""},
        {false, "/buy", false, "GET /buy GET /buy ", "Empty reply from server"},
        {false, "/buy", true, "POST /buy ", "Empty reply from server"},
        {false, "/again", true, "POST /again POST /buy ", "Empty reply from server"},
    };
    for (HttpServer* one : {&server, &secure}) {
        one->answer("/login", {"welcome"});
        one->answer("/list", {"all"});
        one->answer("/buy", {.status = 0});
        one->answer("/again", {.status = 307, .headers = {{"Location", "/buy"}}});
        one->answer("/again2", HttpAnswer::redirect("/list"));
        one->answer("/elsewhere", {.status = 308, .headers = {{"Location", "/again2"}}});
        one->answer("/last", {.body = "good night", .breakAfter = 10});
        auto ask = [&](const std::string& path, bool isForm) {
            return finish(isForm ? WebRequest::post(one->url(path), {1}, "text/plain")
                                 : WebRequest::get(one->url(path)));
        };
        for (const auto& [followsForm, path, isForm, asked, error] : cases) {
            ask("/login", followsForm);
            // The /login just asked is question number before - 1, so comparing the connections
            // below tells whether one was used again. Only the page in the fourth row may do so; a
            // form has to open a new one.
            const std::size_t before = one->questions().size();
            EXPECT_EQ(ask(path, isForm)->error(), error) << path;
            std::string questions;
            for (const HttpQuestion& question : one->questions() | std::views::drop(before))
                questions += question.method + " " + question.path + " ";
            EXPECT_EQ(questions, asked);
            EXPECT_EQ(one->questions()[before].connection == one->questions()[before - 1].connection, !isForm) << path;
        }
        // A server may end a connection that nobody uses. What comes then hasn't reached it.
        ask("/last", true);
        // The body of /last is 10 bytes long, so it arrives whole before the break. The pause lets
        // the hang-up arrive too, and the next form meets a connection that has already ended.
        usleep(100'000);
        EXPECT_EQ(ask("/login", true)->text(), "welcome") << one->url();
    }
    // Also one whose last answer has led elsewhere.
    other.answer("/", {"there"});
    // The connection that ends belongs to secure, while the final answer comes from other.
    // Noticing the end must not depend on which server answered last.
    secure.answer("/away", {.status = 302, .headers = {{"Location", other.url()}}, .breakAfter = 1});
    EXPECT_EQ(finish(WebRequest::get(secure.url("/away")))->text(), "there");
    usleep(100'000);
    EXPECT_EQ(finish(WebRequest::post(secure.url("/login"), {1}, "text/plain"))->text(), "welcome");
}

TEST_F(WebRequestTest, TheTimeLimitCountsOnlySecondsWithoutBytes) {
    server.answer("/slow", [](const HttpQuestion& question) {
        HttpAnswer answer{std::string(10, 'x')};
        // Nothing comes for 0.3 seconds, then five bytes, then nothing for another 0.3. That makes
        // 0.6, above the limit of 0.5, but no single gap reaches it.
        answer.delay = answer.pause = 0.3;
        answer.pauseAfter = 5;
        return answer;
    });
    server.answer("/stuck", {.body = "0123456789", .pauseAfter = 5, .pause = 30});
    Ref<WebRequest> slow = WebRequest::get(server.url("/slow")), stuck = WebRequest::get(server.url("/stuck"));
    slow->setTimeout(0.5);
    stuck->setTimeout(0.5);
    stuck->send();
    EXPECT_EQ(finish(slow)->error(), "");
    // finish() calls send() again on this request, which must not disturb it. The status is 200
    // because the head of the answer came before the silence.
    EXPECT_EQ(finish(stuck)->error(), "Request timeout");
    EXPECT_TRUE(stuck->isNetworkError());
    EXPECT_EQ(stuck->status(), 200);
}

TEST_F(WebRequestTest, PicturesComeDecoded) {
    Bytes png = Texture2D(30, 20).toPng();
    server.answer("/a.png", {std::string(png.begin(), png.end())});
    server.answer("/a.txt", {"text"});
    Ref<WebRequest> request = finish(WebRequest::getTexture(server.url("/a.png")));
    EXPECT_EQ(request->texture()->width(), 30);
    // Asking twice must give the same texture, not a second one made from the same bytes.
    EXPECT_EQ(request->texture(), request->texture());
    for (const char* path : {"/a.txt", "/missing"})
        EXPECT_THROW(finish(WebRequest::getTexture(server.url(path)))->texture(), Error) << path;
}

TEST_F(WebRequestTest, APictureThatIsAbortedWhileItIsDecodedIsNone) {
    Bytes png = Texture2D(2000, 2000).toPng();
    server.answer("/a.png", {std::string(png.begin(), png.end())});
    Ref<WebRequest> request = WebRequest::getTexture(server.url("/a.png"));
    request->send();
    ASSERT_TRUE(framesUntil([&] { return request->bytes().size() == png.size(); }));
    // All bytes are in, but the request isn't done while the picture is being decoded. 2000 by
    // 2000 pixels make that last long enough; a small picture could be ready by now and fail this
    // assertion.
    ASSERT_FALSE(request->isDone());
    request->abort();
    EXPECT_THROW(request->texture(), Error);
    // Gives the decoding time to end, as its late result must not bring the picture back.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    EXPECT_THROW(request->texture(), Error);
}

/// Keeps what it gets, until it has enough.
class Collector : public WebReceiver {
public:
    // The buffer of 1000 bytes bounds what onReceived gets at a time.
    Collector() : WebReceiver(std::make_shared<Bytes>(1000)) {}
    static void describe(ClassOf<Collector>& it) { it.extends<WebReceiver>(); }
    // Returning false refuses the rest and ends the request with an error. Calling abort() from in
    // here has to work too, and its error takes precedence. Status and headers are read with the
    // first piece, as they are known by then.
    bool onReceived(WebRequest& request, const std::uint8_t* data, std::size_t length) override {
        if (content.empty()) range = std::to_string(request.status()) + " " + request.header("content-range");
        content.append(reinterpret_cast<const char*>(data), length);
        longest = std::max(longest, length);
        if (content.size() >= enough) {
            if (aborts) request.abort();
            return false;
        }
        return true;
    }
    std::string content, range;
    std::size_t longest = 0, enough = std::string::npos;
    bool aborts = false;
};

TEST_F(WebRequestTest, AReceiverGetsTheAnswerThroughItsOwnBuffer) {
    std::string body(6'000'000, '\0');  // more than waits at a time
    for (std::size_t i = 0; i < body.size(); ++i) body[i] = static_cast<char>(i * i >> 7);
    server.answer("/file", {.body = body, .compressed = true});

    Ref<WebRequest> request = WebRequest::get(server.url("/file"));
    Ref<Collector> collector = create<Collector>();
    request->setReceiver(collector);
    request->setHeader("Range", "bytes=100-5999999");
    // An empty value asks for an unpacked answer, though the server may pack this file. The range
    // and the comparison below count plain bytes.
    request->setHeader("Accept-Encoding", "");
    EXPECT_EQ(finish(request)->error(), "");
    EXPECT_EQ(collector->range, "206 bytes 100-5999999/6000000");
    EXPECT_TRUE(collector->content == body.substr(100));
    EXPECT_EQ(collector->longest, 1000u);
    EXPECT_TRUE(request->bytes().empty());

    for (bool aborts : {false, true}) {
        Ref<Collector> choosy = create<Collector>();
        choosy->enough = 3000;
        choosy->aborts = aborts;
        request = WebRequest::get(server.url("/file"));
        request->setReceiver(choosy);
        EXPECT_EQ(finish(request)->error(), aborts ? "Request Aborted" : "The received data was refused");
        // Three full pieces of 1000 reach the mark exactly; more would mean that pieces kept
        // coming after the refusal.
        EXPECT_EQ(choosy->content.size(), 3000u);
    }
}

TEST_F(WebRequestTest, ManyRunAtOnceAndMayBeDroppedAtAnyTime) {
    server.answer("/wait", {.body = "done", .delay = 0.3});
    std::vector<Ref<WebRequest>> requests;
    for (int i = 0; i < 20; ++i) {
        requests.push_back(WebRequest::get(server.url("/wait")));
        requests.back()->send();
    }
    requests[3]->dispose();
    EXPECT_TRUE(requests[3]->isDone());
    auto start = std::chrono::steady_clock::now();
    // Drops the last ten references while their requests are still running; the first ten must
    // finish undisturbed.
    requests.resize(10);
    EXPECT_TRUE(framesUntil([&] { return requests[9]->isDone() && requests[0]->isDone(); }));
    // One after another, the first ten alone would take 10 * 0.3 = 3 seconds.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    EXPECT_EQ(requests[9]->text(), "done");
    EXPECT_EQ(requests[3]->text(), "");
}

TEST_F(WebRequestTest, OnlyTrustedServersAreHeard) {
    HttpServer secure(HttpServer::Kind::secure);
    secure.answer("/", {"secret"});
    Ref<WebRequest> request = finish(WebRequest::get(secure.url()));
    EXPECT_TRUE(request->isNetworkError());
    EXPECT_NE(request->error().find("certificate"), std::string::npos) << request->error();
    // The connection failed at the certificate, before the request itself was sent, so the server
    // has no question to show.
    EXPECT_TRUE(secure.questions().empty());

    testing::TemporaryFolder folder;
    std::ofstream(folder / "own.pem") << secure.certificate();
    Transfer::trust(folder / "own.pem");
    EXPECT_EQ(finish(WebRequest::get(secure.url()))->text(), "secret");
    EXPECT_THROW(Transfer::trust(folder / "none.pem"), Error);
}

TEST_F(WebRequestTest, WhatThisMachineServesNeedsNoProxy) {
    const HttpServer proxy;  // answers 404
    setenv("http_proxy", proxy.url().c_str(), 1);
    server.answer("/", {""});
    const std::string port = std::to_string(server.port());
    struct {
        const char* exceptions;
        std::string host;
        // The status tells which way was taken: 404 comes from the proxy, 200 straight from the
        // server, and 0 from a direct attempt at port 1, where nobody answers. localhost goes
        // direct even when no_proxy names only another host.
        int status;
    } cases[] = {
        {"", "127.0.0.1:" + port, 200},
        {"", "localhost:" + port, 200},
        {"", "[::1]:1", 0},
        {"", "game.invalid", 404},
        {"other.invalid", "localhost:" + port, 200},
        {"other.invalid", "game.invalid", 404},
        {"other.invalid, 127.0.0.2", "127.0.0.2:1", 0},
        {"*", "127.0.0.2:1", 0},
    };
    for (const auto& [exceptions, host, status] : cases) {
        // Set anew for each row, so the variable has to be read per request and not once for the
        // whole process.
        setenv("no_proxy", exceptions, 1);
        EXPECT_EQ(finish(WebRequest::get("http://" + host + "/"))->status(), status) << host << " " << exceptions;
    }
}

TEST_F(WebRequestTest, NoRedirectLeadsFromASecureAddressToAPlainOne) {
    HttpServer secure(HttpServer::Kind::secure);
    testing::TemporaryFolder folder;
    std::ofstream(folder / "own.pem") << secure.certificate();
    Transfer::trust(folder / "own.pem");
    server.answer("/plain", {"overheard"});
    secure.answer("/page", {"secret"});
    secure.answer("/down", HttpAnswer::redirect(server.url("/plain")));
    secure.answer("/across", HttpAnswer::redirect(secure.url("/page")));
    server.answer("/up", HttpAnswer::redirect(secure.url("/across")));
    // This chain starts at a plain address, climbs to the secure one and comes down again. The
    // rule must therefore look at each step, not just at the address that was asked for first.
    server.answer("/upAndDown", HttpAnswer::redirect(secure.url("/down")));

    EXPECT_EQ(fetch("/up")->text(), "secret");
    for (const std::string& url : {secure.url("/down"), server.url("/upAndDown")})
        EXPECT_EQ(finish(WebRequest::get(url))->error(), "the redirect leads to an address that isn't safe") << url;
    EXPECT_EQ(server.ranges("/plain"), "");
}

TEST_F(WebRequestTest, AnAnswerBeyondTheLimitEndsItsOwnRequestOnly) {
    constexpr std::size_t limit = 1'000'000;
    server.answer("/endless", {.body = std::string(50'000, 'x'), .endless = true});
    // One byte too many, though far smaller when packed: the limit counts unpacked bytes, and
    // exactly 1,000,000 still fit.
    server.answer("/packed", {.body = std::string(limit + 1, 'x'), .compressed = true});
    server.answer("/fits", {.body = std::string(limit, 'x'), .compressed = true});
    for (std::string path : {"/endless", "/packed", "/fits"}) {
        const HttpRequest asked{.url = server.url(path), .memoryLimit = limit};
        Ref<WebRequest> request = finish(WebRequest::of(asked));
        if (path == "/fits") {
            EXPECT_EQ(request->bytes().size(), limit);
            EXPECT_EQ(HttpStream(asked).readAll().size(), limit);
        } else {
            EXPECT_EQ(request->error(), "the answer is longer than 1000000 bytes") << path;
            EXPECT_TRUE(request->isNetworkError() && request->bytes().empty()) << path;
            EXPECT_THROW(HttpStream(asked).readAll(), Error) << path;
        }
    }

    // The limit concerns what the request keeps itself. With a receiver it keeps nothing, so a
    // limit of 10 lets all 1,000,001 bytes pass.
    Ref<WebRequest> passedOn = WebRequest::of({.url = server.url("/packed"), .memoryLimit = 10});
    Ref<Collector> collector = create<Collector>();
    passedOn->setReceiver(collector);
    EXPECT_EQ(finish(passedOn)->error(), "");
    EXPECT_EQ(collector->content.size(), limit + 1);
}

TEST_F(WebRequestTest, AnAnswerThatIsPackedBeyondBeliefIsKeptOnlyWhenAskedFor) {
    // These are 9,437,184 equal bytes, which pack to about a thousandth and so go far beyond the
    // factor of 100. Naming a memoryLimit lifts that check, and the plain answer of the same size
    // isn't touched by it.
    constexpr std::size_t size = 9 << 20;
    server.answer("/packed", {.body = std::string(size, 'x'), .compressed = true});
    server.answer("/plain", {.body = std::string(size, 'x')});
    const HttpRequest usual{.url = server.url("/packed")};
    EXPECT_EQ(finish(WebRequest::of(usual), 60)->error(), "the answer unpacks to more than 100 times its size");
    EXPECT_THROW(HttpStream(usual).readAll(), Error);
    EXPECT_EQ(HttpStream({.url = usual.url, .memoryLimit = size}).readAll().size(), size);
    EXPECT_EQ(HttpStream({.url = server.url("/plain")}).readAll().size(), size);
}

TEST_F(WebRequestTest, AWorkerReadsAnAnswerInSteps) {
    server.answer("/file", {std::string(2000, 'a') + std::string(1500, 'b')});
    HttpRequest request{.url = server.url("/file"), .isHttp10 = true};
    // This leaves the 1500 bytes of b, read as 512 + 512 + 476. read() fills the buffer while it
    // can and returns 0 at the end, which stops the loop.
    request.headers.set("Range", "bytes=2000-");
    HttpStream answer(request);
    answer.open();
    EXPECT_EQ(answer.status(), 206);
    EXPECT_EQ(answer.length(), 1500);
    char step[512];
    std::string steps, content;
    while (std::size_t count = answer.read(step, sizeof step)) {
        steps += std::to_string(count) + " ";
        content.append(step, count);
    }
    EXPECT_EQ(steps, "512 512 476 ");
    EXPECT_EQ(content, std::string(1500, 'b'));
    EXPECT_EQ(server.questions()[0].version, "HTTP/1.0");

    // The last byte has the number 3499, so a range from 3500 holds nothing and is answered with
    // 416.
    request.headers.set("Range", "bytes=3500-");
    HttpStream beyond(request);
    try {
        beyond.readAll();
        ADD_FAILURE();
    } catch (const HttpError& error) {
        EXPECT_EQ(error.status(), 416);
        EXPECT_NE(std::string(error.what()).find("Satisfiable"), std::string::npos);
    }
}

TEST_F(WebRequestTest, AnAnswerThatIsAbortedHalfReadDoesNotSeemToEnd) {
    server.answer("/file", {"0123456789"});
    HttpStream answer({.url = server.url("/file")});
    char byte;
    ASSERT_EQ(answer.read(&byte, 1), 1u);
    testing::framesUntil([] { return false; }, 0.2);  // the transfer itself has ended well by now
    answer.abort();
    // Nine bytes were still unread. Returning 0 here would look like a regular end and pass a cut
    // answer off as a whole one.
    EXPECT_THROW(answer.read(&byte, 1), HttpError);
}

TEST_F(WebRequestTest, AWorkersWaitIsCutShort) {
    server.answer("/stuck", {.body = "0123456789", .pauseAfter = 5, .pause = 30});
    auto error = std::make_shared<std::string>();
    Worker worker;
    worker.start([=, url = server.url("/stuck")](Worker::Life& life) {
        auto answer = std::make_shared<HttpStream>(HttpRequest{.url = url});
        // Registered before the read, since readAll() blocks and the worker can't look out for a
        // stop meanwhile. The callback holds the stream as well, so it exists for as long as
        // either side may use it.
        life.whenStopping([answer] { answer->abort(); });
        try {
            answer->readAll();
        } catch (const HttpError& aborted) {
            *error = aborted.what();
        }
    });
    // Waits until the question has arrived, so that stop() comes during the answer. The server
    // would pause for 30 seconds; joining within 5 shows that abort() woke the worker, and error
    // is read only after that.
    ASSERT_TRUE(server.waitFor(1));
    worker.stop();
    EXPECT_TRUE(Worker::joinAll(5));
    EXPECT_NE(error->find("Aborted"), std::string::npos);
}

}  // namespace
}  // namespace dorvo
