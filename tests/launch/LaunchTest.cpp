// The launch of a Windows player in the test's own process, with a server that can be made to misbehave.
#include <gtest/gtest.h>

#include <algorithm>

#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "config/PackConfig.h"
#include "engine/data/Checksum.h"
#include "engine/data/Json.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/object/Collections.h"
#include "engine/object/Text.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/NativeSide.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"
#include "engine/ui/Text.h"
#include "host/Start.h"
#include "launch/GameLoading.h"
#include "launch/Loading.h"
#include "launch/UILoading.h"
#include "launch/expansion/Loading4.h"
#include "script/LuaScriptMgr.h"
#include "services/DorvoLuaIO.h"
#include "support/ContentServer.h"
#include "support/Frames.h"
#include "support/Program.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"
#include "update/UpdateVerControl.h"
#include "update/VersionListVO.h"

namespace dorvo::testing {
namespace {

const HttpAnswer loginPage{"<html>Welcome to our hotel</html>"};

struct LaunchTest : ::testing::Test {
    LaunchTest() { publish("first"); }
    ~LaunchTest() override {
        Platform::current = Platform::Kind::windowsPlayer;  // a phone would end the process
        World::callQuitHooks();
        Worker::joinAll(5);
    }

    /// The game's only script says which edition it is.
    void write(const std::string& edition) {
        server.script("GameMain", "function GameMain.Start() edition = '" + edition + "' end");
    }
    void publish(const std::string& edition) {
        write(edition);
        published = server.publish();
    }
    /// The same in a package, which the app must fetch.
    void patch(const std::string& edition) {
        write(edition);
        published = server.publishPatch();
    }
    /// An earlier run of the app, until its scripts had started.
    void installAndPlay() {
        server.script("GameMain", "function GameMain.Start(main) main:quitGame() end");
        published = server.publishPatch();
        runProgram({"--headless", "--frames", "1800", "--content", server.app(), "--data", data.path()});
    }
    void launch(const std::string& platform = "windows") {
        log::setPrinting(false);
        start(Options::read({"--content", server.app(), "--data", data.path(), "--platform", platform}));
        Screen::setSize(640, 1136);
    }
    void phoneSays(const std::string& json) {
        Files::write(data / "sdk.json", json);
        NativeSide::load(data / "sdk.json");
    }

    static Ref<DorvoPopupwin> dialog() { return DorvoPopupwinManager::Instance()->getMaxConfirmPopId(); }
    static std::string textAt(const SceneObject& object, const std::string& name) {
        for (const Ref<Text>& text : object.getBelow<Text>(false))
            if (text->sceneObject().name() == name) return text->text();
        return "";
    }
    /// Runs until the game has started or a dialog waits. Answers the edition or the dialog's text.
    static std::string outcome() {
        auto words = [] { return DorvoCore::uiRoot && dialog() ? textAt(dialog()->sceneObject(), "txt") : ""; };
        if (!framesUntil([&] { return DorvoEngConfig::scriptsStarted || !words().empty(); }, 60)) return "nothing";
        if (!words().empty()) return words();
        return LuaScriptMgr::Instance->getLuaState()->run("return tostring(edition)", "=test").text();
    }
    static void runFor(double seconds) {
        const double end = Clock::realTime() + seconds;
        const std::int64_t lastFrame = Clock::frame() + 12;
        framesUntil([&] { return Clock::realTime() > end && Clock::frame() > lastFrame; }, 60);
    }
    /// With a finger, once the widget has come to rest.
    static void tap(const SceneObject& object, const std::string& name) {
        runFor(0.5);
        for (const Ref<RectTransform>& place : object.getBelow<RectTransform>(false)) {
            if (place->sceneObject().name() != name) continue;
            const Vector2 point(DorvoCore::uiCamera->worldToScreen(place->position()));
            Input::fingerDown(1, point);
            World::frame();
            Input::fingerUp(1, point);
            return World::frame();
        }
        ADD_FAILURE() << "there is no " << name;
    }
    static void answer(const std::string& button) {
        Ref<DorvoPopupwin> asking = dialog();
        tap(asking->sceneObject(), button);
        EXPECT_TRUE(framesUntil([&] { return !asking || World::isQuitting(); }, 30));
    }
    /// Lets the time-outs of so many seconds run out.
    static void skip(int seconds) {
        Clock::setStep(1);
        while (seconds-- > 0) World::frame();
        Clock::setStep(0);
    }
    std::size_t asked(const std::string& ending, const HttpServer* other = nullptr) const {
        return std::ranges::count_if((other ? *other : server.http).questions(),
                                     [&](const HttpQuestion& one) { return one.path.ends_with(ending); });
    }
    static std::string addressOf(const HttpServer& one) { return "127.0.0.1:" + std::to_string(one.port()); }
    /// Some attributes more in the app's configuration.
    void configure(const std::string& attributes) {
        const std::string path = server.app() + "/resources/config/AppConfig.xml";
        Files::write(path, text::replace(Files::readText(path), "<AppConfig ", "<AppConfig " + attributes + " "));
    }

