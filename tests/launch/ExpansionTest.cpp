// Builds that ship without their large assets: expansions from the content server, and files of the store.
#include <atomic>

#include "LaunchTest.h"
#include "OverheardSDK.h"
#include "base/GameSaveData.h"
#include "engine/data/Checksum.h"
#include "engine/data/Json.h"
#include "engine/object/Collections.h"
#include "launch/GameLoading.h"
#include "launch/Loading.h"
#include "launch/expansion/Loading4.h"
#include "sdk/SDK.h"
#include "update/UpdateVerControl.h"
#include "update/VersionListVO.h"

namespace dorvo::testing {
namespace {

// Launches builds whose large files come apart from the app, either as packages from the test
// server or as files of the phone's store. A test fills the server, describes the package to the
// app with expand(), then packs its build fields and launches; the description has to be there
// before the launch reads it. outcome() gives the edition the game has set or the text of a
// dialog, and answer() presses a button of that dialog. FirstSceneTest adds the native replies and
// the pop-up that stand before the launch proper.
struct ExpansionTest : LaunchTest {
    /// Puts a package with one file on the server, and what the app must know of it into the app.
    void expand(const std::string& name, const std::string& suffix, const packing::PackageForm& form = {}) {
        const Bytes package = packing::package({{"res/" + name + ".txt", noise(100'000)}}, form);
        Files::write(server.what.server + published.patches + "/" + name + ".pkg", package);
        const std::string crc = std::to_string(checksum::crc32(view(package)));
        // The checksum and the byte count are those of the package just written, while pkgSize is
        // fixed at 1536 whatever the content. An empty suffix describes a single package;
        // _obb_main and _obb_patch describe the two of a build with isTwoExp.
        configure("pkgCrc" + suffix + "='" + crc + "' pkgCrcs" + suffix + "='" + crc + "' pkgSize" + suffix +
                  "='1536' pkgByteSize" + suffix + "='" + std::to_string(package.size()) + "'");
    }
    void launchPacked(const std::string& fields) {
        pack(fields);
        launch("android");
    }
    /// An archive whose game is of the edition "expanded".
    Bytes scriptArchive() const {
        // The archive has to be locked with the password of the app that will open it, so the key
        // is read from the published app's own pack configuration. That file must exist before
        // this is called.
        const Value config = json::parse(Files::readText(server.app() + "/resources/PackConfig.data"));
        const Value password = config.as<Dictionary>()->get("fields").as<Dictionary>()->get("Secret_Key");
        packing::NamedFiles scripts = packing::readFolder(contentFolder() + "/scripts", ".lua");
        scripts.push_back({"GameMain.lua", "function GameMain.Start() edition = 'expanded' end"});
        return packing::scriptArchive(scripts, password.text());
    }
};

TEST_F(ExpansionTest, OnePackageIsAskedForFetchedAndOpened) {
    server.what.remote["func_open"] = "101,117";
    publish("first");
    expand("exp", "");
    Files::write(data / "files/exp/0.9.0/exp.pkg", "of an older app");
    launchPacked(R"("n_Pack_Mode": 3)");
    // The outcome is taken before the comparison is put together: the texts are loaded during the
    // launch, and C++ leaves open which argument is evaluated first, so the sum could be built
    // from texts not yet read. The 1.5 is the pkgSize of 1536 divided by 1024.
    const std::string asking = outcome();
    ASSERT_EQ(asking, DorvoLang::s5 + "1.5" + DorvoLang::s6);
    answer("okBtn");
    EXPECT_EQ(outcome(), "first");
    EXPECT_TRUE(UpdateVerControl::checkIsExist("/res/exp.txt"));
    EXPECT_EQ(DorvoCore::clientVersion->exp_crc_checked, 1);
    EXPECT_FALSE(Files::exists(data / "files/exp/0.9.0"));
}

TEST_F(ExpansionTest, TwoPackagesComeInSegmentsAndALineChangeStartsAgain) {
    server.what.remote["func_open"] = "84,117";
    publish("first");
    expand("main", "_obb_main");
    expand("patch", "_obb_patch");
    // The first question for main.pkg gets the slow copy, the second the sound one. At 1000 bytes
    // a second the slow one is still under way when the line is changed, so there is a running
    // transfer to break off.
    HttpAnswer sound = server.http.file(published.patches + "/main.pkg"), trickle = sound;
    trickle.bytesPerSecond = 1000;
    server.http.answerInTurn(published.patches + "/main.pkg", {trickle, sound});
    const std::string inOnePiece = data / "files/exp/1.0.0/main.pkg.tmp";
    // A partial file under the name that a download in one piece uses. The segments must not carry
    // on from its bytes, and it has to be gone once the packages are in place.
    Files::write(inOnePiece, "half of it, from before the server's switch");
    launchPacked(R"("n_Pack_Mode": 3, "isTwoExp": true)");
    ASSERT_TRUE(framesUntil([&] { return asked("main.pkg") == 1; }, 60));
    // The new address is that of the same server, so no second one is needed: what counts is that
    // main.pkg is asked for again and then gets the sound answer.
    Loading::Instance()->changeDomain(addressOf(server.http));
    EXPECT_EQ(outcome(), "first");
    EXPECT_TRUE(UpdateVerControl::checkIsExist("/res/main.txt") && UpdateVerControl::checkIsExist("/res/patch.txt"));
    EXPECT_FALSE(Files::exists(inOnePiece));
}

TEST_F(ExpansionTest, SegmentsThatNeverComeEndInADialogWhichGoesWhenTheyDo) {
    server.what.remote["func_open"] = "84,117";
    publish("first");
    expand("exp", "");
    server.http.answer(published.patches + "/exp.pkg", {.status = 503});
    launchPacked(R"("n_Pack_Mode": 3)");
    ASSERT_TRUE(framesUntil([&] { return asked("exp.pkg") > 0; }, 60));
    skip(32);
    ASSERT_EQ(outcome(), DorvoLang::s8);
    server.http.forgetAnswers();
    // No button is pressed, so the download has to recover by itself. scriptsStarted is awaited
    // rather than outcome(), which would also be content with the dialog that is still open.
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 60));
    EXPECT_EQ(DorvoPopupwinManager::Instance()->getShowPopupTotal(), 0);
}

TEST_F(ExpansionTest, AFailedOneCanBeTriedAgain) {
    publish("first");
    expand("exp", "");
    const std::string path = published.patches + "/exp.pkg";
    HttpAnswer damaged = server.http.file(path);
    // One spot of the body is altered and its length stays as it was, so the size still fits and
    // the checksum has to tell.
    damaged.flipAt = 20;
    for (const HttpAnswer& answered : {HttpAnswer{.status = 503}, damaged}) {
        server.http.answer(path, answered);
        // The first round launches and fails on the status. The second presses the button of that
        // dialog, so the damaged file is met by a retry and not by a fresh launch.
        if (answered.status == 503)
            launchPacked(R"("n_Pack_Mode": 3)");
        else
            answer("okBtn2");
        ASSERT_EQ(outcome(), DorvoLang::s8) << answered.status;
    }
    server.http.forgetAnswers();
    answer("okBtn2");
    EXPECT_EQ(outcome(), "first");
    EXPECT_TRUE(UpdateVerControl::checkIsExist("/res/exp.txt"));
}

TEST_F(ExpansionTest, AFailedWriteOnlyOffersToQuit) {
    publish("first");
    expand("exp", "");
    Files::createFolder(data / "files/exp/1.0.0");
    // /dev/full can be opened, but a write to it fails for want of space, so the failure strikes
    // once the transfer has begun. The folder is made beforehand, since a link can't be created in
    // one that is missing.
    std::filesystem::create_symlink("/dev/full", data / "files/exp/1.0.0/exp.pkg.tmp");
    launchPacked(R"("n_Pack_Mode": 3)");
    ASSERT_EQ(outcome(), DorvoLang::s9);
    // The same button that tries again under the dialog of s8 ends the app under that of s9.
    answer("okBtn2");
    EXPECT_TRUE(World::isQuitting());
}

TEST_F(ExpansionTest, TooLittleRoomIsToldBeforeTheDownload) {
    server.what.remote["func_open"] = "82,117";
    publish("first");
    expand("exp", "");
    phoneSays(R"({"values": {"SDAvailableSize": "0.1"}})");
    launchPacked(R"("n_Pack_Mode": 3)");
    EXPECT_EQ(outcome(), DorvoLang::s311);
    EXPECT_EQ(asked("exp.pkg"), 0);
}

TEST_F(ExpansionTest, ATestBuildWithoutAnAddressForItSaysThatItIsPackedWrong) {
    expand("exp", "");
    std::atomic<bool> isTold = false;
    log::listen([&](const log::Line& line) {
        if (line.message.find("wrong PackConfig") != line.message.npos) isTold = true;
    });
    launchPacked(R"("n_Pack_Mode": 3, "is_Test_Environment": true)");
    EXPECT_EQ(outcome(), DorvoLang::s8);
    EXPECT_TRUE(isTold);
}

TEST_F(ExpansionTest, ItMayBringTheScripts) {
    expand("exp", "", {.scriptArchive = scriptArchive()});
    launchPacked(R"("n_Pack_Mode": 3, "Read_Lua_From_Exp": true)");
    EXPECT_EQ(outcome(), "expanded");
}

TEST_F(ExpansionTest, OneThatCantBeReadIsDeletedByTheDialogsButton) {
    expand("exp", "");
    Files::write(data / "files/exp/1.0.0/exp.pkg", "no package at all");
    launchPacked(R"("n_Pack_Mode": 3)");
    ASSERT_EQ(outcome(), DorvoLang::s9);
    answer("okBtn2");
    EXPECT_TRUE(World::isQuitting());
    EXPECT_FALSE(Files::exists(data / "files/exp"));
}

TEST_F(ExpansionTest, ACheckThrowsAWrongPackageAwayAndAcceptsARightOne) {
    server.what.remote["func_open"] = "101,117";
    publish("first");
    expand("exp", "");
    launchPacked(R"("n_Pack_Mode": 3)");
    // The launch has to stand at its question here, with no download begun. The file is then put
    // in place by hand, and the count of zero requests at the end shows that the launch went on
    // with it.
    ASSERT_NE(outcome(), "first");
    const std::string path = data / "files/exp/1.0.0/exp.pkg";
    Files::write(path, "something else");
    Loading::Instance()->ld4->CheckCrc(path);
    // The check takes some frames. The right package may be copied in only after the wrong one is
    // gone, or the pending deletion could hit the new file.
    EXPECT_TRUE(framesUntil([&] { return !Files::exists(path); }, 30));
    Files::copy(server.what.server + published.patches + "/exp.pkg", path);
    Loading::Instance()->ld4->CheckCrc(path);
    EXPECT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 60));
    EXPECT_EQ(asked("exp.pkg"), 0);
}

TEST_F(ExpansionTest, ItsDownloadIsReported) {
    server.what.remote = {{"func_open", "84,117"}, {"report_start", "1"}, {"report_patch", "1"}};
    publish("first");
    expand("exp", "");
    launchPacked(R"("n_Pack_Mode": 3)");
    const OverheardSDK& sdk = OverheardSDK::install();
    ASSERT_EQ(outcome(), "first");
    EXPECT_NE(sdk.all("collectGameStart", "eventId").find("80 81 86 100 "), std::string::npos);
    EXPECT_EQ(sdk.all("collectGameDownload", "processState"), "1 5 3");
    EXPECT_EQ(sdk.all("collectGameDownload", "eventType"), "2 2 2");
    EXPECT_EQ(sdk.all("doAppflyerTrackSelfDefine", "selfEventName"), "update_exp_start update_exp_end");
}

TEST(ExpansionLabelTest, EachRegionHasItsForm) {
    DorvoLang::s7 = "Get", DorvoLang::s703 = "in ", DorvoLang::s700 = "ages", DorvoLang::s701 = "m",
    DorvoLang::s702 = "s";
    struct {
        const char* region;
        std::int32_t speed;
        // An empty value stands for a time that isn't known: in the cases below KVRT_tw_tw leaves
        // its place blank, and KVRT_ja_jp gives no label. 3600 seconds are still counted, as
        // 60m0s, while 3601 become the text of s700.
        Value left;
        const char* label;
    } cases[] = {
        {"KVRT_tw_tw", 0, {}, "Get...(exp.pkg)  25%"},
        {"KVRT_tw_tw", 9, {}, "Get...(exp.pkg)  / 25% / "},
        {"KVRT_tw_tw", 9, 3600, "Get...(exp.pkg)  / 25% / in 60m0s"},
        {"KVRT_kr_kr", 9, 59, "Get...(exp.pkg)  / 25% / 9k/s"},
        {"KVRT_vn_vn", 9, 59, "Get...(2MB)  / 9 k/s/ in 59s"},
        {"KVRT_ja_jp", 9, 3601, "Get...   in ages"},
        {"KVRT_ja_jp", 9, {}, "none"},
    };
    for (auto& one : cases) {
        Ref<DorvoEvent> progress = create<DorvoEvent>("", one.speed);
        // A quarter becomes 25%, and the size of 2560 divided by 1024 is 2.5, which the label cuts
        // to 2MB.
        progress->data3 = 0.25f, progress->data5 = 2560, progress->data6 = one.left;
        EXPECT_EQ(Loading_base::progressLabel(one.region, "exp.pkg", *progress).value_or("none"), one.label);
    }
}

// The first scene -----------------------------------------------------------------------------------------------------

struct FirstSceneTest : ExpansionTest {
    /// What the native side answers to the next check of the store's files: a line for each percentage.
    void storeSays(const std::vector<std::string>& percentages) {
        // The objects are joined by commas into one array, so "50" and "100" make two replies, and
        // an empty list makes [], a native side that says nothing. The percentage goes in as text,
        // which lets a test send "100%" as well as "100".
        std::string lines;
        for (const std::string& percent : percentages)
            lines += (lines.empty() ? "" : ",") +
                     (R"({"code": "100", "msg": "No Wi-Fi", "obj": {"speed": "7.9", "percent": ")" + percent + "\"}}");
        phoneSays(R"({"values": {"ObbPath": ")" + data / "main.obb" + R"(", "ObbPatchPath": ")" + data / "patch.obb" +
                  R"("}, "replies": {"doCheckObb": [)" + lines + "]}}");
    }
    void launchFromStore() { launchPacked(R"("n_Pack_Mode": 2)"); }

    static const SceneObject& part(const std::string& name) {
        // Follows GameLoading::instance without a check, so the first scene must be there: tests
        // run some frames after the launch before they use this or the helpers built on it.
        return GameLoading::instance->transform().find("obbdownloadPopWin/" + name)->sceneObject();
    }
    static std::string said() { return part("txtinfo").get<Text>()->text(); }
    static bool offers(const std::string& button) { return part(button).isActiveInHierarchy(); }
    static void checkAgain() {
        const Vector2 point = Vector2(320, 568) + part("btnMin2").rectTransform()->anchoredPosition();
        Input::fingerDown(1, point);
        // A frame has to pass with the finger down, or the press and the release would fall
        // together. The release is handled in the frames that the caller runs next.
        World::frame();
        Input::fingerUp(1, point);
    }
};

