// The configuration, the lists and the patch packages.
#include "LaunchTest.h"

#include <atomic>
#include <future>
#include <regex>

#include "OverheardSDK.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "engine/data/Json.h"
#include "engine/data/Zip.h"
#include "engine/object/Collections.h"
#include "engine/platform/DeviceFacts.h"
#include "launch/GameLoading.h"
#include "launch/UILoading.h"
#include "services/DorvoLuaIO.h"
#include "support/Errors.h"
#include "update/download/UpdateManager.h"

namespace dorvo::testing {
namespace {

// The configuration ---------------------------------------------------------------------------------------------------

TEST_F(LaunchTest, AFastMirrorBehindALoginPageDoesntBeatASlowGoodOne) {
    HttpServer hotel;
    // The hotel comes first in the list and answers at once, while the good server is held back by
    // half a second; the login page must lose nevertheless. The address belongs to what is
    // published, so it is set before publish().
    server.what.address = addressOf(hotel) + "," + addressOf(server.http);
    publish("first");
    hotel.answer(published.clientConf, loginPage);
    HttpAnswer slow = server.http.file(published.clientConf);
    slow.delay = 0.5;
    server.http.answer(published.clientConf, slow);
    launch();
    EXPECT_EQ(outcome(), "first");
    EXPECT_EQ(DorvoServices::clientConfURL, "https://" + addressOf(server.http));
    EXPECT_EQ(asked("clientConf.json"), 1);
}

TEST_F(LaunchTest, ThePercentComesToRestWhereTheBarDoes) {
    server.http.answer(published.clientConf, {.delay = 20});
    launch();
    // Gives an empty text until the loading screen exists, so it can be polled from the first
    // frame on.
    auto label = [] { return UILoading::shown() ? textAt(UILoading::shown()->sceneObject(), "txt1") : ""; };
    EXPECT_TRUE(framesUntil([&] { return label() == "Loading 10%"; }, 14)) << label();
}

TEST_F(LaunchTest, UnreadableAnswersAreRepeatedThriceAndThenThePlayerMayTryAgain) {
    // Valid JSON whose toolbar_type is no number, so a successful parse alone doesn't make it a
    // usable configuration.
    const HttpAnswer halfRead{R"({"app_version": "1.0.0", "toolbar_type": "none"})"};
    // One request and three repeats use up the four answers: half readable, a login page, an empty
    // body, half readable. The last one goes on being given after that, so the answers have to be
    // forgotten before the player tries again.
    server.http.answerInTurn(published.clientConf, {halfRead, loginPage, {""}, halfRead});
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s1);
    EXPECT_EQ(asked("clientConf.json"), 4);
    server.http.forgetAnswers();
    answer("okBtn");
    EXPECT_EQ(outcome(), "first");
}

TEST_F(LaunchTest, AnAnswerThatComesDuringTheDialogClosesIt) {
    std::promise<void> goAhead;
    // The true answer is copied before this handler takes its place. The handler waits on the
    // server's side until goAhead is set; its future is shared, since the handler may be copied
    // and called more than once. If an assertion ends the test early, the destroyed promise ends
    // the waiting too.
    server.http.answer(published.clientConf, [held = server.http.file(published.clientConf),
                                              allowed = goAhead.get_future().share()](const HttpQuestion&) {
        allowed.wait();
        return held;
    });
    launch();
    ASSERT_TRUE(framesUntil([&] { return asked("clientConf.json") == 1; }, 60));
    skip(16);
    ASSERT_EQ(outcome(), DorvoLang::s1);
    goAhead.set_value();
    // No button is pressed: the late answer itself has to lead on and close the dialog. outcome()
    // would be content with the open one.
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 60));
    EXPECT_EQ(DorvoPopupwinManager::Instance()->getShowPopupTotal(), 0);
}

TEST_F(LaunchTest, AnAppThatCantBeReadEndsInADialogAfterThreeRestarts) {
    const std::string path = server.app() + "/resources/config/AppConfig.xml", sound = Files::readText(path);
    Files::write(path, "<AppConfig");
    launch();
    Clock::setStep(0.25);
    ASSERT_EQ(outcome(), DorvoLang::s1);
    // The file is still unreadable, so trying again has to come back to the same dialog. The other
    // button then ends the app.
    answer("okBtn");
    ASSERT_EQ(outcome(), DorvoLang::s1);
    answer("noBtn");
    EXPECT_TRUE(World::isQuitting());
}

TEST_F(LaunchTest, TheCacheOfAnotherAppVersionIsEmptied) {
    installAndPlay();
    // The app is replaced by a newer one while the data folder keeps what 1.0.0 has cached, as
    // with an update on a player's device.
    server.what.version = "1.0.1";
    publish("second");
    launch();
    EXPECT_EQ(outcome(), "second");
    EXPECT_FALSE(Files::exists(data / "files/update/1.0.0"));
}