    ContentServer server;
    packing::Publication::Outcome published;
    TemporaryFolder data;
};

// The configuration ---------------------------------------------------------------------------------------------------

TEST_F(LaunchTest, AFastMirrorBehindALoginPageDoesntBeatASlowGoodOne) {
    HttpServer hotel;
    server.what.address = addressOf(hotel) + "," + addressOf(server.http);
    publish("first");
    hotel.answer(published.clientConf, loginPage);
    HttpAnswer slow = server.http.file(published.clientConf);
    slow.delay = 0.5;
    server.http.answer(published.clientConf, slow);
    launch();
    EXPECT_EQ(outcome(), "first");
    EXPECT_EQ(DorvoServices::clientConfURL, "http://" + addressOf(server.http));
    EXPECT_EQ(asked("clientConf.json"), 1);
}

TEST_F(LaunchTest, HalfReadAnswersAreRepeatedThriceAndThenThePlayerMayTryAgain) {
    server.http.answer(published.clientConf, {R"({"app_version": "1.0.0", "toolbar_type": "none"})"});
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s1);
    EXPECT_EQ(asked("clientConf.json"), 4);
    server.http.forgetAnswers();
    answer("okBtn");
    EXPECT_EQ(outcome(), "first");
}

TEST_F(LaunchTest, AnAnswerThatComesDuringTheDialogClosesIt) {
    HttpAnswer slow = server.http.file(published.clientConf);
    slow.delay = 3;
    server.http.answer(published.clientConf, slow);
    launch();
    ASSERT_TRUE(framesUntil([&] { return asked("clientConf.json") == 1; }, 60));
    skip(16);
    EXPECT_EQ(DorvoPopupwinManager::Instance()->getShowPopupTotal(), 1);
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 60));
    EXPECT_EQ(DorvoPopupwinManager::Instance()->getShowPopupTotal(), 0);
}

TEST_F(LaunchTest, AnAppThatCantBeReadEndsInADialogAfterThreeRestarts) {
    Files::write(server.app() + "/resources/config/AppConfig.xml", "<AppConfig");
    launch();
    Clock::setStep(0.25);
    ASSERT_EQ(outcome(), DorvoLang::s1);
    answer("noBtn");
    EXPECT_TRUE(World::isQuitting());
}

TEST_F(LaunchTest, TheCacheOfAnotherAppVersionIsEmptied) {
    installAndPlay();
    server.what.version = "1.0.1";
    phoneSays(R"({"values": {"VersionName": "1.0.1"}})");
    publish("second");
    launch();
    EXPECT_EQ(outcome(), "second");
    EXPECT_FALSE(Files::exists(data / "files/update/1.0.0"));
}

TEST_F(LaunchTest, AnSDKThatFailsCanBeTriedAgain) {
    phoneSays(R"({"replies": {"doInit": {"code": "101", "msg": "no network"}}})");
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s1);
    phoneSays(R"({"replies": {"doInit": {"code": "100", "msg": "", "obj": {"omCode": ""}}}})");
    answer("okBtn");
    EXPECT_EQ(outcome(), "first");
}

TEST_F(LaunchTest, AFailedTrackingQuestionAndADelayedSDKBothLeadOn) {
    server.what.remote = {{"applyidfa_status", "1"}, {"sh_version_list", "1.0.0"}, {"func_open", "117,1001"}};
    publish("first");
    phoneSays(R"({"replies": {"doReqATTPermissions": {"code": "101", "msg": ""}, "doInit": []}})");
    launch("iphone");
    EXPECT_EQ(outcome(), "first");
}

TEST_F(LaunchTest, TooOldAnAppIsSentToTheStore) {
    server.what.remote = {{"app_version", "1.0.1"}, {"update_type", "1"}};
    publish("first");
    launch();
    const std::string said = outcome();  // the texts are read on the way
    EXPECT_EQ(said, DorvoLang::s11 + ",1.0.1");
    EXPECT_EQ(asked("Patches.json"), 0);
}

// The lists -----------------------------------------------------------------------------------------------------------

