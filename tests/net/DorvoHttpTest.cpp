/*
 * Runs two HTTP form clients against a test server and compares what the server received with what
 * the clients report. listen() turns a client's events into strings in told and a number in
 * progress, while a log listener gathers messages in lines. Requests move on as world frames run,
 * so a test posts, steps frames through toldSomething(), framesUntil() or frames(), and then looks
 * at told, lines and server.questions(). The records only grow during a test: a later wait either
 * asks for a higher count or clears told first.
 */
#include <gtest/gtest.h>

#include "../../tools/serving/HttpServer.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoEventEnum.h"
#include "core/TimeManager.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "net/DorvoHttp.h"
#include "net/DorvoHttp2.h"
#include "net/SendHttpThreadPool.h"
#include "support/Frames.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

using testing::framesUntil;
using testing::HttpAnswer;
using testing::HttpQuestion;
using testing::HttpServer;

class DorvoHttpTest : public ::testing::Test {
protected:
    /// Writes down what a client tells.
    void listen(const Ref<DorvoDyBehaviour>& client) {
        // Each lambda owns a std::string copy of its event name, so the comparison below goes by
        // content and nothing refers to the loop variable once listen() has returned.
        for (const char* name :
             {DorvoEventEnum::onCompleteEvent, DorvoEventEnum::onErrorEvent, DorvoEventEnum::onProgressEvent})
            client->addEventListener(name, [this, name = std::string(name)](DorvoEvent& event) {
                // Progress overwrites one number, so only the latest value can be checked.
                // Completion and errors are appended, which makes the order of told the order in
                // which they arrived.
                if (name == DorvoEventEnum::onProgressEvent)
                    progress = event.data.single();
                else
                    told.push_back(name + ": " + event.data.text());
            });
    }
    // Waits for a total, not for new entries: after a first answer the second needs
    // toldSomething(2), unless told was cleared. Returns false when framesUntil() runs out of
    // time, hence the ASSERT_TRUE around calls whose result is indexed next.
    bool toldSomething(std::size_t count = 1) {
        return framesUntil([&] { return told.size() >= count; });
    }

    bool logged(const std::string& words) const { return lines.find(words) != lines.npos; }
    // Steps an exact number of frames without waiting for the network, which the tests of the
    // frame-counting watch rely on.
    static void frames(int count) {
        while (count-- > 0) World::frame();
    }
    DorvoHttpTest() { Platform::current = Platform::Kind::windowsEditor; }  // whose log is the engine's console
    // The log listener captures this, so it has to go before the members do; a destructor's body
    // runs ahead of their destruction.
    ~DorvoHttpTest() override { log::stopListening(logListener); }

    std::string lines;
    // Declared after lines, because members are initialised in order and a message may be appended
    // as soon as the listener is registered.
    int logListener = log::listen([this](const log::Line& line) { lines += line.message + "\n"; });
    HttpServer server;
    std::vector<std::string> told;
    float progress = -1;
};

TEST_F(DorvoHttpTest, PostsItsFieldsInOrderAndIsEmptyAgain) {
    server.answer("/post", {"thanks"});
    Ref<DorvoHttp> client = create<DorvoHttp>();
    listen(client);
    client->AddHeader("X-Role", "7");
    // Four fields go in and three come out: the one without a name is dropped, the repeated "b" is
    // sent twice, and nullopt becomes an empty value. local=tw is added by the client.
    client->AddField("b", "2");
    client->AddField("", "nothing");
    client->AddField("a", "1");
    client->AddField("b", std::nullopt);
    client->key = "key";
    client->post(server.url("/post"));
    EXPECT_EQ(client->GetField("b"), "2");
    // The text is sorted by name, unlike the form, and leaves out the "b" that has no value.
    EXPECT_EQ(client->GetField("verifyKey"), "a= 1b= 2local= tw");
    ASSERT_TRUE(toldSomething());
    EXPECT_EQ(told[0], "onCompleteEvent: thanks");
    // The answer doesn't empty the form for readers. The old fields stay readable until something
    // is added for the next request, here the header X-Next.
    EXPECT_EQ(client->GetField("b"), "2");
    client->AddHeader("X-Next", "1");
    EXPECT_EQ(client->GetField("b"), "");

    HttpQuestion question = server.questions().at(0);
    EXPECT_EQ(question.method, "POST");
    EXPECT_EQ(question.header("X-Role"), "7");
    EXPECT_EQ(question.form(), "b=2 a=1 b= local=tw");

    client->key = "";
    client->post(server.url("/none"));
    ASSERT_TRUE(toldSomething(2));
    EXPECT_EQ(told[1], "onErrorEvent: HTTP 404 Not Found");
    // Nothing of the first form may leak into the second, so only the client's own field is left.
    EXPECT_EQ(server.questions().at(1).form(), "local=tw");
}

