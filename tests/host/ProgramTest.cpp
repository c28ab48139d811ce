/*
 * Runs the whole program as a child process and judges it from outside, by its exit status, its
 * output and its log. The fixture gives each test a folder of its own, in which the test writes
 * scripts, scenes or recordings before it starts the program on them. Status 0 stands for a good
 * end, 1 for a fault met while running and 2 for wrong options. Several tests also look for the
 * line that nothing is left living, which the run is asked for with --living.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/drawing/Picture.h"
#include "support/Paths.h"
#include "support/Program.h"

namespace dorvo::testing {
namespace {

struct ProgramTest : ::testing::Test {
    TemporaryFolder folder;

    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before the program starts.
    void write(const std::string& name, const std::string& text) { std::ofstream(folder / name) << text; }
    /// Steps through some frames without a window.
    ProgramRun run(std::vector<std::string> more, int frames = 3) {
        std::vector<std::string> all{"--headless", "--step",        "0.0333",   "--living",
                                     "--data",     folder / "data", "--frames", std::to_string(frames)};
        all.insert(all.end(), more.begin(), more.end());
        return runProgram(all);
    }
};

TEST_F(ProgramTest, ASignalQuitsInGoodOrderAndASecondOneEndsAScriptThatNeverReturns) {
    // The shell's parent is the program itself, so the script sends the signal to its own process.
    write("GameMain.lua", R"(function GameMain.Start() os.execute("kill $PPID") end)");
    // So many frames that it is the signal that ends the run, not the count.
    ProgramRun once = run({"--scripts", folder / "."}, 1'000'000);
    EXPECT_EQ(once.status, 0);
    EXPECT_TRUE(once.log.ends_with("nothing is left living\n")) << once.log;

    // Nine signals within one call of Start: "on" would be printed only if the script outlived
    // them all, so an empty output shows that it was cut off inside the loop.
    write("GameMain.lua", R"(function GameMain.Start() for i = 1, 9 do os.execute("kill $PPID") end print("on") end)");
    EXPECT_EQ(run({"--scripts", folder / "."}).output, "");
}

TEST_F(ProgramTest, AScriptStartsOnceAndRepeatsExactly) {
    write("GameMain.lua", R"(
        GameMain = {}
        function GameMain.Start()
            print("started", require("other").name)
            for i = 1, 3 do print(Engine.Random.Range(0, 1000000), math.random(1000000), os.time(), os.clock()) end
        end)");
    write("other.lua", "return {name = 'with its neighbour'}");
    ProgramRun first = run({"--scripts", folder.path(), "--seed", "7"}, 60);
    EXPECT_EQ(first.status, 0) << first.log;
    // 27 is the length of this line: 7 for "started", a tab from print, 18 for the name and the
    // line break.
    EXPECT_EQ(first.output.substr(0, 27), "started\twith its neighbour\n");
    // Searching from 1 passes over the word at 0; another one would mean that Start ran twice
    // within the 60 frames.
    EXPECT_EQ(first.output.find("started", 1), std::string::npos);
    // The output includes os.time() and os.clock(), so the runs are equal only if these, too,
    // don't follow the real clock.
    EXPECT_EQ(run({"--scripts", folder.path(), "--seed", "7"}, 60).output, first.output);
    EXPECT_NE(run({"--scripts", folder.path(), "--seed", "8"}, 60).output, first.output);
}

TEST_F(ProgramTest, WhatAScriptPrintsIsOutAtOnce) {
    // The script opens its own standard output anew and reads the first line back, which works
    // only if print has already handed it over rather than kept it in a buffer.
    write("GameMain.lua", R"(
        function GameMain.Start()
            print("first")
            print("seen: " .. tostring(io.open("/proc/self/fd/1"):read("*l")))
        end)");
    EXPECT_EQ(run({"--scripts", folder.path()}, 10).output, "first\nseen: first\n");
}

TEST_F(ProgramTest, WrongOptionsAreNamed) {
    write("bad.jsonl", "{\"at\": 0, \"key\": \"Escape\"}\n{\"at\": 1, \"key\": \"Any\"}\n");
    write("flat.jsonl", "\n{\"at\": 0, \"tap\": 3}\n");
    std::filesystem::create_directory(folder / "closed");
    // The link's target is relative to its own folder, so it leads to itself and can't be opened.
    std::filesystem::create_symlink("GameMain.lua", folder / "closed/GameMain.lua");  // unreadable, even for root
    write("bad.json", "{\"values\": 3}");
    // The text in `says` must appear in the log. A size is split at its x: 0x9 gives a width of 0,
    // and the message names just that part, while 640 has no x and is refused as a whole.
    struct Case {
        std::vector<std::string> arguments;
        std::string says;
    } cases[] = {
        {{"--fast"}, "there is no option --fast"},
        {{"--seed"}, "--seed needs a value"},
        {{"--seed", "x"}, "--seed: 'x' is no number"},
        {{"--step", "0"}, "--step: '0' is no number"},
        {{"--step", "nan"}, "--step: 'nan' is no number"},
        {{"--frames", "-1"}, "--frames: '-1' is no number"},
        {{"--size", "640"}, "--size: '640' is no size"},
        {{"--size", "0x9"}, "--size: '0' is no number"},
        {{"--platform", "toaster"}, "--platform: there is no platform 'toaster'"},
        {{"--content", folder / "none"}, "--content: there is no folder"},
        {{"--scripts", folder.path()}, "--scripts: there is no file"},
        {{"--input", folder / "bad.jsonl"}, "bad.jsonl:2: there is no key \"Any\""},
        {{"--scripts", folder / "closed"}, "--scripts: can't read"},
        {{"--input", folder / "flat.jsonl"}, "flat.jsonl:2: 'tap' must be a list of 2 numbers"},
        {{"--sdk", folder / "bad.json"}, "bad.json: 'values' is of the wrong kind"},
    };
    for (const Case& one : cases) {
        // Not by run(), whose own --step and --frames would stand before the arguments under test.
        ProgramRun result = runProgram(one.arguments);
        EXPECT_EQ(result.status, 2) << one.says;
        EXPECT_NE(result.log.find("dorvo: "), std::string::npos);
        EXPECT_NE(result.log.find(one.says), std::string::npos) << result.log;
        // One line break means one line: the message comes without a usage text or anything else
        // around it.
        EXPECT_EQ(std::count(result.log.begin(), result.log.end(), '\n'), 1) << result.log;
    }
}

TEST_F(ProgramTest, HelpNamesEveryOption) {
    ProgramRun help = runProgram({"--help"});
    EXPECT_EQ(help.status, 0);
    for (const char* name : {"content", "data", "scripts", "platform", "headless", "step", "seed", "frames", "size",
                             "screenshot", "input", "sdk", "living"})
        EXPECT_NE(help.output.find("--" + std::string(name)), std::string::npos) << name;
}

TEST_F(ProgramTest, ItEndsCleanlyAfterAnyFrame) {
    // Several lengths, so that the end also comes while early frames may have left work under way.
    for (int frames : {1, 2, 3, 5, 8}) {
        ProgramRun result = run({}, frames);
        EXPECT_EQ(result.status, 0) << result.log;
        EXPECT_NE(result.log.find("nothing is left living"), std::string::npos) << result.log;
    }
}

TEST_F(ProgramTest, AFaultInWhatItStartsWithIsSaidInOneLine) {
    std::filesystem::create_directories(folder / "scenes");
    struct Case {
        const char* scene;
        const char* says;
    } cases[] = {
        {"[{\"name\": ", "scene first"},
        {R"([{"name": "a", "Toaster": {}}])", "Toaster"},
        {R"([{"name": "a", "children": [{"name": "b", "SphereCollider": {"radius": "wide"}}]}])",
         "SphereCollider.radius"},
        {R"([{"name": "a", "SphereCollider": {"colour": 1}}])", "no field colour"},
    };
    for (const Case& one : cases) {
        // Each case overwrites the same scene, which the program loads as its first one from the
        // content folder.
        write("scenes/first.scene", one.scene);
        ProgramRun result = run({"--content", folder.path()});
        EXPECT_EQ(result.status, 1);
        EXPECT_NE(result.log.find(one.says), std::string::npos) << result.log;
        // Even a failed start has to take down what it had already built.
        EXPECT_NE(result.log.find("nothing is left living"), std::string::npos) << result.log;
    }
}

TEST_F(ProgramTest, AFaultInTheMainScriptIsSaidWithItsPlace) {
    write("GameMain.lua", "GameMain = {}\nfunction GameMain.Start() local a = nil + 1 end");
    ProgramRun result = run({"--scripts", folder.path()}, 10);
    EXPECT_EQ(result.status, 0);
    EXPECT_NE(result.log.find("GameMain:2: attempt to perform arithmetic on a nil value"), std::string::npos)
        << result.log;
}

TEST_F(ProgramTest, WithoutADisplayEachUserGetsAPictureOfTheirOwn) {
    // The child inherits both variables. SDL has no driver of this name, so no window can open,
    // although --headless isn't given.
    setenv("SDL_VIDEODRIVER", "none", 1);
    setenv("TMPDIR", folder.path().c_str(), 1);
    std::filesystem::create_directory(folder / "dorvo.png");  // as little to be replaced as another user's
    const ProgramRun alone = runProgram({"--step", "0.1", "--frames", "3", "--data", folder / "data"});
    EXPECT_EQ(alone.status, 0) << alone.log;
    EXPECT_NE(alone.log.find("the last frame is in " + folder.path()), std::string::npos) << alone.log;
}

TEST_F(ProgramTest, TheLastFrameIsWrittenAsAPicture) {
    EXPECT_EQ(run({"--size", "60x40", "--screenshot", folder / "last.png"}).status, 0);
    std::ifstream stream(folder / "last.png", std::ios::binary);
    auto picture = Picture::decode(Bytes(std::istreambuf_iterator<char>(stream), {}));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width(), 60);
    EXPECT_EQ(picture->height(), 40);
    // A folder can't be written as a file, so the run must fail and name the path.
    ProgramRun failed = run({"--screenshot", folder.path()});
    EXPECT_EQ(failed.status, 1);
    EXPECT_NE(failed.log.find(folder.path() + ": "), std::string::npos);
}

}  // namespace
}  // namespace dorvo::testing
