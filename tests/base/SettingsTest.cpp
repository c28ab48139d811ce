#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "app/GameMain.h"
#include "base/DorvoIO.h"
#include "base/GameSaveData.h"
#include "base/SharedObject.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Preferences.h"
#include "engine/files/SettingsFile.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"
#include "sdk/SDK.h"
#include "sdk/SDKProxyManager.h"
#include "support/Paths.h"
#include "support/Script.h"

namespace dorvo {
namespace {

class SettingsTest : public ::testing::Test {
protected:
    SettingsTest() { Folders::set({.persistentData = folder / "data", .settings = folder / "settings"}); }
    ~SettingsTest() override { Preferences::save(); }  // or the end of the program makes the folder again

    /// What the identity record says, after a start that finds this text.
    std::string load(const std::string& stored) {
        Preferences::setText("kvrtGameInfo_gameInfo2", stored);
        GameSaveData::parser1();
        return GameSaveData::uid + "|" + (DorvoCore::haveRoled ? "1" : "0") + (DorvoCore::haveRoled2 ? "1" : "0") +
               "|" + DorvoCore::timerNum1 + "|" + DorvoCore::timerNum2 + "|" + std::to_string(DorvoCore::reportId1) +
               "|" + std::to_string(DorvoCore::reportId2) + (GameSaveData::firstSaveDataBool ? "|first" : "");
    }
    static std::string stored() { return Preferences::getText("kvrtGameInfo_gameInfo2"); }

