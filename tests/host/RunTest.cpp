#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <thread>

#include "engine/drawing/Picture.h"
#include "engine/files/Files.h"
#include "support/Paths.h"
#include "support/Pictures.h"
#include "support/Program.h"

namespace dorvo::testing {
namespace {

// Builds and starts what players get, so it takes its time: .ci/run asks for it by name.
TEST(RunTest, DISABLED_AnEmptyPhoneComesIntoTheDressingRoom) {
    const TemporaryFolder folder;
    const ProgramRun run = runCommand(sourceFolder() + "/run",
                                      {"--headless", "--platform", "android", "--data", folder / "phone", "--size",
                                       "640x1136", "--frames", "600", "--screenshot", folder / "last.png"});
    EXPECT_EQ(run.status, 0) << run.log;
    EXPECT_EQ(run.log.find("exception: "), std::string::npos) << run.log;
    const std::optional<Picture> picture = Picture::decode(Files::read(folder / "last.png"));
    ASSERT_TRUE(picture) << run.log;
    EXPECT_TRUE(looksLike(*picture, "dressing_room", 0.05));  // she breathes, and the cat wags its tail
}

/// A project that is built in a second, by one at a time. Its program says where its sources lie.
constexpr const char* smallProject = R"(
cmake_minimum_required(VERSION 3.25)
project(dorvo NONE)
option(DORVO_SANITIZE "")
file(WRITE ${CMAKE_BINARY_DIR}/dorvo "#!/bin/sh\necho '${CMAKE_SOURCE_DIR}${LEFT_OVER}'")
file(CHMOD ${CMAKE_BINARY_DIR}/dorvo PERMISSIONS OWNER_READ OWNER_EXECUTE)
add_custom_target(dorvo COMMAND mkdir busy COMMAND sleep 0.5 COMMAND rmdir busy)
foreach(name reference make_content serve_content)
  add_custom_target(${name})
endforeach()
)";

TEST(RunTest, ACopyIsBuiltAnewAndByOneAtATime) {
    const TemporaryFolder folder;
    const std::string first = folder / "first", copy = folder / "dorvo (1)";
    for (const char* file : {"run", "tools/build", "tools/install"}) {
        std::filesystem::create_directories(std::filesystem::path(first + "/" + file).parent_path());
        std::filesystem::copy(sourceFolder() + "/" + file, first + "/" + file);
    }
    Files::write(first + "/CMakeLists.txt", smallProject);
    // An attempt that was interrupted, with another compiler: going on from there cmake forgets the sanitizers.
    Files::write(first + "/build/release/CMakeCache.txt",
                 "dorvo_SOURCE_DIR:STATIC=" + first + "\nLEFT_OVER:STRING=something\n");
    EXPECT_EQ(runCommand(first + "/run", {"--help"}).output, first + "\n");

    std::filesystem::copy(first, copy, std::filesystem::copy_options::recursive);
    std::jthread another([&] { EXPECT_EQ(runCommand(copy + "/run", {"--help"}).output, copy + "\n"); });
    EXPECT_EQ(runCommand(copy + "/run", {"--help"}).output, copy + "\n");
}

/// Stand-ins for what `tools/play` starts. The server's number is its address and its certificate, and the game says at
/// its end which it finds in the app, in the server's configuration and in the certificate.
constexpr std::pair<const char*, const char*> standIns[] = {
    {"serve_content", R"(echo $$ >"$3"; echo $$; exec sleep 9)"},
    {"make_content", R"(for folder in "$2" "$3"; do
                          mkdir -p "$folder"; rm -f "$folder/address"; echo $1 >"$folder/address"
                        done)"},
    {"dorvo", R"(sleep 1; cat "$2/address" "$2/../server/address" "$DORVO_CERTIFICATE")"}};

void writeStandIn(const std::string& path, const std::string& script) {
    Files::write(path, "#!/bin/sh\n" + script);
    std::filesystem::permissions(path, std::filesystem::perms::owner_all);
}

TEST(RunTest, GamesThatPlayAtOnceKeepTheirServers) {
    const TemporaryFolder folder;
    for (const auto& [name, script] : standIns) writeStandIn(folder / name, script);
    std::string found[2];
    {
        std::vector<std::jthread> games;
        for (std::string& one : found)
            games.emplace_back(
                [&] { one = runCommand(sourceFolder() + "/tools/play", {folder.path(), folder / "play"}).output; });
    }
    for (const std::string& one : found) EXPECT_TRUE(std::regex_match(one, std::regex("(\\d+\n)\\1\\1"))) << one;
    EXPECT_NE(found[0], found[1]);
}

TEST(RunTest, AGameThatIsEndedByAKeyLeavesNothingOfItsOwn) {
    const TemporaryFolder folder;
    for (const auto& [name, script] : standIns) writeStandIn(folder / name, script);
    for (const std::string key : {"INT", "QUIT"}) {  // they reach all that the terminal has started
        writeStandIn(folder / "dorvo", "ulimit -c 0; kill -" + key + " 0");
        runCommand("/usr/bin/setsid", {"--wait", sourceFolder() + "/tools/play", folder.path(), folder / "play"});
        const auto isClean = [&] {
            return std::ranges::none_of(Files::list(folder / "play"),
                                        [](const auto& entry) { return entry->name().starts_with("game."); });
        };
        for (int i = 0; i < 50 && !isClean(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(100));
        EXPECT_TRUE(isClean()) << key;
    }
}

}  // namespace
}  // namespace dorvo::testing
