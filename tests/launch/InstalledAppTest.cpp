// The program as players have it: installed once, started again and again, and ended at any moment.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <random>
#include <set>
#include <thread>

#include "engine/drawing/Picture.h"
#include "engine/files/Files.h"
#include "engine/object/Text.h"
#include "support/ContentServer.h"
#include "support/Program.h"

namespace dorvo::testing {
namespace {

// Plays the program in processes of its own, against a test server and a data folder that lasts
// from one start to the next, so a start meets what the earlier ones have left on the disk.
// publish() gives the scripts a new number and turns them into the app or a patch; play() starts
// the program, waits for its end, notes the packages it fetched and returns what it printed. A
// test therefore publishes before it plays, and the printed edition tells which content has won.
// Further tests end the program early, by a frame limit or by a kill.
struct InstalledApp {
    InstalledApp() { server.leaveOutSamples(); }
    /// The game prints its edition and ends. The app ships edition 0, all others come as patches.
    void publish(int edition) {
        server.script("edition", "return " + std::to_string(edition));
        // The parentheses keep the first result of require alone; Lua may return a second one,
        // which print would put on the same line.
        server.script("GameMain", "function GameMain.Start(main) print((require 'edition')) main:quitGame() end");
        published = edition == 0 ? server.publish() : server.publishPatch();
    }
    // The frame limit ends a start that waits at a dialog, since such a run doesn't come to
    // quitGame. The runs whose log is searched for "nothing is left living" take their arguments
    // from here, with --living among them.
    std::vector<std::string> arguments(int frames = 1800) const {
        return {"--headless", "--living", "--frames", std::to_string(frames), "--platform", platform, "--content",
                server.app(), "--data",   data.path()};
    }
    /// What it has printed. A start that comes to a dialog prints nothing.
    std::string play() {
        // The server's record of questions grows over the whole test, so those of this start are
        // the ones from this index on.
        const std::size_t before = server.http.questions().size();
        last = runProgram(arguments());
        const std::vector<HttpQuestion> all = server.http.questions();
        fetched.clear();
        // /res/1.0.0/0_1.pkg is noted as 0_1.pkg. A package asked for twice, for its length and
        // then for itself, counts once, as this is a set.
        for (std::size_t i = before; i < all.size(); ++i)
            if (all[i].path.ends_with(".pkg")) fetched.insert(all[i].path.substr(all[i].path.rfind('/') + 1));
        EXPECT_EQ(last.status, 0) << last.log;
        return last.output;
    }

