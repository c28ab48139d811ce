#include "net/DorvoHttp.h"

#include <gtest/gtest.h>

#include "config/DorvoEngConfig.h"
#include "core/DorvoEventEnum.h"
#include "core/TimeManager.h"
#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "net/DorvoHttp2.h"
#include "support/Frames.h"
#include "support/HttpServer.h"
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
        for (const char* name : {DorvoEventEnum::onCompleteEvent, DorvoEventEnum::onErrorEvent, DorvoEventEnum::onProgressEvent})
            client->addEventListener(name, [this, name = std::string(name)](DorvoEvent& event) {
                if (name == DorvoEventEnum::onProgressEvent) progress = event.data.single();
                else told.push_back(name + ": " + event.data.text());
            });
    }
    bool toldSomething(std::size_t count = 1) {
        return framesUntil([&] { return told.size() >= count; });
    }

    HttpServer server;
    std::vector<std::string> told;
    float progress = -1;
};

TEST_F(DorvoHttpTest, PostsItsFieldsInOrderAndIsEmptyAgain) {
    server.answer("/post", {"thanks"});
    Ref<DorvoHttp> client = create<DorvoHttp>();
    listen(client);
    client->AddHeader("X-Role", "7");
    client->AddField("b", "2");
    client->AddField("", "nothing");
    client->AddField("a", "1");
    client->AddField("b", std::nullopt);
    client->key = "key";
    client->post(server.url("/post"));
    EXPECT_EQ(client->GetField("b"), "2");
    EXPECT_EQ(client->GetField("verifyKey"), "a= 1b= 2local= tw");
    ASSERT_TRUE(toldSomething());
    EXPECT_EQ(told[0], "onCompleteEvent: thanks");
    EXPECT_EQ(client->GetField("b"), "");

    HttpQuestion question = server.questions().at(0);
    EXPECT_EQ(question.method, "POST");
    EXPECT_EQ(question.header("X-Role"), "7");
    EXPECT_EQ(question.form(), "b=2 a=1 b= local=tw");

    client->key = "";
    client->post(server.url("/none"));
    ASSERT_TRUE(toldSomething(2));
    EXPECT_EQ(told[1], "onErrorEvent: HTTP 404 Not Found");
    EXPECT_EQ(server.questions().at(1).form(), "local=tw");
}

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
    server.answer("/stuck", {.body = "late", .delay = 30});
    DorvoEngConfig::targetFrameRate = 10;  // 600 frames
    Ref<DorvoHttp> client = create<DorvoHttp>();
    listen(client);
    client->AddField("a", "1");
    client->post(server.url("/stuck"));
    ASSERT_TRUE(framesUntil([&] { return server.questions().size() == 1 && progress == 1; }));
    TimeManager::setPauseGame(true);
    ASSERT_TRUE(framesUntil([&] { return client->GetField("a").empty(); }));
    TimeManager::setPauseGame(false);
    for (int i = 0; i < 5; ++i) World::frame();
    EXPECT_TRUE(told.empty());
}

TEST_F(DorvoHttpTest, AListenerMayPostTheNextForm) {
    server.answer("/post", {"thanks"});
    for (int kind : {1, 2}) {
        told.clear();
        Ref<DorvoHttp> first = create<DorvoHttp>();
        Ref<DorvoHttp2> second = create<DorvoHttp2>();
        Ref<HttpForm> client = kind == 1 ? Ref<HttpForm>(first) : Ref<HttpForm>(second);
        client->addEventListener(DorvoEventEnum::onCompleteEvent, [&](DorvoEvent& event) {
            told.push_back(event.data.text());
            if (told.size() > 1) return;
            kind == 1 ? first->ClearForm() : second->ClearForm();
            client->AddField("next", "1");
            kind == 1 ? first->post(server.url("/post")) : second->post(server.url("/post"));
        });
        kind == 1 ? first->post(server.url("/post")) : second->post(server.url("/post"));
        ASSERT_TRUE(toldSomething(2)) << kind;
        EXPECT_EQ(server.questions().back().form(), "next=1 local=tw");
        client->removeAllEventListener();
    }
}

TEST_F(DorvoHttpTest, ADisposedClientSaysNothing) {
    server.answer("/post", {.body = "thanks", .delay = 0.1});
    Ref<DorvoHttp> client = create<DorvoHttp>();
    listen(client);
    client->post(server.url("/post"));
    ASSERT_TRUE(framesUntil([&] { return server.questions().size() == 1; }));
    client->Dispose();
    framesUntil([] { return false; }, 0.3);
    EXPECT_TRUE(told.empty());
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
    EXPECT_EQ(told, (std::vector<std::string>{"onCompleteEvent: hello", "onCompleteEvent: hello", "onErrorEvent: 'nowhere' is no web address"}));
    auto questions = server.questions();
    EXPECT_EQ(questions.at(0).method + questions.at(0).query + questions.at(0).header("X-Role") + questions.at(0).body, "GETx=1");
    EXPECT_EQ(questions.at(1).header("X-Role") + questions.at(1).form(), "7a=1 local=tw");

    client->key = "key";
    client->gett(server.url("/page"));
    EXPECT_THROW(client->gett(server.url("/page")), ArgumentError);  // until the form is cleared
}

}  // namespace
}  // namespace dorvo