TEST_F(LaunchTest, AServersErrorTextIsNoPatchListAndDeletesNothing) {
    installAndPlay();
    patch("second");
    server.http.answer(published.patches + "/Patches.json", {R"({"error": "busy"})"});
    const std::size_t before = asked("Patches.json");
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s13);
    EXPECT_EQ(asked("Patches.json"), before + 2);
    EXPECT_TRUE(Files::exists(data / "files/update/1.0.0/0_1.pkg"));
    server.http.forgetAnswers();
    answer("okBtn");
    EXPECT_EQ(outcome(), "second");
}

TEST_F(LaunchTest, AListWithASizeThatIsNoNumberIsAFailedRequest) {
    publish("second");
    server.http.answer(published.patches + "/Patches.json",
                       {R"({"MaxVersion": "1", "Patch": [{"Name": "0_1.pkg", "Size": "94 KB", "Crc": "1"}]})"});
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s13);
    server.http.forgetAnswers();
    answer("okBtn");
    EXPECT_EQ(outcome(), "second");
}

TEST_F(LaunchTest, AHugeHighestNumberDoesntFreezeTheLaunch) {
    installAndPlay();
    publish("second");
    const std::string list = server.what.server + published.patches + "/Patches.json";
    Files::write(list, text::replace(Files::readText(list), R"("MaxVersion":"2")", R"("MaxVersion":"2147483647")"));
    launch();
    EXPECT_EQ(outcome(), DorvoLang::s15);  // the series doesn't lead up to it
}

TEST_F(LaunchTest, TheServerListIsTriedSixTimesAndHoldsNothingUp) {
    const std::string list = "/version/KVRT_tw_tw/client/main/1/server_list";
    server.http.answer(list + ".zip", loginPage);
    server.http.answer(list + ".json", loginPage);
    launch();
    EXPECT_EQ(outcome(), "first");
    ASSERT_TRUE(framesUntil([] { return DorvoLuaIO::loadServerListError == 3; }, 60));
    EXPECT_EQ(asked("server_list.zip"), 4);
    EXPECT_EQ(asked("server_list.json"), 2);
    EXPECT_EQ(DorvoServices::serverListStr, "");
}

TEST_F(LaunchTest, ListsThatHaventChangedComeFromTheCache) {
    installAndPlay();
    const std::size_t before = server.http.questions().size();
    launch();
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 60));
    EXPECT_NE(DorvoServices::serverListStr.find("servers"), std::string::npos);
    EXPECT_EQ(server.http.questions().size(), before + 1);
}

// The packages --------------------------------------------------------------------------------------------------------

TEST_F(LaunchTest, ADamagedDownloadIsOfferedAgain) {
    patch("second");
    HttpAnswer damaged = server.http.file(published.patches + "/0_1.pkg");
    damaged.flipAt = 20;
    server.http.answer(published.patches + "/0_1.pkg", damaged);
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s8);
    server.http.forgetAnswers();
    answer("okBtn2");
    EXPECT_EQ(outcome(), "second");
}

TEST_F(LaunchTest, AWholePackageMovesOnFromADeadLineByItself) {
    HttpServer dead;
    server.what.remote["cdn_list"] = "A$" + addressOf(dead) + ",B$" + addressOf(server.http);
    patch("second");
    launch();
    EXPECT_EQ(outcome(), "second");
    EXPECT_GT(asked("0_1.pkg", &dead), 0);
}