struct Spoilt {
    const char* name;
    std::vector<const char*> files;
    bool isFolder;
    friend void PrintTo(const Spoilt& one, std::ostream* out) { *out << one.name; }
};
struct UnreadableCacheTest : LaunchTest, ::testing::WithParamInterface<Spoilt> {};

TEST_P(UnreadableCacheTest, ItIsFetchedAnewWithoutAQuestion) {
    installAndPlay();
    for (const char* name : GetParam().files) {
        const std::string path = data / "files/" + name;
        // The old file has to go first, since neither a link nor a folder can take its name while
        // it exists. The folder gets another inside it, so that removing it like a file or an
        // empty folder fails.
        Files::remove(path);
        // Reading the start of a process's memory is an I/O error, as it is with a worn storage.
        GetParam().isFolder ? Files::createFolder(path + "/within")
                            : std::filesystem::create_symlink("/proc/self/mem", path);
    }
    launch();
    // It ends on a dialog as well, so that a failure shows at once and not when the time has run
    // out.
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted || dialog(); }, 60));
    EXPECT_FALSE(dialog());
    // 2 means that the server list has been read; with 3 the launch has given up on it.
    EXPECT_TRUE(framesUntil([] { return DorvoLuaIO::loadServerListError == 2; }, 60));
    for (const char* name : GetParam().files) EXPECT_GT(Files::readText(data / "files/" + name).size(), 0) << name;
}

INSTANTIATE_TEST_SUITE_P(
    With, UnreadableCacheTest,
    ::testing::Values(Spoilt{"a worn configuration", {"config/AppConfig.xml"}, false},
                      Spoilt{"worn lists", {"Patches.json", "server_list.json"}, false},
                      Spoilt{"folders in the place of the lists", {"Patches.json", "server_list.json"}, true},
                      Spoilt{"a folder in the place of the archive", {"lua.zip"}, true}));

TEST_F(LaunchTest, AStepThatFailsUnexpectedlyEndsInADialog) {
    testing::expectErrors();
    HttpAnswer list = server.http.file(published.patches + "/Patches.json");
    list.delay = 0.5;
    server.http.answer(published.patches + "/Patches.json", list);
    launch();
    ASSERT_TRUE(framesUntil([&] { return asked("Patches.json") > 0; }, 60));
    // The delay has kept the answer under way until now, so the step that handles the list finds a
    // null pointer. That has to reach the player as a dialog and not leave the launch standing.
    DorvoCore::clientVersion = nullptr;
    EXPECT_EQ(outcome(), DorvoLang::s15);
}

TEST_F(LaunchTest, AnSDKThatFailsCanBeTriedAgain) {
    phoneSays(R"({"replies": {"doInit": {"code": "101", "msg": "no network"}}})");
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s1);
    // The good reply has to be there before the button is pressed, as the press starts the SDK
    // again.
    phoneSays(R"({"replies": {"doInit": {"code": "100", "msg": "", "obj": {"omCode": ""}}}})");
    answer("okBtn");
    EXPECT_EQ(outcome(), "first");
}

TEST_F(LaunchTest, AFailedTrackingQuestionAndADelayedSDKBothLeadOn) {
    server.what.remote = {{"applyidfa_status", "1"}, {"sh_version_list", "1.0.0"}, {"func_open", "117,1001"}};
    publish("first");
    // The tracking question is refused, and the empty list means that doInit gets no reply.
    // Neither may hold the launch up.
    phoneSays(R"({"replies": {"doReqATTPermissions": {"code": "101", "msg": ""}, "doInit": []}})");
    launch("iphone");
    EXPECT_EQ(outcome(), "first");
}

struct TooOldAnAppTest : LaunchTest, ::testing::WithParamInterface<std::string> {};

TEST_P(TooOldAnAppTest, ItIsSentToTheStoreButToNoLocalFile) {
    // The required version 1.0.1 is above the app's 1.0.0, so the launch ends at the dialog and
    // the patch list isn't asked for.
    server.what.remote = {{"app_version", "1.0.1"}, {"update_type", "1"}, {"app_download_url", GetParam()}};
    publish("first");
    launch();
    const std::string said = outcome();  // the texts are read on the way
    EXPECT_EQ(said, DorvoLang::s11 + ",1.0.1");
    EXPECT_EQ(asked("Patches.json"), 0);
    std::atomic<bool> isOpened = false;
    // Listens just while the button is handled. It holds a reference to isOpened, so it is taken
    // off again before that goes out of scope.
    const int listener = log::listen([&](const log::Line& line) {
        if (line.message.starts_with("opens ")) isOpened = true;
    });
    answer("okBtn");
    log::stopListening(listener);
    EXPECT_TRUE(World::isQuitting());
    // Both addresses end the app, but a file address must not be opened: the log line is expected
    // for the market address alone.
    EXPECT_EQ(isOpened, GetParam().starts_with("market"));
}