// The file is rewritten after post() has returned and before a frame runs. The server must get
// "picture", which shows that post() keeps the path and the content is read later.
TEST_F(DorvoHttpTest, AttachesAFileWhenItSends) {
    testing::TemporaryFolder folder;
    Files::write(folder / "photo", "not yet");
    server.answer("/post", {"thanks"});
    Ref<DorvoHttp> client = create<DorvoHttp>();
    listen(client);
    client->AddBinaryData("log", {1, 2}, "log.txt");
    client->AddFilePath("photo", folder / "photo", "a.jpg");
    client->AddField("id", "3");
    client->post(server.url("/post"));
    Files::write(folder / "photo", "picture");
    ASSERT_TRUE(toldSomething());
    // Bytes and plain fields keep the order in which they were added, but the file given by path
    // moves behind local, although it was added before id.
    EXPECT_EQ(server.questions().at(0).fields(),
              (std::vector<HttpQuestion::Field>{{"log", "\1\2", "log.txt", "application/octet-stream"},
                                                {"id", "3"},
                                                {"local", "tw"},
                                                {"photo", "picture", "a.jpg", "application/octet-stream"}}));
}

TEST_F(DorvoHttpTest, AHeaderMakesTheFormMultipart) {
    server.answer("/post", {"thanks"});
    Ref<DorvoHttp> first = create<DorvoHttp>();
    Ref<DorvoHttp2> second = create<DorvoHttp2>();
    listen(first);
    listen(second);
    // With no fields added, the header alone has to switch the format. Both clients then send two
    // parts: local and an empty one named "file".
    first->AddHeader("Content-Type", "multipart/form-data");
    second->AddHeader("Content-Type", "multipart/form-data");
    first->post(server.url("/post"));
    ASSERT_TRUE(toldSomething());
    second->post(server.url("/post"));
    ASSERT_TRUE(toldSomething(2));
    for (const HttpQuestion& question : server.questions()) {
        ASSERT_EQ(question.fields().size(), 2u);
        EXPECT_EQ(question.fields()[1], (HttpQuestion::Field{"file", "", "", "application/octet-stream"}));
    }
}

TEST_F(DorvoHttpTest, GivesUpSilentlyAfterAMinutesFramesEvenWhilePaused) {
    // The answer is delayed far beyond the time the frames below need, so only the watch can end
    // this request.
    server.answer("/stuck", {.body = "late", .delay = 30});
    DorvoEngConfig::targetFrameRate = 10;  // 600 frames
    Ref<DorvoHttp> client = create<DorvoHttp>();
    listen(client);
    client->AddField("a", "1");
    client->post(server.url("/stuck"));
    frames(2);
    ASSERT_TRUE(server.waitFor(1));
    ASSERT_TRUE(framesUntil([&] { return progress == 1; }));  // the last progress there is
    TimeManager::setPauseGame(true);
    // Counted from the last progress, 595 frames stay under the limit of 600 and the next 10 pass
    // it. The game is paused throughout, so the count must not depend on game time.
    frames(595);
    EXPECT_EQ(client->GetField("a"), "1");
    EXPECT_FALSE(logged("given up"));
    frames(10);
    // Giving up shows in two ways only, an emptied form and a line in the log; told stays empty
    // even after five more frames without the pause.
    EXPECT_EQ(client->GetField("a"), "");
    EXPECT_TRUE(logged("given up"));
    TimeManager::setPauseGame(false);
    frames(5);
    EXPECT_TRUE(told.empty());
}