TEST_F(LaunchTest, ThePlayerLeavesASlowLineAndOpeningThePanelRestartsNothing) {
    HttpServer slow;
    server.what.remote["cdn_list"] = "North$" + addressOf(slow) + ",South$" + addressOf(server.http);
    server.resource("big.txt", noise(400'000));
    patch("second");
    HttpAnswer trickle = server.http.file(published.patches + "/0_1.pkg");
    trickle.bytesPerSecond = 4000;
    slow.answer(published.patches + "/0_1.pkg", trickle);
    launch();
    ASSERT_TRUE(framesUntil([&] { return asked("0_1.pkg", &slow) == 2; }, 60));  // for its length, then for itself
    const SceneObject& screen = UILoading::shown()->sceneObject();
    tap(screen, "btnXianLu");
    runFor(0.3);
    EXPECT_EQ(asked("0_1.pkg", &slow), 2);
    EXPECT_EQ(screen.transform().find("panelXianLu/cg/cb2/Label")->sceneObject().get<Text>()->text(), "South");
    EXPECT_FALSE(screen.transform().find("panelXianLu/cg/cb3")->sceneObject().isActive());
    tap(screen, "cb2");
    EXPECT_EQ(outcome(), "second");
    EXPECT_GT(asked("0_1.pkg"), 0);
}

TEST_F(LaunchTest, ADamagedCacheIsEmptiedByTheDialogsButton) {
    installAndPlay();
    Files::append(data / "files/update/1.0.0/0_1.pkg", "more");
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s15);
    answer("okBtn2");
    EXPECT_TRUE(World::isQuitting());
    for (const char* name : {"config", "update", "lua.zip", "Patches.json"})
        EXPECT_FALSE(Files::exists(data / "files/" + name)) << name;
}

TEST_F(LaunchTest, AnArchiveThatCantBeOpenedIsSaidSo) {
    Files::write(server.app() + "/lua/lua.zip", "no archive");
    launch();
    EXPECT_EQ(outcome(), DorvoLang::s10);
}

TEST_F(LaunchTest, AVersionFolderWithoutPackagesDoesntHang) {
    server.what.remote["func_open"] = "117";
    publish("first");
    Files::write(server.what.server + published.patches + "/Patches.json", R"({"MaxVersion": "-1", "Patch": []})");
    launch();
    ASSERT_TRUE(framesUntil([&] { return Files::exists(data / "files/lua.zip"); }, 60));
    Files::createFolder(data / "files/update/1.0.0");
    EXPECT_EQ(outcome(), "first");
}

TEST_F(LaunchTest, AFullPhoneIsToldBeforeTheDownload) {
    server.what.remote["func_open"] = "82,117";
    patch("second");
    phoneSays(R"({"values": {"SDAvailableSize": "0.1"}})");
    launch("android");
    ASSERT_TRUE(framesUntil([] { return DorvoCore::uiRoot && dialog(); }, 60));
    runFor(0.2);
    EXPECT_EQ(outcome(), DorvoLang::s311);
    EXPECT_EQ(asked(".pkg"), 0);
}

TEST_F(LaunchTest, OffWiFiALargeDownloadWaitsForThePlayer) {
    server.resource("big.txt", noise(11 << 20));
    patch("second");
    launch();
    DeviceFacts::set("network", "carrier");
    const std::string question = outcome();
    ASSERT_TRUE(question.starts_with(DorvoLang::s5 + "11")) << question;
    EXPECT_EQ(asked(".pkg"), 0);
    answer("okBtn");
    EXPECT_EQ(outcome(), "second");
}

TEST_F(LaunchTest, APhoneOfARegionHasTheCommonDialog) {
    server.script("GameMain", R"(function GameMain.Start(main)
        DorvoLuaIO.setResV("cn/")
        local question = DorvoConfirmWinData.New()
        question.info = "Sure?"
        main:openPopupwin(question)
    end)");
    server.publish();
    launch("android");
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted && dialog(); }, 60));
    EXPECT_EQ(outcome(), "Sure?");
}

// Expansions ----------------------------------------------------------------------------------------------------------

struct ExpansionTest : LaunchTest {
    /// Puts a package with one file on the server, and what the app must know of it into the app.
    void expand(const std::string& name, const std::string& suffix, const packing::PackageForm& form = {}) {
        const Bytes package = packing::package({{"res/" + name + ".txt", noise(100'000)}}, form);
        Files::write(server.what.server + published.patches + "/" + name + ".pkg", package);
        const std::string crc = std::to_string(checksum::crc32(view(package)));
        configure("pkgCrc" + suffix + "='" + crc + "' pkgCrcs" + suffix + "='" + crc + "' pkgSize" + suffix +
                  "='1536' pkgByteSize" + suffix + "='" + std::to_string(package.size()) + "'");
    }
    void launchPacked(const std::string& fields) {
        const std::string path = server.app() + "/resources/PackConfig.data";
        Files::write(path, text::replace(Files::readText(path), "\"Product_Name\"", fields + ", \"Product_Name\""));
        launch("android");
    }
};

TEST_F(ExpansionTest, OnePackageIsAskedForFetchedAndOpened) {
    server.what.remote["func_open"] = "101,117";
    publish("first");
    expand("exp", "");
    Files::write(data / "files/exp/0.9.0/exp.pkg", "of an older app");
    launchPacked(R"("n_Pack_Mode": 3)");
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
    HttpAnswer sound = server.http.file(published.patches + "/main.pkg"), trickle = sound;
    trickle.bytesPerSecond = 1000;
    server.http.answerInTurn(published.patches + "/main.pkg", {trickle, sound});
    launchPacked(R"("n_Pack_Mode": 3, "isTwoExp": true)");
    ASSERT_TRUE(framesUntil([&] { return asked("main.pkg") == 1; }, 60));
    Loading::Instance()->changeDomain(addressOf(server.http));
    EXPECT_EQ(outcome(), "first");
    EXPECT_TRUE(UpdateVerControl::checkIsExist("/res/main.txt") && UpdateVerControl::checkIsExist("/res/patch.txt"));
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
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 60));
    EXPECT_EQ(DorvoPopupwinManager::Instance()->getShowPopupTotal(), 0);
}

TEST_F(ExpansionTest, ItMayBringTheScripts) {
    const Value pack = json::parse(Files::readText(server.app() + "/resources/PackConfig.data"));
    const std::string password = pack.as<Dictionary>()->get("fields").as<Dictionary>()->get("Secret_Key").text();
    packing::NamedFiles scripts = packing::readFolder(contentFolder() + "/scripts", ".lua");
    scripts.push_back({"GameMain.lua", "function GameMain.Start() edition = 'expanded' end"});
    expand("exp", "", {.scriptArchive = packing::scriptArchive(scripts, password)});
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
    ASSERT_NE(outcome(), "first");
    const std::string path = data / "files/exp/1.0.0/exp.pkg";
    Files::write(path, "something else");
    Loading::Instance()->ld4->CheckCrc(path);
    EXPECT_TRUE(framesUntil([&] { return !Files::exists(path); }, 30));
    Files::copy(server.what.server + published.patches + "/exp.pkg", path);
    Loading::Instance()->ld4->CheckCrc(path);
    EXPECT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 60));
    EXPECT_EQ(asked("exp.pkg"), 0);
}

