/*
 * Checks what the background senders really put on the wire by letting them talk to a local
 * server. Sending happens on other threads, so a test waits until the server has counted the
 * requests it needs before it looks at them. The pool's list of workers is static and is emptied
 * by killsAllDown at the end of its test.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <set>

#include "../../tools/serving/HttpServer.h"
#include "engine/object/ClassOf.h"
#include "net/SendHttpThread.h"
#include "net/SendHttpThreadPool.h"

namespace dorvo {
namespace {

using testing::HttpQuestion;
using testing::HttpServer;

// Of the five entries only the first and the last arrive: "PUT" isn't sent, the third has no url,
// and the fourth finds no server at its address. None of these stops the queue.
TEST(SendHttpThreadTest, SendsOneAfterAnotherUnencodedAndGoesOnAfterFailures) {
    HttpServer server;
    std::string url = server.url("/report?v=1");
    Ref<SendHttpThread> sender = create<SendHttpThread>();
    sender->pushLog({{"a", "1 &上"}, {"url", url}, {"submitType", "post"}});
    sender->pushLog({{"url", url}, {"submitType", "PUT"}});
    sender->pushLog({{"submitType", "post"}});
    sender->pushLog({{"submitType", "get"}, {"url", "http://127.0.0.1:1/"}});
    sender->pushLog({{"submitType", "get"}, {"url", url}, {"a", "1"}});
    EXPECT_EQ(sender->getSendTotal(), 5);
    auto start = std::chrono::steady_clock::now();
    sender->run();
    ASSERT_TRUE(server.waitFor(2));
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(400));
    sender->killThread();

    auto questions = server.questions();
    EXPECT_EQ(questions[0].method, "POST");
    EXPECT_EQ(questions[0].body, "a=1 &上&url=" + url + "&submitType=post");
    EXPECT_EQ(questions[0].header("Content-Type"), "application/x-www-form-urlencoded");
    EXPECT_EQ(questions[0].header("User-Agent"), SendHttpThread::DefaultUserAgent);
    EXPECT_EQ(questions[1].method, "GET");
    EXPECT_EQ(questions[1].body, "");
}

TEST(SendHttpThreadTest, StopsInTheMiddleOfARequest) {
    HttpServer server;
    // The delay of 30 is far longer than the 5 that joinAll waits, so the worker can end in time
    // only if the request is broken off.
    server.answer("/stuck", {.body = "late", .delay = 30});
    Ref<SendHttpThread> sender = create<SendHttpThread>();
    sender->pushLog({{"submitType", "get"}, {"url", server.url("/stuck")}});
    sender->run();
    ASSERT_TRUE(server.waitFor(1));
    sender->killThread();
    EXPECT_TRUE(Worker::joinAll(5));
}

TEST(SendHttpThreadPoolTest, GrowsToElevenWorkersAndThenUsesThemAgain) {
    HttpServer server;
    for (int i = 0; i < 13; ++i) {
        Ref<DorvoHttp> client = create<DorvoHttp>();
        client->AddField("number", std::to_string(i));
        client->sendPostByThread(server.url("/form"));
    }
    EXPECT_EQ(SendHttpThreadPool::sendHttps.size(), 11u);
    EXPECT_EQ(SendHttpThreadPool::getIdleThread(), 11);
    ASSERT_TRUE(server.waitFor(13));
    std::set<std::string> numbers;
    // The order among workers isn't fixed, so the numbers go into a set; 13 different ones show
    // that none was lost.
    for (const HttpQuestion& question : server.questions()) numbers.insert(question.fields().at(0).value);
    EXPECT_EQ(numbers.size(), 13u);
    SendHttpThreadPool::killsAllDown();
    EXPECT_TRUE(SendHttpThreadPool::sendHttps.empty());
}

}  // namespace
}  // namespace dorvo