    dorvo::testing::TemporaryFolder folder;
};

TEST_F(SettingsTest, ValuesLieUnderThePrefixThatHoldsAtTheTime) {
    SharedObject::setValue("version", "1");
    EXPECT_EQ(Preferences::getText("_version"), "1");
    SharedObject::setSharedObjectKey("30_a_s");
    EXPECT_EQ(SharedObject::getValue("version"), "");
    SharedObject::setValue("", "version", "2.5");
    EXPECT_EQ(Preferences::getText("30_a_s_version"), "2.5");
    EXPECT_EQ(SharedObject::getValueReInt("version"), 2.5);
    EXPECT_EQ(SharedObject::getValueReInt("missing"), 0);
    SharedObject::remove("", "version");  // takes the empty key as it is
    EXPECT_FALSE(Preferences::has("_version"));
    SharedObject::remove("version");
    EXPECT_FALSE(Preferences::has("30_a_s_version"));
}

TEST_F(SettingsTest, AFirstStartWritesNothing) {
    GameSaveData::parser1();
    EXPECT_TRUE(GameSaveData::firstSaveDataBool);
    EXPECT_FALSE(Preferences::has("kvrtGameInfo_gameInfo2"));
}

TEST_F(SettingsTest, TheRecordComesBackWithWhatScriptsKeepInIt) {
    DorvoVer::setReportVersion("1.0.0");
    EXPECT_EQ(
        load(R"({"uid":"a@b","haveRoled":"1","haveRoled2":"0","app":"1.0.0","report_time1":"t1","report_time2":"",)"
             R"("reportId1":5,"reportId2":"6","more":"x"})"),
        "a@b|10|t1||5|6");
    GameSaveData::sharedObject_put("more", "y");
    GameSaveData::save3("3", "no");
    EXPECT_EQ(GameSaveData::sharedObject_get("more"), "x");  // as last stored
    GameSaveData::save3("2", "t2");
    EXPECT_EQ(stored(), R"({"uid":"a@b","haveRoled":"1","haveRoled2":"0","app":"1.0.0","report_time1":"t1",)"
                        R"("report_time2":"t2","reportId1":5,"reportId2":6,"more":"y"})");
}

TEST_F(SettingsTest, AnUpdateOfTheAppForgetsThePlayerAndNothingElse) {
    std::string record = R"({"uid":"7","report_time1":"t1","reportId1":5,"app":"1.0.0","more":"x"})";
    // A device that doesn't say which version runs is no update.
    EXPECT_EQ(load(record), "7|00|t1||5|0");
    GameSaveData::save();
    EXPECT_NE(stored().find(R"("app":"1.0.0")"), std::string::npos);

    DorvoVer::setReportVersion("2.0.0");
    EXPECT_EQ(load(record), "|00|||0|0|first");
    EXPECT_EQ(stored(),
              R"({"uid":"","haveRoled":"0","haveRoled2":"0","app":"2.0.0","report_time1":"","report_time2":"",)"
              R"("reportId1":0,"reportId2":0,"more":"x"})");
}

TEST_F(SettingsTest, AStartThatCouldntReadTheRecordReplacesNoPlayerButOneWhomAnUpdateForgets) {
    GameMain::BeforeSceneLoad();
    DorvoVer::setReportVersion("2.0.0");
    auto record = [](const std::string& uid, const std::string& app, const std::string& more) {
        return R"({"uid":")" + uid + R"(","app":")" + app + R"(","report_time1":"t","more)" + more + R"(":"x"})";
    };
    const std::string ann = record("Ann", "2.0.0", "1"), formerAnn = record("Ann", "1.0.0", "1"),
                      nobody = record("", "2.0.0", "1"), guest = record("guest", "2.0.0", "2");
    struct {
        std::string earlier, later, player;
    } cases[] = {
        {ann, guest, "Ann"},
        {ann, nobody, "Ann"},
        {ann, record("guest", "", "2"), "Ann"},
        {"Ann@1@2.0.0@t", guest, "Ann"},
        {"Ann@1", guest, "Ann"},
        {"Ann@1@1.0.0@t", guest, "guest"},
        {formerAnn, guest, "guest"},
        {formerAnn, nobody, ""},
        {nobody, guest, "guest"},
        {"", guest, "guest"},
        {"a text of a script's", R"({"uid":"guest"})", ""},
    };
    for (auto& [earlier, later, player] : cases) {
        SCOPED_TRACE(earlier + " " + later);
        GameSaveData::uid.clear(), GameSaveData::clear_cache_custom_dict();
        Files::remove(folder / "settings/record"), Files::remove(folder / "settings/record.2");
        for (const auto& [name, text] : {std::pair("record", earlier), std::pair("record.2", later)}) {
            SettingsFile file(name);
            file.set("key", text), file.save();
        }
        load(SettingsFile("record").get("key").text());
        EXPECT_EQ(GameSaveData::uid, player);
        EXPECT_EQ(GameSaveData::sharedObject_get("more1"), earlier.starts_with('{') ? "x" : "");
        EXPECT_EQ(GameSaveData::sharedObject_get("more2"), player == "guest" ? "x" : "");
    }
}

TEST_F(SettingsTest, OlderRecordsAreTakenOver) {
    DorvoVer::setReportVersion("1.0.0");
    EXPECT_EQ(load("123@1@1.0.0@t1@t2@5@6"), "123|11|t1|t2|5|6");
    EXPECT_EQ(stored().substr(0, 28), R"({"uid":"123","haveRoled":"1")");
    EXPECT_EQ(load("123@1#0"), "123|10|t1|t2|5|6");
    EXPECT_EQ(load("123@1@1.0.0@@t2@x@6"), "123|11||t2|5|6");  // what was read until the fault stays
    EXPECT_EQ(stored(), "123@1@1.0.0@@t2@x@6");
}

TEST_F(SettingsTest, APhoneKeepsTheRecordWhenTheSettingsAreGone) {
    Platform::current = Platform::Kind::android;
    Tolvane::SDKProxyManager::Initialize();
    SceneObject::make("sdk")->add<SDK>();
    DorvoVer::setReportVersion("1.0.0");
    GameSaveData::save2("7", true, false);
    Preferences::removeAll();
    GameSaveData::uid.clear();
    GameSaveData::parser1();
    EXPECT_EQ(GameSaveData::uid, "7");
    EXPECT_EQ(stored().substr(0, 10), R"({"uid":"7")");  // and there is a copy again
}

TEST_F(SettingsTest, ARecordThatCouldNotBeSavedIsKeptAndSavedLater) {
    Platform::current = Platform::Kind::android;
    Tolvane::SDKProxyManager::Initialize();
    SDK::instance = SceneObject::make("sdk")->add<SDK>();
    Files::write(folder / "settings", "a file in the folder's way");
    GameSaveData::save2("player7", true, false);
    Files::remove(folder / "settings");
    GameSaveData::save2("player7", true, false);
    for (const char* file : {"settings/preferences.json", "settings/device.json"})
        EXPECT_NE(Files::readText(folder / file).find("player7"), std::string::npos) << file;
}

TEST_F(SettingsTest, TheLogDoesntSayWhoPlays) {
    Platform::current = Platform::Kind::windowsEditor;  // whose log is the engine's console
    Tolvane::SDKProxyManager::Initialize();
    std::string lines;
    int listener = log::listen([&](const log::Line& line) { lines += line.message + "\n"; });
    GameSaveData::save2("a player", true, false);
    SceneObject::make("sdk")->add<SDK>()->saveGameInfo(stored());
    load(stored());
    log::stopListening(listener);
    for (const char* step :
         {"GameSaveData save", "saveGameInfo", "GameSaveData.parser1", "sharedobject save / kvrtGameInfo_gameInfo2"})
        EXPECT_NE(lines.find(step), std::string::npos) << step;
    EXPECT_EQ(lines.find("a player"), std::string::npos) << lines;
}

TEST_F(SettingsTest, FromAScript) {
    testing::Script script;
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"GameSaveData.save2('7', true, false) return GameSaveData.uid .. GameSaveData.sharedObject_get('uid')", "77"},
        {"GameSaveData.uid = '8' return GameSaveData.getText():sub(1, 10)", "{\"uid\":\"8\""},
        {"GameSaveData.sharedObject_put('k', 'v') return GameSaveData.sharedObject_get('k')", "v"},
        {"GameSaveData.sharedObject_rem('k') return GameSaveData.sharedObject_get('k')", ""},
        {"GameSaveData.setKey('region_gameInfo') return GameSaveData.getKey()", "region_gameInfo"},
        {"GameSaveData.clear() return GameSaveData.uid .. tostring(GameSaveData.cache_json ~= nil)", "true"},
    };
    for (auto& one : cases) EXPECT_EQ(script(one.chunk), one.result) << one.chunk;
}

