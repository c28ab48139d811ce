/*
 * Drives the download pool through real loaders, from a full pool with a waiting line to an empty
 * one. Each load gets its own numbered file, and that number is also its index in loads, so the
 * checks can follow one loader through the line.
 */
#include <gtest/gtest.h>

#include "../resources/LoadTest.h"
#include "config/DorvoEngConfig.h"
#include "net/download/DownloadFile.h"
#include "net/download/DownloadThreadPool.h"

namespace dorvo::testing {
namespace {

using DownloadPoolTest = LoadTest;

TEST_F(DownloadPoolTest, ServesMoreLoadersThanItHasWorkers) {
    DorvoLoader::load_flag2 = true;
    DorvoEngConfig::targetFrameRate = 100'000;  // loaders count their patience in frames, which race here
    const std::string content = noise(4000);
    std::vector<Asked> loads;
    auto load = [&](const HttpAnswer& answer) {
        const std::string name = std::to_string(loads.size()) + ".bin";
        server.answer("/" + name, answer);
        Ref<ResTempData> asked = request(server.url("/" + name), Type::Texture2D_t);
        asked->clientURL = folder / name;
        asked->onlyDownload = true;
        loads.push_back(ask(asked));
    };
    for (int i = 0; i < 31; ++i) load({.body = content, .pauseAfter = 1000, .pause = 100});
    // These become 31 to 34, and the 404 is number 32.
    for (int status : {200, 404, 200, 200}) load({content, status});
    ASSERT_TRUE(framesUntil([] { return DownloadThreadPool::pools.size() == 4; }, 30));
    EXPECT_EQ(DownloadThreadPool::downs.size(), 31u);

    loads[33].loader->unload();  // in line
    loads[0].loader->unload();   // its place serves the others in turn, also after one that fails
    // 34 is the last in line, so its success means that the failure of 32 didn't block the place.
    EXPECT_EQ(loads[34].end(), "ok");
    EXPECT_EQ(loads[31].end() + " " + loads[32].end(), "ok error");
    EXPECT_TRUE(view(Files::read(folder / "34.bin")) == content);
    // It left the line before its turn, so the server was never asked.
    EXPECT_EQ(server.ranges("/33.bin"), "");

    for (int i = 1; i < 31; ++i) loads[i].loader->unload();
    EXPECT_TRUE(DownloadThreadPool::downs.empty());
    // The two are 31.bin and 34.bin; parts of the stopped downloads may take a moment to vanish.
    EXPECT_TRUE(framesUntil([&] { return Files::list(folder.path()).size() == 2; }, 30));  // no part is left
    for (int silent : {0, 1, 33}) EXPECT_EQ(*loads[silent].heard, "") << silent;
}

}  // namespace
}  // namespace dorvo::testing
