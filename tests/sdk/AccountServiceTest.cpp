/*
 * Runs the account service against a local HTTPS server and checks both what it asks and what it
 * reports. The fixture writes a configuration that points at this server, fixes the device facts
 * and collects replies through onMsgFromSDKProxy. A test prepares answers, starts an operation and
 * waits in outcome() for its reply. Starting has to succeed before a login can, because a login
 * attempted earlier ends as a failure. Further tests cover the mode that needs no server, the
 * clock functions and the move of a stored password.
 */
#include <gtest/gtest.h>

#include "../../tools/serving/HttpServer.h"
#include "base/JsonObject.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoBehaviour.h"
#include "core/EventDispatcher.h"
#include "engine/data/Checksum.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/net/Transfer.h"
#include "engine/platform/DeviceFacts.h"
#include "sdk/LoginSuccVO.h"
#include "sdk/account/SDKProxyManager2.h"
#include "sdk/account/SimpleSDKObject.h"
#include "services/DorvoLuaIO.h"
#include "support/Errors.h"
#include "support/Frames.h"
#include "support/UiTest.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using Service = Tolvane::SimpleSDKObject;
using testing::HttpServer;

// Members are initialised in the order they are declared: the port of server is needed for host,
// and lock and logged must exist before listener_ can receive a line. All of them are ready when
// the constructor body writes the configuration.
class AccountServiceTest : public testing::UiTest {
protected:
    AccountServiceTest() {
        Files::write(game.folder / "server.pem", server.certificate());
        Transfer::trust(game.folder / "server.pem");
        // Both domains lead to the same server and differ in their path, /a or /b, so a question
        // shows which one was tried. One is given without a scheme, the other with http. The
        // made-up keys share the prefix SECRET, which lets a test search the log for all of them
        // at once.
        Files::write(Folders::persistentData() + "/SimpleSDK.json",
                     R"({"DomainList": [")" + host + R"(/a", "http://)" + host + R"(/b"], "QJDomain": ")" + host + R"(",
                         "SDKChannelCode": "sc", "MD5Key": "SECRET1", "QJMD5Key": "SECRET2", "ChannelParam": {
                         "channelCode": "ch", "appID": "id", "appKey": "SECRET3", "platformFlag": "pf",
                         "ADCode": "ad"}})");
        DorvoVer::platType = 2;
        DorvoCore::packclientVersion->PRODUCTCODE = "pc";
        DeviceFacts::set("deviceUniqueIdentifier", "d");
        DeviceFacts::set("deviceModel", "m");
        DeviceFacts::set("operatingSystem", "o s");
        // Only the /a domain gets a client configuration here; it names the host for the questions
        // that follow, whose paths therefore have no /a in front.
        server.answer(config, {R"({"service_sdk_domain":")" + host + "\"}"});
        server.answer("/tl/app/sdk/init.do",
                      {R"({"code":0,"obj":{"uuid":"U","currAreaId":"1","areaList":[{"id":"1","name":"n"}]}})"});
        Tolvane::SDKProxyManager2::onMsgFromSDKProxy.push_back([this](const std::string& text) {
            Ref<JsonObject> reply = create<JsonObject>(text), data = reply->GetJsonObject("eventData");
            results.push_back(data->GetJsonObject("obj"));
            // Event name, a space, then code and message with nothing between them: code 101 with
            // the message " taken" reads "doLogin 101 taken".
            outcome_ = reply->GetString("eventName") + " " + data->GetString("code") + data->GetString("msg");
        });
    }
    // The listener writes to members of this object, so it has to go before they do.
    ~AccountServiceTest() override { log::stopListening(listener_); }

    // Waits for the next reply and empties the text, so that a second call waits for a new reply
    // instead of returning the old one. If none arrives within the limit, the result is empty.
    std::string outcome() {
        testing::framesUntil([&] { return !outcome_.empty(); }, 30);
        return std::exchange(outcome_, "");
    }
    /// The query of a question to the account server ends so.
    std::string signedAs(const std::string& query, const std::string& uuid, const std::string& between = "") {
        // The time can't be known beforehand, so it is taken from the query itself. This relies on
        // vtime being the last parameter. For uuid U and time 5, the signed text is
        // "Uid5SECRET3SECRET1"; what is passed as between stands in the query but is not signed.
        const std::string time = query.substr(query.rfind('=') + 1);
        return "&sign=" + checksum::md5(uuid + "id" + time + "SECRET3SECRET1") + between + "&vtime=" + time;
    }

    HttpServer server{HttpServer::Kind::secure};
    const std::string host = "127.0.0.1:" + std::to_string(server.port());
    const std::string config = "/a/version/sc/client/pf/1/clientConf.json";
    std::vector<Ref<JsonObject>> results;  // of all outcomes
    std::mutex lock;
    std::string logged;