TEST_F(DorvoHttpTest, TheWatchCountsOnlyTheFramesOfOneFormWithoutProgress) {
    DorvoEngConfig::targetFrameRate = 1;  // 60 frames
    server.answer("/slow", {.body = std::string(300, 'x'), .bytesPerSecond = 150});
    server.answer("/stuck", {.body = "late", .delay = 30});
    Ref<DorvoHttp> client = create<DorvoHttp>();
    listen(client);
    // Three posts of 50 frames make 150, well over the limit of 60, but each post starts the count
    // again. The replaced requests must not report anything either.
    for (int i = 0; i < 3; ++i) {
        client->post(server.url("/stuck"));
        frames(50);
    }
    client->post(server.url("/slow"));
    int passed = 0;
    // 300 bytes at 150 a second take about two seconds, which at 15 ms or more a frame can be some
    // 130 frames. That is over 60, so the download survives only if progress resets the count. The
    // bound of 2000 keeps a failure from looping forever.
    for (; passed < 2000 && told.empty(); ++passed) {
        World::frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(15));
    }
    EXPECT_EQ(told, std::vector<std::string>{"onCompleteEvent: " + std::string(300, 'x')}) << passed;
    EXPECT_FALSE(logged("given up"));
}

TEST_F(DorvoHttpTest, WhatCannotBeSentIsALineInTheLog) {
    Ref<DorvoHttp> client = create<DorvoHttp>();
    listen(client);
    std::vector<std::int64_t> heardIn;  // the frame of each error
    client->addEventListener(DorvoEventEnum::onErrorEvent, [&](DorvoEvent&) {
        heardIn.push_back(Clock::frame());
        // Posting from inside the error listener must not call it again at once. The first two
        // errors each post anew and the third stops, so three errors are expected, each in a later
        // frame than the one before.
        if (heardIn.size() < 3) client->post("nowhere");
    });
    const std::int64_t start = Clock::frame();
    client->post("nowhere");
    frames(5);
    ASSERT_EQ(heardIn.size(), 3u);
    EXPECT_TRUE(heardIn[0] > start && heardIn[1] > heardIn[0] && heardIn[2] > heardIn[1]);
    EXPECT_TRUE(logged("'nowhere' is no web address"));
    // Drops the three errors heard so far, so that told can prove the unreadable file raises no
    // event.
    told.clear();
    client->AddFilePath("photo", "/no/such/photo", "a.jpg");
    client->post(server.url("/post"));
    frames(3);
    EXPECT_TRUE(logged("the file can't be read / /no/such/photo"));
    EXPECT_TRUE(told.empty() && server.questions().empty());  // the watch ends it
}

TEST_F(DorvoHttpTest, AWorkerSendsTheFormAsAPostWould) {
    Ref<DorvoHttp> client = create<DorvoHttp>();
    client->AddHeader("X-Role", "7");
    client->AddField("url", "http://127.0.0.1:1/");
    // The value holds the characters that separate fields in a form, so it comes back whole only
    // if the worker escapes it.
    client->AddField("text", "a&b=c");
    client->sendPostByThread(server.url("/form"));
    // The form may be changed only once the first request has arrived; the next Add call then
    // starts an empty one.
    ASSERT_TRUE(server.waitFor(1));
    client->AddBinaryData("log", {1, 2}, "log.txt");
    client->sendPostByThread(server.url("/form"));
    ASSERT_TRUE(server.waitFor(2));
    SendHttpThreadPool::killsAllDown();

    auto questions = server.questions();
    EXPECT_EQ(questions[0].header("X-Role") + " " + questions[0].form(),
              "7 url=http://127.0.0.1:1/ text=a&b=c local=tw");
    // The header is read as empty here, so the text begins with the form: neither X-Role nor the
    // earlier fields were carried over.
    EXPECT_EQ(questions[1].header("X-Role") + questions[1].form(), "log=\1\2 local=tw");
}