TEST_F(FirstSceneTest, ThePlayerMayTakeTheirTimeOverThePermissions) {
    phoneSays(R"({"values": {"HasRequisiteSelfPermissions": "1"}, "replies": {"doCheckRequisitePermissions": []}})");
    launch("android");
    skip(120);
    ASSERT_TRUE(GameLoading::instance);
    // The empty reply list has left the question open all this time; the consent is now delivered
    // by hand.
    SDK::instance->proxyToGame(R"({"eventName": "doCheckRequisitePermissions", "eventData": {"code": "100"}})");
    EXPECT_EQ(outcome(), "first");
}

TEST_F(FirstSceneTest, RefusedPermissionsEndTheApp) {
    phoneSays(R"({"values": {"HasRequisiteSelfPermissions": "1"},
                  "replies": {"doCheckRequisitePermissions": {"code": "101"}}})");
    launch("android");
    EXPECT_TRUE(framesUntil([] { return World::isQuitting(); }, 30));
}

TEST_F(FirstSceneTest, ItWaitsForTheStoresFiles) {
    Files::write(data / "main.obb", packing::package({{"res/store.txt", "from the store"}}));
    storeSays({"-16"});
    launchFromStore();
    runFor(0.1);
    ASSERT_TRUE(offers("btnMin2"));
    EXPECT_FALSE(offers("btnMin"));
    EXPECT_EQ(said(), "No Wi-Fi");
    storeSays({"100%"});
    checkAgain();
    EXPECT_EQ(outcome(), "first");
    EXPECT_TRUE(UpdateVerControl::checkIsExist("/res/store.txt"));
}