    ContentServer server;
    packing::Publication::Outcome published;
    TemporaryFolder data;
    std::string platform = "windows";
    ProgramRun last;
    std::set<std::string> fetched;  // the packages of the last start
};

struct Identity {
    const char *platform, *switches;
    friend void PrintTo(const Identity& one, std::ostream* out) { *out << one.platform << " " << one.switches; }
};
struct InstalledAppTest : InstalledApp, ::testing::TestWithParam<Identity> {};

TEST_P(InstalledAppTest, ItStartsFromNothingAndFetchesOnlyWhatHasChanged) {
    using Names = std::set<std::string>;
    platform = GetParam().platform;
    server.what.remote["func_open"] = GetParam().switches;
    publish(0);
    EXPECT_EQ(play(), "0\n") << last.log;
    EXPECT_EQ(fetched, Names());
    publish(1);
    EXPECT_EQ(play(), "1\n") << last.log;
    // 0_1.pkg leads from the shipped edition to edition 1 in one piece. Two editions later the app
    // has a package already, so it fetches the single steps 2.pkg and 3.pkg and not a whole
    // 0_3.pkg.
    EXPECT_EQ(fetched, Names{"0_1.pkg"});
    publish(2);
    publish(3);
    EXPECT_EQ(play(), "3\n") << last.log;
    EXPECT_EQ(fetched, (Names{"2.pkg", "3.pkg"}));
}

INSTANTIATE_TEST_SUITE_P(On, InstalledAppTest,
                         ::testing::Values(Identity{"windows", "66,76,117"}, Identity{"windows", "1"},
                                           Identity{"android", "68,76,117"}, Identity{"android", "66"},
                                           Identity{"iphone", "66,67,70,117"}, Identity{"iphone", "76"}));

struct UpdatedAppTest : InstalledApp, ::testing::Test {};

TEST_F(UpdatedAppTest, AChangedPictureIsThereAfterTheNextStart) {
    server.script("GameMain", R"(
        function GameMain.Start(main)
            local request, loader = DorvoUITools.createDeleteData(), DorvoLoader.New()
            request.url, request.type, request.userResourcesLoad = "badge", 2, true
            loader:addEventListener("onCompleteEvent", function()
                print(loader:getTexture().width)
                main:quitGame()
            end)
            loader:load(request)
        end)");
    for (int width : {4, 6}) {
        server.resource("badge.png", std::string(view(Picture(width, 4).toPng())));
        // The first round ships the picture with the app, the second brings one of the same name
        // as a patch. A width of 4 in the second output would mean that the old picture had been
        // kept.
        width == 4 ? server.publish() : server.publishPatch();
        EXPECT_EQ(play(), std::to_string(width) + "\n") << last.log;
    }
}

TEST_F(UpdatedAppTest, ASoundIsFoundByItsPathWithItsEnding) {
    // The length is passed along because the sound contains zero bytes, at the first of which a
    // plain C string would end.
    server.resource("ring.wav", std::string("RIFF\x2c\0\0\0WAVEfmt "
                                            "\x10\0\0\0\1\0\1\0\x40\x1f\0\0\x80\x3e\0\0\2\0\x10\0"
                                            "data\x08\0\0\0\0\0\0\0\0\0\0\0",
                                            52));
    server.script("GameMain", R"(
        function GameMain.Start(main)
            local request, loader = ResTempData.New(), DorvoLoader.New()
            request.url, request.type, request.userResourcesLoad, request.scene = "ring.wav", 4, true, "sounds"
            DorvoLuaIO.registerScene("sounds", false)
            loader:addEventListener("onCompleteEvent", function()
                print(loader:getAudio().name)
                main:quitGame()
            end)
            loader:load(request)
        end)");
    platform = "android";
    server.publish();
    EXPECT_EQ(play(), "ring\n") << last.log;
}

TEST_F(UpdatedAppTest, AModelWithItsFilesBesideItComesAndChangesWithPatches) {
    publish(0);
    play();
    // The 36 bytes are three corners of three 4-byte numbers, which is what the accessor and the
    // buffer view of the model below state. The zero bytes make the explicit length necessary here
    // too.
    const std::string corners(
        "\0\0\0\0\0\0\0\0\0\0\0\0"
        "\0\0\x80\x3f\0\0\0\0\0\0\0\0"
        "\0\0\0\0\0\0\x80\x3f\0\0\0\0",
        36);
    server.resource("hats/hat.bin", corners);
    server.resource("hats/hat.gltf", R"({
        "asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0}, "material": 0}]}],
        "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"}],
        "bufferViews": [{"buffer": 0, "byteLength": 36}], "buffers": [{"uri": "hat.bin", "byteLength": 36}],
        "images": [{"uri": "../cloth/felt.png"}], "textures": [{"source": 0}],
        "materials": [{"pbrMetallicRoughness": {"baseColorTexture": {"index": 0}}}]})");
    // quitGame comes before the print, so the program ends even if the search for the picture
    // fails; an error of the loader ends it as well. The missing output then fails the test
    // without using up the frames.
    const std::string game = R"(
        function GameMain.Start(main)
            local request, loader = ResTempData.New(), DorvoAssetLoader.New()
            request.url, request.assetId, request.type, request.scene = path, path, 1, "hats"
            request.userResourcesLoad, request.notInstantiate = true, true
            DorvoLuaIO.registerScene("hats", false)
            loader:addEventListener("onCompleteEvent", function(event)
                main:quitGame()
                print(event.data:GetComponentInChildren("Renderer", true).sharedMaterial.mainTexture.width)
            end)
            loader:addEventListener("onErrorEvent", function() main:quitGame() end)
            loader:load(request)
        end)";
    // The second round changes just the picture, which lies in another folder than the model, and
    // asks for the model with its ending. A model kept with its old picture would print 4 again.
    for (auto [path, width] : {std::pair("hats/hat", 4), std::pair("hats/hat.gltf", 6)}) {
        server.script("GameMain", "local path = '" + std::string(path) + "'" + game);
        server.resource("cloth/felt.png", std::string(view(Picture(width, 4).toPng())));
        server.publishPatch();
        EXPECT_EQ(play(), std::to_string(width) + "\n") << last.log;
    }
}

