/*
 * Checks what the collectors and GameReport send, and when they stay silent. The collector tests
 * call static functions and compare the exact text a RecordingSDK has gathered; take() also
 * empties that record, so an expectation covers just the calls since the previous take(). Switches
 * live in collectors shared by the whole process, so a test builds its own collector where it
 * needs the state of a new launch. The last test starts the game and follows one step through the
 * SDK to an HTTP server.
 */
#include <gtest/gtest.h>

#include "../../tools/serving/HttpServer.h"
#include "base/GameSaveData.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "config/PackConfig.h"
#include "engine/data/Checksum.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/platform/DeviceFacts.h"
#include "host/Start.h"
#include "sdk/CollectionManager.h"
#include "sdk/GameReport.h"
#include "sdk/SDK.h"
#include "services/DorvoLuaIO.h"
#include "support/Frames.h"
#include "support/Paths.h"
#include "support/RecordingSDK.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using Collectors = Tolvane::CollectionManager;

class TelemetryTest : public ::testing::Test {
protected:
    // GoogleTest builds a new fixture for each test, so install() runs before each test body.
    testing::RecordingSDK& phone = testing::RecordingSDK::install();
};

TEST_F(TelemetryTest, TheStartSwitchActsOneLaunchLater) {
    Collectors::SetStartupCollectionSwitch(false, false);
    Collectors::StartupCollection().Report(10);
    EXPECT_EQ(phone.take(), R"({"eventName":"collectGameStart","eventData":{"eventId":"10","startUpType":"",)"
                            R"("errorInfo":"","url":"","extraParams":"","errorCode":"0","isMainLand":"0"}})");
    // A collector built after the switch went off stays silent, while the shared one above still
    // sent its report: the switch does not touch a collector that is already in use.
    Tolvane::StartupCollection nextLaunch;
    nextLaunch.Report(10);
    EXPECT_EQ(phone.take(), "");
}

TEST_F(TelemetryTest, ClicksWaitForTheirSwitchWhateverIsStored) {
    // The stored 1 must not count as permission: both clicks stay queued until SetPageEventSwitch
    // is called.
    Preferences::setInt("prefs_switch_report_page", 1);
    Collectors::pageCollection().Report("a|b", "1");
    Collectors::pageCollection().Report("c", "2");
    EXPECT_EQ(phone.take(), "");
    // The second round finds the queue empty. If the first had not cleared it, both clicks would
    // appear twice in the expected text.
    for (int round = 0; round < 2; ++round) Collectors::SetPageEventSwitch(true, true);
    EXPECT_EQ(phone.take(),
              R"({"eventName":"doPageEvent","eventData":{"modleID":"game","pagesID":"a|b","buttonID":"1"}} )"
              R"({"eventName":"doPageEvent","eventData":{"modleID":"game","pagesID":"c","buttonID":"2"}})");
}

TEST_F(TelemetryTest, PatchReportsKeepTheirPatch) {
    auto report = [](const std::string& state, const std::string& extra) {
        return R"({"eventName":"collectGameDownload","eventData":{"eventType":"2","processState":")" + state +
               R"(","patchId":"12.pkg","errorInfo":"","url":"u","extraParams":")" + extra +
               R"(","errorCode":"0","isMainLand":"1"}})";
    };
    DorvoVer::productCode = "KVRT_cn_cn";
    // A retry before the switch is on is dropped, not queued: the next take() after switching on
    // holds the start report alone.
    Collectors::OnPatchDownloadRetry();
    EXPECT_EQ(phone.take(), "");
    Collectors::SetPatchCollectionSwitch(true, true);
    // The patch id is the last part of the path without its query, here 12.pkg. The query has a
    // slash of its own, so cutting at the last slash first would give 2.
    Collectors::OnPatchDownloadStart("http://a.b/c/12.pkg?v=1/2", "u", 2);
    EXPECT_EQ(phone.take(), report("1", ""));
    Collectors::OnPatchDownloadFromBreakPoint("12", 40);
    EXPECT_EQ(phone.take(), report("6", "StartBytes:40"));
    // The size is beyond 32 bits and must arrive unshortened. The differing address "other" is
    // ignored, and the report keeps "u" from the start.
    Collectors::OnPatchDownloadFinish("12.pkg", 5'000'000'000, "other");
    EXPECT_EQ(phone.take(), report("3", "5000000000"));
    Collectors::OnPatchDownloadStart("12", "u", 2);
    EXPECT_EQ(phone.take(), report("1", ""));
    // Even a different patch name, 13, leaves the reported patchId at 12.pkg.
    Collectors::OnPatchCrcValidFail("e", false, "13", "other");
    EXPECT_EQ(phone.take(), report("10", "CheckPatchesError:e"));
}