private:
    std::string outcome_;
    int listener_ = log::listen([this](const log::Line& line) {
        // Lines may be logged while the test's thread reads the text, so both sides take the lock.
        std::lock_guard guard(lock);
        logged += line.message + "\n";
    });
};

TEST_F(AccountServiceTest, APlayerLogsInThroughBothServers) {
    DorvoLuaIO::SDK_init();
    ASSERT_EQ(outcome(), "doInit 100");
    EXPECT_TRUE(DorvoLuaIO::sdkInited);
    EXPECT_EQ(Service::AreaData(), R"({"currAreaId":"1","areaList":[{"id":"1","name":"n"}]})");

    // The two servers give different uids and tokens, so the finished record shows whose answer it
    // was built from.
    server.answer("/tl/pp/sdk/login.do", {R"({"code":"0","obj":{"uid":"7","token":"SECRET4"}})"});
    server.answer("/tl/pp/sdk/register.do", {R"({"code":"3","msg":" taken","obj":""})"});
    server.answer("/rest/ch/v1.0.0/pc/login.do", {R"({"code":"0","obj":{"uid":"8","token":"SECRET5"}})"});
    Ref<LoginSuccVO> login;
    DorvoBehaviour::appEvents()->addEventListener("OnLoginSuccessEvent",
                                                  [&](DorvoEvent& event) { login = event.data.as<LoginSuccVO>(); });
    DorvoLuaIO::loginSDK("a&b", "SECRET 6~");
    ASSERT_EQ(outcome(), "doLogin 100");
    ASSERT_TRUE(login);
    // Reads as 8, 8, SECRET5 and 0: the ids and the token come from the second server, not from
    // the account server's 7 and SECRET4.
    EXPECT_EQ(*login->userId + *login->sdkUid + *login->token + *login->designatedAccount, "88SECRET50");
    // No name or password is passed here; the register question below repeats those of the login.
    Service::StartRegister(Tolvane::PCUseSDKType::IOS);
    EXPECT_EQ(outcome(), "doLogin 101 taken");

    const auto asked = server.questions();
    ASSERT_EQ(asked.size(), 6u);
    // The /b domain is tried first and has no answer prepared, so the start goes on to /a, where
    // the configuration is found.
    EXPECT_EQ(asked[0].path.substr(0, 3) + asked[1].path, "/b/" + config);
    // The uuid is still empty, since it is the answer to this very question that brings U.
    EXPECT_EQ(asked[2].query, "uuid=&appid=id&platformid=ch&version=1.0.0" + signedAs(asked[2].query, ""));
    const std::string account =
        "version=1.0.0&uuid=U&appid=id&platformid=ch&pp=a%26b&pwd=SECRET%206~&mac=d&device=d&model=m%7Co%20s";
    EXPECT_EQ(asked[3].query, account + signedAs(asked[3].query, "U"));
    // The account server's uid and token are passed on as pport and pword. The signed text joins
    // ch, pc, v1.0.0, 7, SECRET4 and the key SECRET2.
    EXPECT_EQ(asked[4].query,
              "pport=7&pword=SECRET4&adId=ad&mac=d&device=d&sysVersion=o%20s&model=m&screen=&netType=WIFI"
              "&sid=&qjVersion=1.0.0&auditState=&sign=" +
                  checksum::md5("chpcv1.0.07SECRET4SECRET2"));
    EXPECT_EQ(asked[5].query, account + signedAs(asked[5].query, "U", "&email=&channel=ad"));

    // Taken only after the last outcome: the listener locks the same non-recursive mutex, so
    // waiting for a reply with it held could block.
    std::lock_guard guard(lock);
    // Proves that the log was being recorded; otherwise the search for secrets below would succeed
    // on an empty text.
    EXPECT_NE(logged.find("DoQJLogin"), std::string::npos);
    EXPECT_EQ(logged.find("SECRET"), std::string::npos) << logged;
}