TEST_F(UpdatedAppTest, TwoVersionsOfTheAppEachGetTheirOwnPatches) {
    publish(0);
    EXPECT_EQ(play(), "0\n");
    publish(1);

    const std::string older = server.app(), newer = server.folder / "newer";
    server.what.version = "1.1.0", server.what.app = newer;
    // As 2 isn't 0, this makes a patch for 1.1.0. The call after it builds the newer app from the
    // same scripts, so that app carries edition 2 itself.
    publish(2);
    server.publish();
    server.what.version = "1.0.0", server.what.app = older;
    EXPECT_EQ(play(), "1\n") << last.log;
    publish(3);
    EXPECT_EQ(play(), "3\n") << last.log;

    // Switching the app is enough for playing; the version is set where something is published.
    // Both apps use one data folder, so the newer one must not take the patches that the older has
    // left there.
    server.what.app = newer;
    EXPECT_EQ(play(), "2\n") << last.log;
}

TEST(InstalledSampleTest, APatchChangesTheRoomAndWhatTheDollWears) {
    ContentServer server;
    TemporaryFolder data;
    const std::string resources = server.what.content + "/resources";
    for (const char* unused : {"/effects", "/shop", "/widgets"}) Files::remove(resources + "/samples" + unused);
    Files::remove(resources + "/samples/effects.template");
    for (const std::string name : {"assets", "doll", "cards", "cat", "wardrobe", "studio/studio"})
        server.script(name, Files::readText(contentFolder() + "/game/" + name + ".lua"));
    // GameMain.Start is wrapped, so the real game starts first. A timer then looks every 0.1
    // seconds whether the doll's body has vertices yet and prints once it has, because a body
    // without any is not finished.
    server.script("GameMain", Files::readText(contentFolder() + "/game/GameMain.lua") + R"(
        local start = GameMain.Start
        function GameMain.Start(main)
            start(main)
            main:setInterval(function()
                local body = require("doll").body
                if not body or body:GetComponent("SkinnedMeshManifest").VertexCount == 0 then return end
                print(require("wardrobe").model("dress", "sailor").mesh.name)
                print(SceneObject.Find("subtitle").transform.parent:Find("title"):GetComponent("Text").text)
                main:quitGame()
            end, 0.1, "test")
        end)");
    server.publish();
    // The patch puts the sun dress under the file name of the sailor dress. The mesh name sun,
    // printed for the model sailor, proves that the patched file was loaded.
    server.resource("dressup/dress/sailor_part.glb",
                    std::string(view(Files::read(resources + "/dressup/dress/sun_part.glb"))));
    const std::string room = "dressup/dressingroom.template";
    server.resource(room, text::replace(Files::readText(resources + "/" + room), "Dressing Room", "Patched Room"));
    server.publishPatch();
    ProgramRun run = runProgram(
        {"--headless", "--frames", "1800", "--platform", "android", "--content", server.app(), "--data", data.path()});
    EXPECT_EQ(run.output, "sun\nPatched Room\n") << run.log;
    EXPECT_EQ(run.log.find("warning:"), std::string::npos) << run.log;
}