TEST_F(FirstSceneTest, WhoThePlayerIsOutlastsTheWaitForTheStoresFiles) {
    server.script("GameMain", R"(function GameMain.Start(main)
        GameSaveData.sharedObject_put("pet", "cat")
        GameSaveData.save2("4711", true, true)
        main:quitGame()
    end)");
    server.publish();
    Files::write(data / "main.obb", packing::package({{"res/store.txt", "from the store"}}));
    storeSays({"50", "100"});
    pack(R"("n_Pack_Mode": 2)");
    // A process of its own plays once and saves the player. What the launch afterwards knows must
    // then have come from the data folder and not from the memory of this process.
    runProgram({"--headless", "--frames", "1800", "--content", server.app(), "--data", data.path(), "--platform",
                "android", "--sdk", data / "sdk.json"});
    launch("android");
    // It stops as soon as Loading exists, since GameMain puts the same values when it starts and
    // would hide a loss.
    ASSERT_TRUE(framesUntil([] { return Loading::Instance() != nullptr; }, 60));
    runFor(0);
    EXPECT_EQ(GameSaveData::uid, "4711");
    EXPECT_EQ(GameSaveData::sharedObject_get("pet"), "cat");
}

TEST_F(FirstSceneTest, TheStoresPopUpFitsATallPhone) {
    storeSays({"-16"});
    launchFromStore();
    Screen::setSize(360, 840);
    runFor(0.1);
    const Ref<RectTransform> popup = SceneObject::find("UI Root/obbdownloadPopWin")->rectTransform();
    EXPECT_LT(popup->rect().width, SceneObject::find("UI Root")->rectTransform()->rect().width);
}