INSTANTIATE_TEST_SUITE_P(At, TooOldAnAppTest, ::testing::Values("market://details?id=dorvo", "file:///bin/sh"));

// The lists -----------------------------------------------------------------------------------------------------------

TEST_F(LaunchTest, AServersErrorTextIsNoPatchListAndDeletesNothing) {
    installAndPlay();
    patch("second");
    // This is valid JSON without a patch list. Taken for an empty list, it would make the cached
    // 0_1.pkg look superfluous and cost the player the download.
    server.http.answer(published.patches + "/Patches.json", {R"({"error": "busy"})"});
    const std::size_t before = asked("Patches.json");
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s13);
    // The list is asked for a second time before the dialog comes, hence two.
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

TEST_F(LaunchTest, AListThatDoesntComeIsAskedForAgain) {
    const std::string path = published.patches + "/Patches.json";
    server.http.answerInTurn(path, {{.delay = 30}, server.http.file(path)});
    // A busy machine takes longer for a request than the game waits: time nearly stands still until it has arrived.
    const int listener = log::listen([](const log::Line& line) {
        if (line.message.find("LoadFromWWW22") != line.message.npos &&
            line.message.find("Patches.json") != line.message.npos)
            Clock::setStep(0.0001);
    });
    launch();
    ASSERT_TRUE(framesUntil([&] { return asked("Patches.json") == 1; }, 120));
    // Now that the first request has arrived, time is moved past the game's patience with the
    // silent answer. Then it has to creep again until the second request has come in.
    skip(12);
    Clock::setStep(0.0001);
    ASSERT_TRUE(framesUntil([&] { return asked("Patches.json") == 2; }, 120));
    // The listener goes first, or a further line about the list would slow the clock down again.
    log::stopListening(listener);
    Clock::setStep(0);
    EXPECT_EQ(outcome(), "first");
    EXPECT_EQ(asked("Patches.json"), 2);
}

TEST_F(LaunchTest, AHugeHighestNumberDoesntFreezeTheLaunch) {
    installAndPlay();
    publish("second");
    const std::string list = server.what.server + published.patches + "/Patches.json";
    // 2147483647 is the largest signed 32-bit number. A loop that counts up to it package by
    // package would take very long, and one that runs while i <= MaxVersion would not end, as i
    // can't become greater.
    Files::write(list, text::replace(Files::readText(list), R"("MaxVersion":"2")", R"("MaxVersion":"2147483647")"));
    launch();
    EXPECT_EQ(outcome(), DorvoLang::s15);  // the series doesn't lead up to it
}

TEST_F(LaunchTest, AHighestNumberWithoutAPackageDoesntKeepThePatchesAwayForGood) {
    server.what.remote["func_open"] = "117";  // no check of the cached packages, which would notice
    server.script("GameMain", "function GameMain.Start(main) main:quitGame() end");
    server.publish();
    patch("second");
    server.http.answer(published.patches + "/Patches.json", {R"({"MaxVersion": "9999", "Patch": []})"});
    // A process of its own takes the false number in and saves it, so that the launch below meets
    // it on the disk, as a player's next start would.
    runProgram({"--headless", "--frames", "1800", "--content", server.app(), "--data", data.path()});
    // Without a saved 9999 the launch below would have nothing to recover from and would prove
    // nothing.
    ASSERT_NE(Files::readText(data / "files/config/AppConfig.xml").find("9999"), std::string::npos);
    server.http.forgetAnswers();
    launch();
    EXPECT_EQ(outcome(), "second");
}

struct Lie {
    // $017 is group 01 followed by a 7; written as $17 it would mean group 17. A checksum of 12345
    // thus becomes 7, and the highest number 2 becomes 7, with the rest of the list as it was.
    const char *name, *pattern, *replacement;
    friend void PrintTo(const Lie& one, std::ostream* out) { *out << one.name; }
};
struct WrongCachedListTest : LaunchTest, ::testing::WithParamInterface<Lie> {};

TEST_P(WrongCachedListTest, ItGivesWayToTheServersWithoutAQuestion) {
    installAndPlay();
    patch("second");
    // As a run leaves it that was told the lie, and was killed.
    const std::string list = server.http.file(published.patches + "/Patches.json").body;
    const std::string lie = std::regex_replace(list, std::regex(GetParam().pattern), GetParam().replacement);
    // If the list came to be written in another form, the pattern would no longer fit, and the
    // test would pass with a true list in the cache.
    ASSERT_NE(lie, list);
    Files::write(data / "files/Patches.json", lie);
    const Value remote = json::parse(server.http.file(published.clientConf).body);
    const std::string version = remote.as<Dictionary>()->get("res_version").text();
    const std::string cached = data / "files/config/AppConfig.xml";
    // The cached configuration gets the server's res_version, so the cached list counts as current
    // and is really read. The pattern stops before the closing quote, which therefore stays.
    Files::write(cached, std::regex_replace(Files::readText(cached), std::regex(R"(res_version="\w+)"),
                                            "res_version=\"" + version));
    const std::size_t before = asked("Patches.json");
    launch();
    EXPECT_EQ(outcome(), "second");
    // One request more: the cached list is given up for the server's, and that one is believed.
    EXPECT_EQ(asked("Patches.json"), before + 1);
}