TEST_F(DorvoHttpTest, AListenerFillsTheNextFormFromNothing) {
    server.answer("/post", {"thanks"});
    auto postTwice = [&](auto client, const std::string& path) {
        told.clear();
        for (const char* name : {DorvoEventEnum::onCompleteEvent, DorvoEventEnum::onErrorEvent})
            client->addEventListener(name, [&](DorvoEvent& event) {
                told.push_back(event.data.text());
                // Only the first answer triggers another post; without this the listener would
                // keep posting forever.
                if (told.size() > 1) return;
                client->AddField("try", "2");
                client->post(server.url(path));
            });
        client->key = "key";
        client->AddField("try", "1");
        client->AddBinaryData("log", {1, 2}, "log.txt");
        client->post(server.url(path));
        EXPECT_TRUE(toldSomething(2)) << path;
        // The raw body is compared to show that the binary part is gone as well: with "log" left
        // over, the form would not be plain name=value pairs.
        EXPECT_EQ(server.questions().back().body, "try=2&local=tw") << path;
        // The listeners refer to the parameters client and path, which end with this call, so they
        // must not outlive it.
        client->removeAllEventListener();
    };
    for (const char* path : {"/post", "/none"}) {
        postTwice(create<DorvoHttp>(), path);
        postTwice(create<DorvoHttp2>(), path);
    }
}

TEST_F(DorvoHttpTest, ADisposedClientEndsItsRequestAndSaysNothing) {
    server.answer("/post", {.body = "thanks", .delay = 0.1});
    auto disposeOf = [&](auto client) {
        // Questions pile up over both clients, so the second run has to wait for one more than
        // there were, not for the first.
        const std::size_t asked = server.questions().size();
        listen(client);
        client->post(server.url("/post"));
        ASSERT_TRUE(framesUntil([&] { return server.questions().size() > asked; }));
        client->Dispose();
        lines.clear();
        told.clear();
        // Waits three times the server's delay, long enough for an answer to show up if the
        // request were still being followed.
        framesUntil([] { return false; }, 0.3);
        EXPECT_TRUE(told.empty());
        EXPECT_EQ(lines, "");
    };
    disposeOf(create<DorvoHttp>());
    disposeOf(create<DorvoHttp2>());
}

TEST_F(DorvoHttpTest, TheSecondClientGetsPagesAndWorksWhilePaused) {
    server.answer("/page", {"hello"});
    Ref<DorvoHttp2> client = create<DorvoHttp2>();
    listen(client);
    client->AddHeader("X-Role", "7");
    client->AddField("a", "1");
    TimeManager::setPauseGame(true);
    client->gett(server.url("/page?x=1"));
    ASSERT_TRUE(toldSomething());
    client->post(server.url("/page"));
    ASSERT_TRUE(toldSomething(2));
    client->gett("nowhere");
    ASSERT_TRUE(toldSomething(3));
    TimeManager::setPauseGame(false);
    EXPECT_EQ(told, (std::vector<std::string>{"onCompleteEvent: hello", "onCompleteEvent: hello",
                                              "onErrorEvent: 'nowhere' is no web address"}));
    auto questions = server.questions();
    // An empty header and an empty body add nothing to the text, so "GETx=1" means that gett()
    // sends neither X-Role nor the field. Both stay in the form and go out with the post that
    // follows.
    EXPECT_EQ(questions.at(0).method + questions.at(0).query + questions.at(0).header("X-Role") + questions.at(0).body,
              "GETx=1");
    EXPECT_EQ(questions.at(1).header("X-Role") + questions.at(1).form(), "7a=1 local=tw");

    client->key = "key";
    client->gett(server.url("/page"));
    EXPECT_THROW(client->gett(server.url("/page")), ArgumentError);  // until the form is cleared
}

}  // namespace
}  // namespace dorvo