TEST_F(ExpansionTest, TheFirstSceneWaitsForTheStoresFiles) {
    Files::write(data / "main.obb", packing::package({{"res/store.txt", "from the store"}}));
    phoneSays(R"({"values": {"HasRequisiteSelfPermissions": "1", "ObbPath": ")" + data / "main.obb" + R"("},
        "replies": {"doCheckObb": {"code": "100", "msg": "No Wi-Fi", "obj": {"totalSize": "9", "currentSize": "0",
                    "speed": "0", "percent": "-16", "status": "0", "code": "0"}}}})");
    launchPacked(R"("n_Pack_Mode": 2)");
    runFor(0.1);
    const Ref<SceneObject> popup = SceneObject::find("UI Root/obbdownloadPopWin");
    const Ref<SceneObject> again(&popup->transform().find("btnMin2")->sceneObject());
    ASSERT_TRUE(again->isActiveInHierarchy());
    EXPECT_FALSE(popup->transform().find("btnMin")->sceneObject().isActive());
    phoneSays(R"({"replies": {"doCheckObb": {"code": "100", "msg": "", "obj": {"totalSize": "9", "currentSize": "9",
                  "speed": "0", "percent": "100%", "status": "0", "code": "0"}}}})");
    const Vector2 point = Vector2(320, 568) + again->rectTransform()->anchoredPosition();
    Input::fingerDown(1, point);
    World::frame();
    Input::fingerUp(1, point);
    EXPECT_EQ(outcome(), "first");
    EXPECT_TRUE(UpdateVerControl::checkIsExist("/res/store.txt"));
}

TEST_F(ExpansionTest, AStoreThatNeverAnswersCanBeAskedAgain) {
    phoneSays(R"({"replies": {"doCheckObb": []}})");
    launchPacked(R"("n_Pack_Mode": 2)");
    skip(5);
    const Transform& root = GameLoading::instance->transform();
    const SceneObject& again = root.find("obbdownloadPopWin/btnMin2")->sceneObject();
    EXPECT_FALSE(again.isActiveInHierarchy());
    skip(27);
    EXPECT_TRUE(again.isActiveInHierarchy());
    EXPECT_NE(DorvoLang::s1, "");
    EXPECT_EQ(textAt(root.sceneObject(), "txtinfo"), DorvoLang::s1);
}

TEST(ExpansionLabelTest, EachRegionHasItsForm) {
    DorvoLang::s7 = "Get", DorvoLang::s703 = "in ", DorvoLang::s700 = "ages", DorvoLang::s701 = "m",
    DorvoLang::s702 = "s";
    struct {
        const char* region;
        std::int32_t speed;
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
        progress->data3 = 0.25f, progress->data5 = 2560, progress->data6 = one.left;
        EXPECT_EQ(Loading_base::progressLabel(one.region, "exp.pkg", *progress).value_or("none"), one.label);
    }
}

}  // namespace
}  // namespace dorvo::testing