INSTANTIATE_TEST_SUITE_P(About, WrongCachedListTest,
                         ::testing::Values(Lie{"new package", R"(("2.pkg"[^}]*"Crc":")\d+)", "$017"},
                                           Lie{"cached package", R"(("0_1.pkg"[^}]*"Crc":")\d+)", "$017"},
                                           Lie{"highest number", R"(("MaxVersion":")2)", "$017"}));

TEST_F(LaunchTest, TheServerListIsTriedSixTimesAndHoldsNothingUp) {
    const std::string list = "/version/KVRT_tw_tw/client/main/1/server_list";
    server.http.answer(list + ".zip", loginPage);
    server.http.answer(list + ".json", loginPage);
    launch();
    EXPECT_EQ(outcome(), "first");
    // The game has started by now, and the list goes on being asked for behind it, four times as
    // an archive and twice as plain text, until 3 marks the end of the attempts.
    ASSERT_TRUE(framesUntil([] { return DorvoLuaIO::loadServerListError == 3; }, 60));
    EXPECT_EQ(asked("server_list.zip"), 4);
    EXPECT_EQ(asked("server_list.json"), 2);
    EXPECT_EQ(DorvoServices::serverListStr, "");
}

struct ListAnswers {
    const char* name;
    // A function, so that the answers are made when a test runs and not during the initialisation
    // of static objects, whose order across source files isn't fixed.
    std::vector<HttpAnswer> (*zips)();  // in turn
    // Four archives that fail lead to the plain list, which the server gives correctly, so one
    // request for that is enough.
    std::size_t asked, askedPlain;
    friend void PrintTo(const ListAnswers& one, std::ostream* out) { *out << one.name; }
};
struct ServerListTest : LaunchTest, ::testing::WithParamInterface<ListAnswers> {};

HttpAnswer zipped(const packing::NamedFiles& files) {
    ZipWriter zip;
    for (const packing::NamedFile& file : files) zip.add(file.name, file.content);
    return {std::string(view(zip.finish()))};
}

TEST_P(ServerListTest, ItComesSoonerOrLaterAndBringsNothingElse) {
    const std::string list = "/version/KVRT_tw_tw/client/main/1/server_list";
    const std::vector<HttpAnswer> zips = GetParam().zips();
    server.http.answerInTurn(list + ".zip", zips);
    launch();
    EXPECT_EQ(outcome(), "first");
    // Silence has to be waited out: the loop moves time on by a second and then runs frames in
    // which the second request can arrive. For the other answers it isn't entered.
    const bool isSilent = zips.front().delay > 0;
    for (int second = 0; isSilent && second < 12 && asked("server_list.zip") < 2; ++second) {
        skip(1);
        runFor(0.1);
    }
    // Above 1 lie both ends, 2 for success and 3 for giving up, so a failure is seen without
    // waiting out the time.
    ASSERT_TRUE(framesUntil([] { return DorvoLuaIO::loadServerListError > 1; }, 60));
    EXPECT_EQ(DorvoLuaIO::loadServerListError, 2);
    EXPECT_NE(DorvoServices::serverListStr.find("servers"), std::string::npos);
    EXPECT_EQ(asked("server_list.zip"), GetParam().asked);
    EXPECT_EQ(asked("server_list.json"), GetParam().askedPlain);
    // One of the archives also carries a lua.zip and a file named more. Just the list may be taken
    // out of it, so the cached scripts must still equal the app's own.
    EXPECT_EQ(Files::read(data / "files/lua.zip"), Files::read(server.app() + "/lua/lua.zip"));
    EXPECT_FALSE(Files::exists(data / "files/more"));
}

// The archive that grows adds 20 << 20, or 20,971,520, spaces to this content. That is still valid
// JSON and packs to very little, so the unpacked size is the reason to refuse it.
const packing::NamedFile someList{"server_list.json", R"({"servers": []})"};
// clang-format off
const ListAnswers listAnswers[] = {
    {"a login page", [] { return std::vector{loginPage, zipped({someList})}; }, 2, 0},
    {"silence", [] { return std::vector{HttpAnswer{.delay = 30}, zipped({someList})}; }, 2, 0},
    {"archives without it", [] { return std::vector{zipped({{"more", "x"}})}; }, 4, 1},
    {"an archive that grows",
     [] { return std::vector{zipped({{someList.name, someList.content + std::string(20 << 20, ' ')}})}; }, 4, 1},
    {"other files", [] { return std::vector{zipped({{"lua.zip", "other scripts"}, {"more", "x"}, someList})}; }, 1, 0},
};
// clang-format on
INSTANTIATE_TEST_SUITE_P(After, ServerListTest, ::testing::ValuesIn(listAnswers));