TEST_F(AccountServiceTest, EveryFailureIsAnOutcome) {
    testing::expectErrors();
    DorvoLuaIO::loginSDK("before", "the start");
    EXPECT_EQ(outcome(), "doLogin 101");
    server.answer(config, {.status = 500});
    DorvoLuaIO::SDK_init();
    // Only the beginning is compared, because a message may follow the code.
    EXPECT_TRUE(outcome().starts_with("doInit 101"));
    // One question for each domain. The login before the start asked nothing.
    EXPECT_EQ(server.questions().size(), 2u);
    server.answer(config, {"<html>"});
    DorvoLuaIO::SDK_init();
    EXPECT_EQ(outcome(), "doInit 101");
    EXPECT_FALSE(DorvoLuaIO::sdkInited);
    errors.clear();  // of the unreadable answer
}

TEST_F(AccountServiceTest, AnAnswerThatNamesNobodyIsNoLogin) {
    DorvoLuaIO::SDK_init();
    ASSERT_EQ(outcome(), "doInit 100");
    // The busy answer has neither a code nor a uid. Each round gives it to one server and a good
    // answer to the other, so a login must fail whichever of the two names nobody.
    const std::string busy = R"({"error":"busy"})", player = R"({"code":"0","obj":{"uid":"7","token":"t"}})";
    for (auto [atAccountServer, atLoginServer] : {std::pair{busy, player}, {player, busy}}) {
        server.answer("/tl/pp/sdk/login.do", {atAccountServer});
        server.answer("/rest/ch/v1.0.0/pc/login.do", {atLoginServer});
        DorvoLuaIO::loginSDK("a", "b");
        EXPECT_EQ(outcome(), "doLogin 101") << atAccountServer;
    }
}

TEST_F(AccountServiceTest, WithoutAServerEveryStepSucceeds) {
    Service::StartInit(Tolvane::PCUseSDKType::PC);
    EXPECT_EQ(outcome(), "doInit 100");
    Service::setPassport("ada");
    Service::setPassword("key");
    Service::StartLogin(Tolvane::PCUseSDKType::PC);
    EXPECT_EQ(outcome(), "doLogin 100");
    EXPECT_EQ(results.back()->GetString("pport") + results.back()->GetString("pword"), "adakey");

    // Drops the replies of the start and the login, so that the count below covers CheckOBB alone.
    results.clear();
    Service::CheckOBB();
    frames(19);
    // The 21 replies are spread over frames: they are not complete after 19 frames but are after
    // 24, and the last one reports the full size.
    EXPECT_LT(results.size(), 21u);
    frames(5);
    ASSERT_EQ(results.size(), 21u);
    EXPECT_EQ(results.back()->GetString("currentSize"), results.back()->GetString("totalSize"));
    EXPECT_TRUE(server.questions().empty());

    const std::int64_t now = Service::GetCurUnixTime(), sinceMidnight = now - Service::GetTodayUnixTime();
    EXPECT_EQ(Service::ToUnixTime(Service::FromUnixTime(now)), now);
    // In milliseconds. The lower bound allows for midnight passing between the two readings, which
    // makes the difference slightly negative; the upper one allows for a day of 25 hours when
    // clocks are set back.
    EXPECT_TRUE(sinceMidnight > -60'000 && sinceMidnight <= 25 * 3'600'000) << sinceMidnight;
}

TEST_F(AccountServiceTest, APlainPasswordMovesIntoTheProtectedStore) {
    Preferences::setText("Tolvane.SimpleSDK.Password", "old");
    // Reading twice shows that the password is still found once it has been moved.
    for (int round = 0; round < 2; ++round) EXPECT_EQ(Service::Password(), "old");
    EXPECT_FALSE(Preferences::has("Tolvane.SimpleSDK.Password"));
}

}  // namespace
}  // namespace dorvo