TEST(InstalledSampleTest, APhoneIsPlayedWithLooseScriptsBeforeAnythingIsPacked) {
    TemporaryFolder data;
    std::filesystem::copy(contentFolder() + "/game", data / "game", std::filesystem::copy_options::recursive);
    Files::append(data / "game/GameMain.lua", R"(
        local start = GameMain.Start
        function GameMain.Start(main)
            start(main)
            main:setInterval(function()
                if SceneObject.Find("sailor") then print("a card") main:quitGame() end
            end, 0.1, "test")
        end)");
    ProgramRun run = runProgram(
        {"--headless", "--frames", "900", "--platform", "iphone", "--scripts", data / "game", "--data", data.path()});
    EXPECT_EQ(run.output, "a card\n") << run.log;
    EXPECT_EQ(run.log.find("warning:"), std::string::npos) << run.log;
}

TEST_F(UpdatedAppTest, LooseScriptsStartOnEveryIdentityWithoutAServer) {
    Files::write(data / "game/GameMain.lua", "function GameMain.Start() print((require 'ui.name')) end");
    Files::write(data / "game/ui/name.lua", "return 'loose'");
    for (const char* identity : {"windows", "android", "iphone", "mac-editor"}) {
        // Eight frames of 0.0333 seconds are about a quarter of a second. The script doesn't quit,
        // so the frame limit ends the run. Each identity has its own data folder and can't find
        // what another has left.
        ProgramRun run = runProgram({"--headless", "--step", "0.0333", "--frames", "8", "--platform", identity,
                                     "--scripts", data / "game", "--data", data / identity});
        EXPECT_EQ(run.output, "loose\n") << identity << run.log;
    }
}

TEST_F(UpdatedAppTest, APhoneTooSaysWhatLivesAndThatTheRunHasFailed) {
    platform = "android";
    publish(0);
    play();
    EXPECT_NE(last.log.find("nothing is left living"), std::string::npos) << last.log;
    // The picture is to be saved under the name of a folder that the first run has made. That
    // write can't succeed, and the exit status has to say so.
    ProgramRun run = runProgram({"--headless", "--frames", "8", "--platform", platform, "--content", server.app(),
                                 "--data", data.path(), "--screenshot", data / "files"});
    EXPECT_EQ(run.status, 1) << run.log;
}

struct QuitTest : InstalledApp, ::testing::TestWithParam<int> {};

TEST_P(QuitTest, ItEndsCleanlyInTheMiddleOfTheLaunch) {
    publish(0);
    publish(1);
    // The seven parameters share out the frame counts: 1 takes 1, 8, 15, 22 and 29, and 7 takes 7,
    // 14, 21 and 28. Together they try each count from 1 to 29 once.
    for (int frames = GetParam(); frames < 30; frames += 7) {
        // Without the cache each run is a first start again, with a patch to fetch; otherwise an
        // earlier run could leave it little to be interrupted in.
        Files::remove(data / "files");
        ProgramRun run = runProgram(arguments(frames));
        EXPECT_EQ(run.status, 0) << frames << run.log;
        EXPECT_NE(run.log.find("nothing is left living"), std::string::npos) << frames << run.log;
    }
}

INSTANTIATE_TEST_SUITE_P(AfterFrame, QuitTest, ::testing::Range(1, 8));

/// `--gtest_repeat=N --gtest_shuffle` makes N times as many kills, at other moments.
struct KilledAppTest : InstalledApp, ::testing::TestWithParam<int> {
    using Seconds = std::chrono::duration<double>;

    std::size_t any(std::size_t count) { return chance() % count; }