TEST_F(LaunchTest, ListsThatHaventChangedComeFromTheCache) {
    installAndPlay();
    const std::size_t before = server.http.questions().size();
    launch();
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 60));
    EXPECT_NE(DorvoServices::serverListStr.find("servers"), std::string::npos);
    // The one request is for the configuration; both lists and the scripts come from what the
    // first run has stored.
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

TEST_F(LaunchTest, AFatalCodeOfTheDownloadOnlyOffersToQuit) {
    patch("second");
    server.http.answer(published.patches + "/0_1.pkg", {.delay = 60});
    launch();
    ASSERT_TRUE(framesUntil([&] { return asked("0_1.pkg") > 0; }, 60));
    // The error is reported twice, and one dialog may come of it. The long delay keeps the
    // download open, so that no result of its own gets in between.
    for (int i = 0; i < 2; ++i) Tolvane::UpdateManager::instan->UpdateListener->OnDownloadError(12);
    ASSERT_EQ(outcome(), DorvoLang::s9);
    EXPECT_EQ(DorvoPopupwinManager::Instance()->getShowPopupTotal(), 1);
    answer("okBtn2");
    EXPECT_TRUE(World::isQuitting());
    EXPECT_TRUE(Files::exists(data / "files/lua.zip"));
}

TEST_F(LaunchTest, APackageLeftFromBeforeTheWholeOneDoesntUndoIt) {
    patch("second");
    patch("third");
    launch();
    ASSERT_TRUE(framesUntil([&] { return Files::exists(data / "files/lua.zip"); }, 60));
    // 1.pkg brings the second edition, while the whole package goes straight to the third. Opened
    // on top of that one, the stale package would take the game back to "second".
    Files::write(data / "files/update/1.0.0/1.pkg", server.http.file(published.patches + "/1.pkg").body);
    EXPECT_EQ(outcome(), "third");
}

TEST_F(LaunchTest, AWholePackageMovesOnFromADeadLineByItself) {
    HttpServer dead;
    server.what.remote["open_https"] = "0";
    // An entry is a name, a $ and an address, and commas part the entries. The dead server comes
    // first and has no files, so the package has to come from the second.
    server.what.remote["cdn_list"] = "A$" + addressOf(dead) + ",B$" + addressOf(server.http);
    patch("second");
    launch();
    EXPECT_EQ(outcome(), "second");
    EXPECT_GT(asked("0_1.pkg", &dead), 0);
}

TEST_F(LaunchTest, ASeriesLeavesADeadLineWhenThePlayerTriesAgain) {
    installAndPlay();
    HttpServer dead;
    server.what.remote["cdn_list"] = "A$" + addressOf(dead) + ",B$" + addressOf(server.http);
    patch("second");
    patch("third");
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s8);
    // The series goes in order: as 2.pkg has failed, 3.pkg isn't asked for.
    EXPECT_EQ(asked("3.pkg", &dead), 0);
    EXPECT_EQ(asked("2.pkg"), 0);  // by itself it stays where it is
    answer("okBtn2");
    EXPECT_EQ(outcome(), "third");
}

