#include <gtest/gtest.h>

#include "../../tools/serving/HttpServer.h"
#include "base/SharedObject.h"
#include "config/ClientConfig.h"
#include "core/DorvoEventEnum.h"
#include "core/WriteLog.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/platform/Application.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "host/Start.h"
#include "net/DorvoHttp.h"
#include "net/DorvoHttp2.h"
#include "sdk/SDK.h"
#include "sdk/SDKEventManager.h"
#include "sdk/SDKProxyManager.h"
#include "sdk/SimpleSDK.h"
#include "services/DorvoLuaIO.h"
#include "services/DorvoLuaUtil.h"
#include "support/Errors.h"
#include "support/Frames.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

TEST(SecretsTest, AnAddressKeepsOnlyWhereItLeads) {
    const std::pair<const char*, const char*> cases[] = {
        {"https://host/a/b.png?token=1#x", "https://host/a/b.png"},
        {"https://ann:p@ss@host:81/a@2x.png", "https://host:81/a@2x.png"},
        {"http://host#token=1", "http://host"},
        {"res/a@2x.png", "res/a@2x.png"},
        {"", ""},
    };
    for (auto [url, shown] : cases) EXPECT_EQ(secrets::address(url), shown);
    EXPECT_EQ(secrets::withPlainAddresses(R"(why? a@b / http://ann:1@a/b?t=1 / {"u":"ftp://c#1"} #2 ://)"),
              R"(why? a@b / http://a/b / {"u":"ftp://c"} #2 ://)");
}

TEST(SecretsTest, CredentialsAreMaskedAtEveryDepth) {
    const std::pair<std::string, std::string> cases[] = {
        {R"({"a":[{"Token":{"b":1}}],"pwd":1234,"name":"x"})", R"({"a":[{"Token":"***"}],"pwd":"***","name":"x"})"},
        {R"({"data":"{\"password\":\"1\"}"})", R"({"data":"{\"password\":\"***\"}"})"},
        {R"({"url":"http://host/?t=1"})", R"({"url":"http://host/"})"},
        {R"({"token":")" + std::string(500'000, 'x') + R"("})", R"({"token":"***"})"},
        {R"({"token":"cut off)", "(17 bytes)"},
    };
    for (auto& [message, shown] : cases) EXPECT_EQ(secrets::masked(message), shown);
    EXPECT_LT(secrets::masked(std::string(50'000, '[') + std::string(50'000, ']')).size(), 100u);
}

/// The app on one platform, and all that it logs.
class SessionTest : public ::testing::TestWithParam<const char*> {
protected:
    SessionTest() {
        log::setPrinting(false);
        start(Options::read({"--platform", GetParam(), "--data", folder.path()}));
        for (int i = 0; i < 3; ++i) World::frame();
    }
    ~SessionTest() override { log::stopListening(listener); }

    template <class Client>
    void send(void (Client::*how)(const std::string&), const std::string& url) {
        Ref<Client> client = create<Client>();
        client->key = "SECRET";
        client->AddField("password", "SECRET");
        client->AddHeader("X-Token", "SECRET");
        World::guard("a header", nullptr, [&] { client->AddHeader("X-Token", "SECRET\n"); });
        World::guard("a header", nullptr, [&] { client->AddHeader("X-Token: SECRET", ""); });
        for (const char* name : {DorvoEventEnum::onCompleteEvent, DorvoEventEnum::onErrorEvent})
            client->addEventListener(name, [this](DorvoEvent&) { ++answers; });
        (client.get()->*how)(url + "?token=SECRET");
    }
    /// Ends the writers, so that the files are complete.
    std::string allLogs() {
        testing::framesUntil([] { return false; }, 0.3);  // the lines of the workers
        WriteLog::stopWriters();
        Worker::joinAll(20);
        for (const Ref<FileEntry>& entry : Files::list(folder.path(), true))
            if (entry->name().starts_with("out")) console += Files::readText(entry->path);
        return console;
    }

    testing::TemporaryFolder folder;
    std::mutex lock;
    std::string console;
    int listener = log::listen([this](const log::Line& line) {
        std::lock_guard guard(lock);
        console += line.message + line.stack + "\n";
    });
    int answers = 0;
};

TEST_P(SessionTest, LeavesNoSecretInAnyLog) {
    testing::expectErrors();
    testing::HttpServer server;
    server.answer("/login", {"session=SECRET"});
    const std::string urls[] = {server.url("/login"), server.url("/none"), "http://ann:SECRET@127.0.0.1:1/", "nowhere"};
    for (const std::string& url : urls) {
        send(&DorvoHttp::post, url);
        send(&DorvoHttp::sendPostByThread, url);
        send(&DorvoHttp2::post, url);
        send(&DorvoHttp2::gett, url);
    }
    SharedObject::setValue("", "session", "SECRET");
    Tolvane::SDKProxyManager::Send(R"({"eventName":"doLogin","eventData":{"token":"SECRET"}})");
    Tolvane::SDKEventManager::SDK_Send("doBind", "name*ann^Password*SECRET^SECRET");
    Tolvane::SDKEventManager::SDK_Set("token", "SECRET");
    Tolvane::SDKEventManager::SDK_Set("account", R"({"pwd":"SECRET"})");
    SDK::instance->SDK_Get("token");
    SDK::instance->proxyToGame(R"({"eventName":"doLogin","eventData":{"code":"100","obj":{"sdkToken":"SECRET"}}})");
    SDK::instance->proxyToGame(R"({"eventName":"doLogin","eventData":{"code":"100","obj":{"pport":"SECRET"}}})");
    SDK::instance->proxyToGame(R"({"eventName":"doVoiceTranslate","eventData":{"obj":{"result":"SECRET"}}})");
    SDK::instance->proxyShareText("SECRET");
    Tolvane::SDKEventManager::TwitterShare("SECRET", "", "");
    Tolvane::SDKEventManager::Recharge("6", "", "", "1", "", "", "", "", "SECRET", "", "", "");
    Tolvane::SDKEventManager::SDK_Set("RoleName", "SECRET");
    Tolvane::SimpleSDK::Load()->Set("pword", "SECRET");
    Tolvane::ClientConfig::FromJson("<html>SECRET");
    Application::open("https://host/?token=SECRET");
    DorvoDebug::LogError("can't load", "http://ann:SECRET@host/a.png?token=SECRET");
    DorvoDebug::writeLog("http://host/?token=SECRET");
    DorvoLuaIO::gameNetworkExceptionReport(1, "answer: SECRET", "http://host/?token=SECRET");
    World::guard("unpacking", nullptr, [] { DorvoLuaUtil::Decompress("SECRET!"); });
    ASSERT_TRUE(testing::framesUntil([&] { return answers == 12; }, 60)) << answers;

    const std::string logs = allLogs();
    for (const char* line : {"post field, / local / password", "http complete / (14 bytes)", "doLogin"})
        EXPECT_NE(logs.find(line), std::string::npos) << line;
    const std::size_t secret = logs.find("SECRET");
    EXPECT_EQ(secret, std::string::npos) << logs.substr(logs.rfind('\n', secret) + 1, 300);
}

INSTANTIATE_TEST_SUITE_P(OnEachPlatform, SessionTest,
                         ::testing::Values("windows", "android", "iphone", "windows-editor", "mac-editor"));

}  // namespace
}  // namespace dorvo