TEST_F(FirstSceneTest, AStoreThatFallsSilentCanBeAskedAgain) {
    storeSays({});
    launchFromStore();
    for (const char* silence : {"from the start", "after a line"}) {
        // 5 and 27 seconds make 32: the button is still hidden after the first stretch and offered
        // after the second. The second round begins right after a line has come, so the hidden
        // button there shows that a line starts the waiting anew.
        skip(5);
        EXPECT_FALSE(offers("btnMin2")) << silence;
        skip(27);
        ASSERT_TRUE(offers("btnMin2")) << silence;
        // If the text were empty, the comparison below would also hold for a label that shows
        // nothing.
        EXPECT_NE(DorvoLang::s1, "");
        EXPECT_EQ(said(), DorvoLang::s1);
        storeSays({"40"});
        checkAgain();
        runFor(0);
        EXPECT_EQ(said(), "downloading ... 7k/s");
    }
}

TEST_F(FirstSceneTest, ADamagedFileOfTheStoreIsFetchedAnewWithItsScripts) {
    const Bytes sound = packing::package({{"res/store.txt", noise(1000)}}, {.scriptArchive = scriptArchive()});
    Files::write(data / "patch.obb", view(sound).substr(0, sound.size() - 10));
    storeSays({"100", "100"});
    launchPacked(R"("n_Pack_Mode": 2, "Read_Lua_From_Obb": true)");
    runFor(0.1);
    ASSERT_TRUE(GameLoading::instance && offers("btnMin2") && offers("btnCancel"));
    EXPECT_EQ(said(), DorvoLang::s8);
    EXPECT_FALSE(Files::exists(data / "patch.obb"));
    Files::write(data / "patch.obb", sound);
    checkAgain();
    EXPECT_EQ(outcome(), "expanded");
    EXPECT_TRUE(UpdateVerControl::checkIsExist("/res/store.txt"));
}

}  // namespace
}  // namespace dorvo::testing