TEST_F(LaunchTest, ThePlayerLeavesASlowLineAndOpeningThePanelRestartsNothing) {
    HttpServer slow;
    server.what.remote["open_https"] = "0";
    server.what.remote["cdn_list"] = "North$" + addressOf(slow) + ",South$" + addressOf(server.http);
    server.resource("big.txt", noise(400'000));
    patch("second");
    HttpAnswer trickle = server.http.file(published.patches + "/0_1.pkg");
    // The noise keeps the package large, and at 4000 bytes a second the download is still running
    // when the player opens the panel.
    trickle.bytesPerSecond = 4000;
    slow.answer(published.patches + "/0_1.pkg", trickle);
    launch();
    ASSERT_TRUE(framesUntil([&] { return asked("0_1.pkg", &slow) == 2; }, 60));  // for its length, then for itself
    const SceneObject& screen = UILoading::shown()->sceneObject();
    tap(screen, "btnXianLu");
    runFor(0.3);
    // A restarted download would show here as a third request.
    EXPECT_EQ(asked("0_1.pkg", &slow), 2);
    EXPECT_EQ(screen.transform().find("panelXianLu/cg/cb2/Label")->sceneObject().get<Text>()->text(), "South");
    // The list names two lines, so the third box has to stay hidden.
    EXPECT_FALSE(screen.transform().find("panelXianLu/cg/cb3")->sceneObject().isActive());
    tap(screen, "cb2");
    EXPECT_EQ(outcome(), "second");
    EXPECT_GT(asked("0_1.pkg"), 0);
}

TEST_F(LaunchTest, ADamagedCacheIsEmptiedByTheDialogsButton) {
    installAndPlay();
    // The package grows by four bytes and no longer fits what the list says of it.
    Files::append(data / "files/update/1.0.0/0_1.pkg", "more");
    launch();
    ASSERT_EQ(outcome(), DorvoLang::s15);
    answer("okBtn2");
    EXPECT_TRUE(World::isQuitting());
    for (const char* name : {"config", "update", "lua.zip", "Patches.json"})
        EXPECT_FALSE(Files::exists(data / "files/" + name)) << name;
}

struct DamagedScriptTest : LaunchTest, ::testing::WithParamInterface<const char*> {
    DamagedScriptTest() {
        server.what.remote["func_open"] = GetParam();
        server.script("GameMain", "function GameMain.Start(main) print('plays') main:quitGame() end");
        published = server.publishPatch();
        // A first start in a process of its own fetches the package, so that there is one to
        // damage. EXPECT is used because an ASSERT returns from its function, which a constructor
        // doesn't allow.
        EXPECT_EQ(play(), "plays\n");
        const std::string path = data / "files/update/1.0.0/0_1.pkg";
        Bytes package = Files::read(path);
        package.end()[-10] ^= 1;  // in the body of its only script
        // One bit differs and the length is the same, so a comparison of sizes doesn't notice it.
        Files::write(path, package);
    }
    std::string play() {
        return runProgram({"--headless", "--frames", "1800", "--platform", "android", "--content", server.app(),
                           "--data", data.path()})
            .output;
    }
};

TEST_P(DamagedScriptTest, TheDialogsButtonBringsItAnew) {
    launch("android");
    ASSERT_EQ(outcome(), DorvoLang::s15);
    // Frames go on behind the dialog, and the game must not start during them with the broken
    // script.
    runFor(0.5);
    EXPECT_FALSE(DorvoEngConfig::scriptsStarted);
    answer("okBtn2");
    EXPECT_EQ(play(), "plays\n");
}

TEST_P(DamagedScriptTest, ItDoesntMatterWhereANewerOneHasCome) {
    // The new patch brings GameMain again, so the broken one in 0_1.pkg is no longer needed and
    // must not stop the launch.
    patch("second");
    launch("android");
    EXPECT_EQ(outcome(), "second");
}

INSTANTIATE_TEST_SUITE_P(Loader, DamagedScriptTest, ::testing::Values("117", "66,117"));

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
    // The list has no packages and neither has this folder, so a search for the newest one finds
    // nothing and still has to come to an end.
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

TEST_F(LaunchTest, LittleRoomIsWorthANoticeAndTheDownloadGoesOnBehindIt) {
    server.what.remote["func_open"] = "82,117";
    patch("second");
    // A little more room than in the test before turns the refusal into a notice: 0.1 ends in s311
    // without a request, 0.25 lets the scripts start behind s31.
    phoneSays(R"({"values": {"SDAvailableSize": "0.25"}})");
    launch("android");
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted && dialog(); }, 60));
    EXPECT_EQ(outcome(), DorvoLang::s31);
}