/// Runs a step again and again in a process of its own, and kills that after a while.
template <class F>
void killWhile(std::chrono::microseconds after, F&& step) {
    pid_t child = fork();
    if (child == 0) {
        for (int i = 0;; ++i) step(i);
    }
    std::this_thread::sleep_for(after);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
}

TEST_F(SettingsTest, AKillLeavesOldOrNewContentNeverHalf) {
    auto content = [](int i) { return std::string(300'000 + i % 7 * 10'000, static_cast<char>('a' + i % 26)); };
    auto isWhole = [](const std::string& text) {
        return text.size() >= 300'000 && text.size() % 10'000 == 0 && text.find_first_not_of(text[0]) == text.npos;
    };
    DorvoIO::writeFile(content(0), folder / "file");
    SharedObject::setValue("big", content(0));
    int changed = 0;
    for (int round = 0; round < 30 || (changed == 0 && round < 40); ++round) {
        int slowDisk = std::max(round - 29, 0) * 200'000;  // more time, until one write has come through
        killWhile(std::chrono::microseconds(2000 + round * 777 + slowDisk), [&](int i) {
            DorvoIO::writeFile(content(i), folder / "file");
            SharedObject::setValue("big", content(i));
        });
        std::string file = Files::readText(folder / "file");
        EXPECT_TRUE(isWhole(file)) << "round " << round;
        changed += file != content(0);
        // The next start reads the settings from the disk.
        Value settings = json::parse(Files::readText(folder / "settings/preferences.json"));
        EXPECT_TRUE(isWhole(settings.as<Dictionary>()->get("_big").text())) << "round " << round;
    }
    EXPECT_GT(changed, 0);
}

}  // namespace
}  // namespace dorvo
