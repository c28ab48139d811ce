/*
 * Runs the real program against a local server and has its script quit while several kinds of
 * download and request are under way. Each run must exit with status 0, log no exception, report
 * that no object is left and leave no file under the checked target names. The quit comes after a
 * different number of frames each time, to catch the transfers at different stages.
 */
#include <gtest/gtest.h>

#include "../../tools/serving/HttpServer.h"
#include "engine/files/Files.h"
#include "engine/object/Text.h"
#include "support/Paths.h"
#include "support/Program.h"

namespace dorvo {
namespace {

TEST(QuitWhileDownloadingTest, TheProgramEndsCleanlyAndNothingIsLeftLiving) {
    testing::HttpServer server;
    // The server stops halfway, after 50,000 of 100,000 bytes, so that a quit can fall into a
    // transfer that has begun but can't finish yet.
    server.answer("/file", {.body = testing::noise(100'000), .pauseAfter = 50'000, .pause = 200});
    // ADDRESS, FOLDER and FRAMES are replaced as plain text before the script is saved, so these
    // words may not be used for anything else in it. The requests are kept in locals or not at
    // all, which leaves the script without a lasting hold on them.
    const std::string script = R"(
        GameMain = GameMain or {}
        local function request(name)
            local request = ResTempData.New()
            request.url, request.clientURL = "ADDRESS", "FOLDER/" .. name
            request.crc, request.needLoadBytes = "1", 100000
            return request
        end
        function GameMain.Start()
            local proxy = DownloadFileProxy.New()
            proxy:downfile(request("file"))
            proxy:startFrame()
            DownloadFileProxy.New():downfile(request("unheard"))
            DorvoLoadPKGManager.New(false):load(request("piece"))
            DorvoLoadPKGManager.New(true):load(request("segments"))
            DorvoHttp.New():post("ADDRESS")
            DorvoHttp.New():sendPostByThread("ADDRESS")
            DorvoHttp2.New():gett("ADDRESS")
            print("all begun")
            Looper.Start(function()
                for _ = 1, FRAMES do coroutine.yield() end
                Application.Quit()
            end)
        end)";
    // With "0" the coroutine never yields and quits as soon as it runs. The limit of 100 frames
    // below leaves room for the longest wait of 15.
    for (const char* frames : {"0", "2", "15"}) {
        testing::TemporaryFolder folder;
        const std::string placed =
            text::replace(text::replace(script, "FOLDER", folder.path()), "ADDRESS", server.url("/file"));
        Files::write(folder / "scripts/GameMain.lua", text::replace(placed, "FRAMES", frames));
        const testing::ProgramRun run = testing::runProgram(
            {"--headless", "--living", "--frames", "100", "--scripts", folder / "scripts", "--data", folder / "data"});
        EXPECT_EQ(run.status, 0) << run.log;
        // The line is printed after the last request is made, so it also proves that no call
        // before it failed.
        EXPECT_EQ(run.output, "all begun\n") << run.log;
        EXPECT_EQ(run.log.find("exception"), std::string::npos) << run.log;
        EXPECT_NE(run.log.find("nothing is left living"), std::string::npos) << run.log;
        EXPECT_FALSE(Files::exists(folder / "file") || Files::exists(folder / "piece") ||
                     Files::exists(folder / "segments"));
    }
}

}  // namespace
}  // namespace dorvo