TEST_F(LaunchTest, ThePicturesOfADownloadGoRoundAndPagingStopsAtTheEnds) {
    server.resource("big.txt", noise(400'000));
    patch("second");
    HttpAnswer trickle = server.http.file(published.patches + "/0_1.pkg");
    trickle.bytesPerSecond = 2000;
    server.http.answer(published.patches + "/0_1.pkg", trickle);
    // With two pictures the index runs from 1 to 2. Paging stays at these ends, whereas the timer
    // goes round: with a time of 100 set here, skipping 101 seconds leads from picture 2 back to
    // 1.
    GameLoading::pic_total = 2, GameLoading::pic_time = 100;
    launch();
    ASSERT_TRUE(framesUntil([] { return GameLoading::pic_index == 1; }, 60));
    const std::pair<const char*, int> pagings[] = {{"btnLeft", 1}, {"btnRight", 2}, {"btnRight", 2}};
    for (auto [button, picture] : pagings) {
        tap(UILoading::shown()->sceneObject(), button);
        EXPECT_EQ(GameLoading::pic_index, picture) << button;
    }
    skip(101);
    EXPECT_EQ(GameLoading::pic_index, 1);
}

TEST_F(LaunchTest, WhatAnInterruptedInstallHasLeftGoes) {
    server.what.remote["func_open"] = "117";
    installAndPlay();
    patch("second");
    const std::string folder = data / "files/update/1.0.0/";
    for (const char* name : {"3.pkg", "0_3.pkg"}) Files::write(folder + name, "of another list");
    for (const char* name : {"0_1.pkg.tmp", "1.pkg.tmp"}) Files::write(folder + name, "half of an older one");
    Files::write(folder + "3.pkg.tmp", "half of one that this server doesn't know yet");
    launch();
    EXPECT_EQ(outcome(), "second");
    EXPECT_TRUE(Files::exists(folder + "3.pkg.tmp"));
    // What remains is 0_1.pkg from the first install, 2.pkg from this launch and the partial
    // 3.pkg.tmp.
    EXPECT_EQ(Files::list(folder).size(), 3u);
}

struct OffWiFiTest : LaunchTest, ::testing::WithParamInterface<bool> {};

TEST_P(OffWiFiTest, ALargeDownloadWaitsForThePlayer) {
    if (GetParam()) installAndPlay();
    server.resource("big.txt", noise(11 << 20));
    patch("second");
    // After an install the count already holds that download, so the comparison is with the count
    // just before this launch.
    const std::size_t before = asked(".pkg");
    launch();
    DeviceFacts::set("network", "carrier");
    const std::string question = outcome();
    // 11 << 20 bytes of noise are 11 MB. Just the start of the text is compared, because the
    // package holds more than the noise and decimals may follow.
    ASSERT_TRUE(question.starts_with(DorvoLang::s5 + "11")) << question;
    EXPECT_EQ(asked(".pkg"), before);
    answer("okBtn");
    EXPECT_EQ(outcome(), "second");
}

INSTANTIATE_TEST_SUITE_P(AfterAnInstall, OffWiFiTest, ::testing::Bool());

struct FullCacheTest : LaunchTest, ::testing::WithParamInterface<const char*> {};

TEST_P(FullCacheTest, TheDialogsSaySo) {
    patch("second");
    const std::string path = GetParam();
    // Breaks what the parameter names, the archive in the app or an answer of the server. With
    // room on the phone an unreadable configuration ends in s1 and a broken archive in s10; on a
    // full one the dialog has to speak of the room.
    path.ends_with(".zip") ? Files::write(server.app() + path, "no archive") : server.http.answer(path, loginPage);
    // The parameter is a bare file name here, while the server keeps the configuration under its
    // full path.
    if (path.ends_with(".json")) server.http.answer(published.clientConf, loginPage);
    Files::createFolder(data / "files");
    // A write through this link fails for want of space. The folder has to exist before the link
    // can be made in it.
    std::filesystem::create_symlink("/dev/full", data / "files/room.tmp");
    launch();
    EXPECT_EQ(outcome(), DorvoLang::s311);
}

INSTANTIATE_TEST_SUITE_P(After, FullCacheTest,
                         ::testing::Values("/clientConf.json", "/lua/lua.zip", "/res/1.0.0/0_1.pkg"));

// Reports -------------------------------------------------------------------------------------------------------------

TEST_F(LaunchTest, AFirstStartWithItsMishapsIsReportedStepByStep) {
    HttpServer dead;
    server.what.remote = {{"open_https", "0"},
                          {"cdn_list", "A$" + addressOf(dead) + ",B$" + addressOf(server.http)},
                          {"report_start", "1"},
                          {"report_patch", "1"},
                          {"domain_gam", server.http.url("/steps")}};
    server.resource("ballast.txt", noise(5000));
    patch("second");
    const std::string list = published.patches + "/Patches.json";
    // The configuration fails once, the list fails once and the first line is dead, so a single
    // launch goes through three kinds of retry and still ends in the game.
    server.http.answerInTurn(published.clientConf, {{""}, server.http.file(published.clientConf)});
    server.http.answerInTurn(list, {{.status = 503}, server.http.file(list)});
    launch("android");
    const OverheardSDK& sdk = OverheardSDK::install();
    ASSERT_EQ(outcome(), "second");

    EXPECT_EQ(sdk.all("setLanguage", "language"), "tw");
    EXPECT_EQ(sdk.all("collectGameStart", "eventId"),
              "10 20 30 40 50 60 70 75 77 80 100 110 120 130 150 170 171 173 175 180 220");
    EXPECT_EQ(sdk.all("doAppflyerTrackSelfDefine", "selfEventName"), "update_1 update_2");
    // The list fails and is asked for again; the package starts, fails, starts, moves, is checked and in place.
    EXPECT_EQ(sdk.all("collectGameDownload", "processState"), "9 8 1 4 9 1 2 4 5");
    // Reports about the list carry the patch id -1.pkg, which tells them from those about the
    // package.
    EXPECT_TRUE(sdk.all("collectGameDownload", "patchId").starts_with("-1.pkg -1.pkg 0_1.pkg "));
    const std::string extras = sdk.all("collectGameDownload", "extraParams");
    for (const std::string& told : {"patches.xml request error. url : " + server.http.url(list),
                                    std::string("crc success 13"), std::string("start crc valid")})
        EXPECT_NE(extras.find(told), std::string::npos) << extras;
    // The steps also go to the address in domain_gam. The last one, 220, may still be on its way
    // when the game has started, so frames are run until it has arrived.
    EXPECT_TRUE(framesUntil(
        [&] {
            return std::ranges::any_of(server.http.questions(), [](const HttpQuestion& one) {
                return one.path == "/steps" && one.form().find(" state=220 ") != std::string::npos;
            });
        },
        30));
}

// Other builds --------------------------------------------------------------------------------------------------------

TEST_F(LaunchTest, ATestBuildStartsAfreshWithoutTheSDKAndTakesAddressesAsTheyStand) {
    installAndPlay();
    patch("second");
    const std::string folder = addressOf(server.http) + "/res";
    server.http.answer(
        published.clientConf,
        {json::write(json::object(
            {{"app_version", "1.0.0"}, {"toolbar_type", "0"}, {"res_url", folder}, {"cdn_list", "A$" + folder}}))});
    pack(R"("is_Test_Environment": true)");
    phoneSays(R"({"values": {"ChannelCode": "other", "VersionName": "7.0.0"}, "replies": {"doInit": []}})");
    launch("android");
    EXPECT_EQ(outcome(), "second");
    // The install has left 0_1.pkg in the cache, yet the whole 0_2.pkg is fetched and not the
    // single step, which shows the fresh start. The two requests are for its length and for
    // itself.
    EXPECT_EQ(asked("/res/1.0.0/0_2.pkg"), 2);
}

TEST_F(LaunchTest, AnInnerBuildTakesListsAndPackagesFromItsOwnFolder) {
    HttpServer mirror, inner;
    server.what.remote["open_https"] = "0";
    server.what.address = addressOf(mirror);
    publish("first");
    patch("second");
    // The mirror gets the configuration and nothing else. Its single request at the end shows that
    // lists and packages were sought on the inner server.
    mirror.answer(published.clientConf, server.http.file(published.clientConf));
    inner.serveFolder(server.what.server + published.patches);
    // The inner folder is served from the root, so the server list has to be offered there too and
    // not under its usual long path.
    inner.answer("/server_list.zip", server.http.file("/version/KVRT_tw_tw/client/main/1/server_list.zip"));
    pack(R"("is_Inner": true, "Inner_URL": ")" + inner.url("") + '"');
    launch("iphone");
    EXPECT_EQ(outcome(), "second");
    EXPECT_TRUE(framesUntil([] { return DorvoLuaIO::loadServerListError == 2; }, 60));
    EXPECT_EQ(mirror.questions().size(), 1);
}

TEST_F(LaunchTest, ABuildOfAnotherRegionHasItsOwnFoldersAndLanguage) {
    const std::string config = server.what.content + "/resources/config/AppConfig.xml";
    // The region is changed in the content before anything is published, so the server folders are
    // already named after it when the app asks.
    Files::write(config, text::replace(Files::readText(config), "KVRT_tw_tw", "KVRT_kr_kr"));
    publish("first");
    patch("second");
    DorvoVer::productCode = "KVRT_kr_kr";
    launch("iphone");
    const OverheardSDK& sdk = OverheardSDK::install();
    EXPECT_EQ(outcome(), "second");
    EXPECT_EQ(sdk.all("setLanguage", "language"), "kr");
    EXPECT_TRUE(published.clientConf.starts_with("/version/KVRT_kr_kr/"));
    EXPECT_TRUE(framesUntil([] { return DorvoLuaIO::loadServerListError == 2; }, 60));
}

TEST_F(LaunchTest, APhoneOfARegionHasTheCommonDialog) {
    server.script("GameMain", R"(function GameMain.Start(main)
        DorvoLuaIO.setResV("cn/")
        local question = DorvoConfirmWinData.New()
        question.info = "Sure?"
        main:openPopupwin(question)
    end)");
    // The test makes no dialog under cn/, so the question has to appear in the common one although
    // the script has chosen that folder.
    server.publish();
    launch("android");
    ASSERT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted && dialog(); }, 60));
    EXPECT_EQ(outcome(), "Sure?");
}