TEST_F(TelemetryTest, ErrorsAndStatusesAreSent) {
    DorvoLuaIO::gameNetworkExceptionReport(11, "i", "u");
    EXPECT_EQ(phone.take(),
              R"({"eventName":"doNetworkError","eventData":{"errorCode":"11","errorInfo":"i","errorUrl":"u"}})");
    phone.values["FirstReportTime"] = "5";
    const std::string second = R"({"eventName":"reportEventToGam","eventData":{"status":"2","firstReportTime":"5"}})";
    Collectors::GamCollection().Report(2, false);
    // The SDK is asked for the first report time before the event leaves, and the question is
    // recorded too. The later forced report shows no such question.
    EXPECT_EQ(phone.take(), "FirstReportTime? " + second);
    Tolvane::GamCollection nextLaunch;
    // Status 2 was already sent by another collector, so a new one keeps quiet unless the second
    // argument forces it.
    nextLaunch.Report(2, false);
    EXPECT_EQ(phone.take(), "");
    nextLaunch.Report(2, true);
    EXPECT_EQ(phone.take(), second);
}

TEST_F(TelemetryTest, OneDigitSwitchesTheBehaviourCollectors) {
    // The digits stand for the exception, custom, full and step collectors in that order. Just the
    // first character of the setting counts, so 3x acts as 3; 9 gives the same as 3, and the empty
    // text, which follows 4, also ends with all four on.
    const std::pair<const char*, const char*> cases[] = {
        {"3x", "1110"}, {"9", "1110"}, {"1", "1000"}, {"4", "1111"}, {"", "1111"}};
    for (auto [conf, expected] : cases) {
        Collectors::SetFullCollectionSwitch(conf);
        std::string switches;
        for (bool on :
             {Collectors::GameBehaviourExceptionCollection().bSwitch,
              Collectors::GameBehaviourCustomCollection().bSwitch, Collectors::GameBehaviourFullCollection().bSwitch,
              Collectors::GameBehaviourStepCollection().bSwitch})
            switches += on ? "1" : "0";
        EXPECT_EQ(switches, expected) << conf;
    }
    // A newly built collector starts switched off, whatever the shared one was last set to.
    EXPECT_FALSE(Tolvane::GameBehaviourFullCollection().bSwitch);
}

TEST(GameReportTest, StepsGoForwardOnlyAndAreSavedBeforeTheyLeave) {
    testing::TemporaryFolder folder;
    testing::HttpServer server;
    log::setPrinting(false);
    start(Options::read({"--platform", "android", "--data", folder.path(), "--size", "640x1136"}));
    testing::RecordingSDK& phone = testing::RecordingSDK::install();
    phone.values = {{"DeviceID", "d9"}, {"DeviceModel", "P7"}, {"SystemVersion", "9"}, {"ChannelCode", "dorvo"}};
    DeviceFacts::set("operatingSystem", "OS 9 / API-28");
    DorvoCore::httpVersion->domain_gam = server.url("/steps");
    DorvoVer::setReportVersion("1.2.3");
    DorvoLuaIO::isFirstInstall = GameSaveData::firstSaveDataBool = true;
    DorvoCore::timerNum1 = "1234567";

    GameReport::gameReportDataByDefault("9080", "x");
    const std::string sent = phone.take();
    // If saveGameInfo is missing, the inner find returns npos, the outer search then starts past
    // the end and fails too. One check thus covers both words and their order.
    EXPECT_NE(sent.find("9080", sent.find("saveGameInfo")), std::string::npos) << sent;
    // Three steps that must be refused: 60 is below the 9080 already reached, 9090 comes while
    // toggle_1 is off, and 9091 comes once haveRoled is set. The recorded step stays 9080 and the
    // SDK hears nothing.
    GameReport::gameReportData("60");
    GameReport::toggle_1 = false;
    GameReport::gameReportData("9090");
    GameReport::toggle_1 = DorvoCore::haveRoled = true;
    GameReport::gameReportData("9091");
    EXPECT_EQ(DorvoCore::reportId1, 9080);
    EXPECT_EQ(phone.take(), "");

    ASSERT_TRUE(testing::framesUntil([&] { return !server.questions().empty(); }, 30));
    // The key is the MD5 of time, product id, device id and salt joined without separators:
    // 1234567, 30, d9, then Report_Salt. The system name is cut at the slash, which leaves a space
    // at its end and so two spaces before number.
    EXPECT_EQ(server.questions()[0].form(),
              "time=1234567 productid=30 mac=d9 pfcode=dorvo device=d9 model=P7|Android 9 resolution=640,1136 "
              "os=OS 9  number= first=1#x state=9080 updateTime= appversion=1.2.3 verifyKey=" +
                  checksum::md5("123456730d9" + PackConfig::GetInstance()->Report_Salt) + " local=tw");
}

}  // namespace
}  // namespace dorvo