    /// One file of the server goes wrong in one way.
    void spoilServer() {
        const std::string patch = std::to_string(published.patch) + ".pkg";
        const std::string files[] = {published.clientConf, published.patches + "/Patches.json",
                                     published.patches + "/" + patch, published.patches + "/0_" + patch};
        const std::string& path = files[any(std::size(files))];
        HttpAnswer answer = server.http.file(path);
        switch (any(6)) {
            case 0: answer = {"<html>Welcome to our hotel</html>"}; break;
            case 1: answer = {R"({"error": "busy"})"}; break;
            case 2: answer.breakAfter = answer.body.size() / 2; break;
            case 3: answer.pauseAfter = answer.body.size() / 2, answer.pause = 30; break;
            // Packages alone get a damaged byte: the list states a checksum for each of them,
            // whereas in a JSON file a changed digit could still read as a valid value.
            case 4: answer.flipAt = path.ends_with(".pkg") ? any(answer.body.size()) : 0; break;
            default: break;  // or in none
        }
        server.http.answer(path, answer);
    }

    void startAndKill(Seconds after) {
        std::vector<std::string> words = arguments();
        words.insert(words.begin(), program());
        std::vector<char*> pointers;
        // The array points into the strings of words, so words must not change until the process
        // is spawned. The null pointer added afterwards marks the end, as posix_spawn takes no
        // count.
        for (std::string& word : words) pointers.push_back(word.data());
        pointers.push_back(nullptr);
        posix_spawn_file_actions_t quiet;
        posix_spawn_file_actions_init(&quiet);
        for (int stream : {1, 2}) posix_spawn_file_actions_addopen(&quiet, stream, "/dev/null", O_WRONLY, 0);
        pid_t process = 0;
        const int failure = posix_spawn(&process, pointers[0], &quiet, nullptr, pointers.data(), environ);
        posix_spawn_file_actions_destroy(&quiet);
        ASSERT_EQ(failure, 0);
        std::this_thread::sleep_for(after);
        // SIGKILL can't be caught, so the program gets no chance to finish a file or tidy up.
        // waitpid then makes sure that it is gone before the next start uses the same data folder.
        // If it had ended already, its number stays reserved until that call, so no other process
        // is hit.
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }

    // The seed joins that of the run with the parameter: run seed 7 and parameter 3 give 703. With
    // fewer than 100 parameters no two of them share a seed, within a run or across runs.
    std::mt19937 chance{static_cast<unsigned>(::testing::UnitTest::GetInstance()->random_seed() * 100 + GetParam())};
};

TEST_P(KilledAppTest, TheNextStartIsInTheGameWithTheRightContent) {
    // The remainders by 3 and by 2 go through the six pairs of platform and switches with the
    // parameters 0 to 5; 6 to 9 repeat the first four.
    platform = std::array{"windows", "android", "iphone"}[GetParam() % 3];
    server.what.remote["func_open"] = std::array{"66,76,117", "68,76,117"}[GetParam() % 2];
    publish(0);
    // A guess until a full start has been timed. After that the kill falls at a random point of a
    // launch as long as the last one: a draw of 250 means after a quarter of it.
    Seconds wholeLaunch(1);
    for (int edition = 1; edition <= 3; ++edition) {
        if (any(3) == 0) Files::remove(data / "files");
        // The edition seeds the noise, so the content differs from round to round and the packages
        // have some size for a download to be broken off in.
        server.resource("ballast.txt", noise(300'000, edition));
        publish(edition);
        spoilServer();
        startAndKill(wholeLaunch * (any(1000) / 1000.0));
        // The server is sound again before the program is started for good: the question is
        // whether it recovers from what the killed run has left on the disk.
        server.http.forgetAnswers();
        const auto begin = std::chrono::steady_clock::now();
        ASSERT_EQ(play(), std::to_string(edition) + "\n") << last.log;
        wholeLaunch = std::chrono::steady_clock::now() - begin;
    }
}

INSTANTIATE_TEST_SUITE_P(Thrice, KilledAppTest, ::testing::Range(0, 10));

}  // namespace
}  // namespace dorvo::testing