/// A region's own panels are in another layer than the common ones.
TEST_F(LaunchTest, ARegionsOwnPanelsMayComeWithAPatch) {
    for (const std::string name : {"scene/uiloadinglogin", "scene/videopanel", "global/touch"}) {
        std::string panel = Files::readText(contentFolder() + "/resources/gui/" + name + ".template");
        // Replaces one character, the first 5 that stands before a comma, with 14 and leaves the
        // comma. The script below reads the number back as the panel's layer.
        server.resource("cn/gui/" + name + ".template", panel.replace(panel.find("5,"), 1, "14"));
    }
    // The layers are strung together with a space after each, which is why the expected text ends
    // in one. A panel taken from the app and not from the patch would show another number than 14.
    server.script("GameMain", R"(function GameMain.Start(main)
        DorvoLuaIO.setResV("cn/")
        main:getVideo()
        main:hideUILoadingLogin()
        main:LoadResouces3()
        main:showUILoadingLogin()
        edition = ""
        for _, panel in ipairs{main.gameVideoObj, main:getTouch(), main.uiroot:getUILoading()} do
            edition = edition .. panel.sceneObject.layer .. " "
        end
    end)");
    published = server.publishPatch();
    launch("android");
    EXPECT_EQ(outcome(), "14 14 14 ");
}

}  // namespace
}  // namespace dorvo::testing
