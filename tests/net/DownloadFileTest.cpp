/*
 * Checks the download workers, the pool that shares them out and the proxy that turns their
 * messages into events. A worker reports through three queues, and the fixture sees a message only
 * when pump() runs, so a test can look at a queue's Count() before anything is handled.
 * DownloadFile takes one request, writes to a ".tmp" file and replaces the target at the end,
 * whereas DownloadFile2 takes many and continues the target itself. Answers that stall after 1000
 * of 4000 bytes hold a download at 25% while a test acts on it.
 */
#include <gtest/gtest.h>

#include <regex>

#include "../../tools/serving/HttpServer.h"
#include "core/DorvoEventEnum.h"
#include "core/TimeManager.h"
#include "engine/data/Checksum.h"
#include "engine/files/Files.h"
#include "engine/scene/World.h"
#include "net/download/DownloadFile.h"
#include "net/download/DownloadFile2.h"
#include "net/download/DownloadFileProxy.h"
#include "net/download/DownloadThreadPool.h"
#include "resources/ResTempData.h"
#include "support/Frames.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

using testing::framesUntil;
using testing::HttpAnswer;

class DownloadFileTest : public ::testing::Test {
protected:
    // Runs before the members are destroyed, so workers still winding down can use the server, the
    // folder and the queues until they are joined.
    ~DownloadFileTest() override { EXPECT_TRUE(Worker::joinAll(20)); }

    // A message without data is recorded by its name alone, "error", while one with empty data
    // gets a colon, "complete:". The tests tell the two apart.
    Ref<RequestMessageQueue> queue(const std::string& name) {
        return create<RequestMessageQueue>(name, [this, name](const Ref<Object>&, const Value& data) {
            if (name == "progress")
                percents.push_back(data.single());
            else
                told.push_back(name + (data.isNone() ? "" : ":" + data.text() + std::string(view(data.bytes()))));
        });
    }
    // An empty target must stay empty and not become the folder's own path, since it asks for a
    // download into memory.
    DownloadRequest request(const std::string& path, const std::string& target, const std::string& crc = "") {
        return {server.url(path), target.empty() ? "" : folder / target, progress, complete, error, crc};
    }
    void pump() {
        for (const auto& one : {progress, complete, error}) one->pump();
    }
    /// The next message that ends a download.
    std::string outcome() {
        // Forgets what was told before, then handles messages until one completes or fails.
        // Progress goes to percents and doesn't end the wait.
        told.clear();
        return framesUntil([&] { return pump(), !told.empty(); }, 20) ? told[0] : "nothing";
    }
    /// The words for a cut answer are curl's own, and change.
    void expectOutcome(const std::string& pattern) {
        // Called once and kept, because outcome() uses up the message. regex_match needs the whole
        // text to fit, so the pattern "error" accepts only an error without words.
        const std::string found = outcome();
        EXPECT_TRUE(std::regex_match(found, std::regex(pattern))) << found << " isn't " << pattern;
    }
    // A missing file gets its own words, so it can't be mistaken for an empty one.
    std::string content(const std::string& name) {
        return Files::isFile(folder / name) ? std::string(view(Files::read(folder / name))) : "no file";
    }
    // Watches the size on disk without pumping, so messages stay in their queues.
    bool reaches(const std::string& name, std::int64_t size) {
        return framesUntil([&] { return Files::size(folder / name) == size; }, 20);
    }

    testing::TemporaryFolder folder;
    testing::HttpServer server;
    // crc is computed from file and therefore has to be declared after it.
    const std::string file = testing::noise(4000), crc = std::to_string(checksum::crc32(file));
    const HttpAnswer stuck{.body = file, .pauseAfter = 1000, .pause = 100};
    std::vector<std::string> told;
    std::vector<float> percents;
    Ref<RequestMessageQueue> progress = queue("progress"), complete = queue("complete"), error = queue("error");
};

TEST_F(DownloadFileTest, ReplacesItsTargetWithAWholeFileOnly) {
    struct Case {
        HttpAnswer answer;
        std::string target, outcome, content;
    };
    // The completion carries the text only for the target ending in ".json"; "a.png" and
    // "list.json.zip" bring an empty one. In the failing cases the target keeps "old". The last
    // one breaks after 1 of 4 bytes, so 3 are named as missing.
    const Case cases[] = {
        {{"[1]"}, "a/list.json", R"(complete:\[1\])", "[1]"},
        {{.body = "packed", .compressed = true}, "a.png", "complete:", "packed"},
        {{"[1]"}, "list.json.zip", "complete:", "[1]"},
        {{"gone", 404}, "b.png", "error:HTTP 404 Not Found", "old"},
        {{"elsewhere", 302}, "b.png", "error:HTTP 302 brings no file", "old"},
        {{"01", 206, {{"Content-Range", "bytes 0-1/9"}}},
         "b.png",
         "error:the answer is only a part of the file",
         "old"},
        {{.body = "0123", .breakAfter = 1}, "b.png", "error:.* 3 bytes .*", "old"},
    };
    for (const Case& one : cases) {
        server.answer("/file", one.answer);
        Files::write(folder / one.target, "old");
        // A leftover part must neither be continued nor survive, whether the download succeeds or
        // fails.
        Files::write(folder / (one.target + ".tmp"), "what an earlier start has left");
        Ref<DownloadFile> worker = create<DownloadFile>();
        worker->push(request("/file", one.target));
        expectOutcome(one.outcome);
        EXPECT_EQ(content(one.target), one.content) << one.outcome;
        EXPECT_EQ(content(one.target + ".tmp"), "no file") << one.outcome;
        EXPECT_TRUE(worker->hasEnded());
    }
    EXPECT_EQ(server.questions()[0].header("Accept-Language"), "zh-cn");

    server.answer("/file", {"new"});
    // Makes "taken" a folder, so the finished download can't be put in its place and must end as
    // an error.
    Files::write(folder / "taken/inside", "a folder is in the way");
    create<DownloadFile>()->push(request("/file", "taken"));
    EXPECT_TRUE(outcome().starts_with("error:"));
}

TEST_F(DownloadFileTest, DownloadsIntoMemoryAndTellsOnlyTheNewestProgress) {
    const std::string large(2'000'000, 'x');
    server.answer("/file", {large});
    Ref<DownloadFile> worker = create<DownloadFile>();
    worker->push(request("/file", ""));
    // Waits without pumping, so that progress piles up unread. A single message left, with the
    // value 100, shows that newer progress replaces older.
    ASSERT_TRUE(framesUntil([&] { return complete->Count() == 1; }, 20));
    EXPECT_EQ(progress->Count(), 1);
    // Compared inside EXPECT_TRUE so that a failure doesn't print two million characters.
    EXPECT_TRUE(outcome() == "complete:" + large);
    EXPECT_EQ(percents, std::vector<float>{100});
    EXPECT_TRUE(worker->getContStr() == large);

    // A worker is used up after one request; a second push is answered with an error and not
    // silently lost.
    worker->push(request("/file", ""));
    EXPECT_EQ(outcome(), "error:the download worker has ended");
}

TEST_F(DownloadFileTest, IsStoppedWithoutAWordAndGivesUpOnASilentServer) {
    server.answer("/stuck", stuck);
    server.answer("/file", {file});
    for (std::string path : {"/stuck", "/file"}) {
        Ref<DownloadFile> worker = create<DownloadFile>();
        worker->push(request(path, "a"));
        // Two moments to stop at: in the middle of the transfer, and when the completion is
        // already queued but not yet handled. In the second case stopload() has to take back the
        // queued message too.
        ASSERT_TRUE(path == "/stuck" ? reaches("a.tmp", 1000) : framesUntil([&] { return complete->Count() == 1; }));
        // The target fits but the address doesn't, so this call must leave the worker alone.
        worker->stopload(server.url("/other"), folder / "a");
        EXPECT_FALSE(worker->isKilled());
        worker->stopload(server.url(path), folder / "a");
        // The part isn't deleted by the time stopload() returns, so its removal has to be waited
        // for.
        ASSERT_TRUE(framesUntil([&] { return !Files::exists(folder / "a.tmp"); }));
        pump();
        EXPECT_TRUE(told.empty() && percents.empty()) << path;
    }

    DownloadWorker::longestSilence = 0.3;
    create<DownloadFile>()->push(request("/stuck", "b"));
    EXPECT_EQ(outcome(), "error:Request timeout");
}

// The least a pool client needs. The pool calls startDownload() once it has a worker to give, so a
// null worker means the loader is still in line.
class Loader : public Object, public IDownloadClient {
public:
    static void describe(ClassOf<Loader>& it) { it.extends<Object>(); }
    explicit Loader(DownloadRequest request) : request(std::move(request)) {}
    void startDownload(const Ref<DownloadFile>& given) override { (worker = given)->push(request); }

    DownloadRequest request;
    Ref<DownloadFile> worker;
};

TEST_F(DownloadFileTest, LoadersWaitInLineUntilAWorkerLeavesThePool) {
    server.answer("/stuck", stuck);
    server.answer("/file", {file});
    std::vector<Ref<Loader>> loaders;
    // Loaders 0 to 30 stall and take all 31 places, which leaves 31 to 35 waiting. Number 33
    // leaves the line before its turn.
    for (int i = 0; i < 36; ++i) {
        loaders.push_back(create<Loader>(request(i < 31 ? "/stuck" : "/file", std::to_string(i))));
        DownloadThreadPool::add(loaders.back());
    }
    EXPECT_EQ(DownloadThreadPool::downs.size(), 31u);
    EXPECT_EQ(DownloadThreadPool::pools.size(), 5u);
    DownloadThreadPool::downloadUnload(loaders[33]);

    TimeManager::setPauseGame(true);
    loaders[0]->worker->unload();  // one place, for all four in turn
    // Loaders 31, 32, 34 and 35 pass one after another through the place of loader 0. When the
    // last has left, 30 stalled ones remain. The game is paused, so the pool may not depend on
    // running game time.
    ASSERT_TRUE(framesUntil([&] { return complete->Count() == 4 && DownloadThreadPool::downs.size() == 30; }, 30));
    EXPECT_FALSE(loaders[33]->worker);
    EXPECT_TRUE(content("35") == file);
    DownloadThreadPool::killsAllDown();
    EXPECT_TRUE(loaders[1]->worker->isKilled());
    EXPECT_EQ(error->Count(), 0);
}

TEST_F(DownloadFileTest, TheProxyTellsEachOfItsDownloadsByEvents) {
    server.answer("/file", {file});
    server.answer("/stuck", stuck);
    Ref<DownloadFileProxy> proxy = create<DownloadFileProxy>();
    for (const char* name : {DorvoEventEnum::onProgressEvent, DorvoEventEnum::onCompleteEvent})
        proxy->addEventListener(name, [&](DorvoEvent& event) {
            // Progress comes as a number with a percentage, the end as the request itself with the
            // error's words or nothing. That makes "0.25 25%", "/file " with its trailing space,
            // and "/none HTTP 404 Not Found", the last also through onCompleteEvent.
            EXPECT_EQ(event.target, Value(proxy));
            Ref<ResTempData> asked = event.data.as<ResTempData>();
            told.push_back((asked ? asked->dataStr : event.data.toText()) + " " + event.data2.toText());
        });
    auto tells = [&](const std::string& path, const std::string& last) {
        Ref<ResTempData> asked = create<ResTempData>();
        // The inner assignment labels the request with its path, which the listener prints later.
        asked->url = server.url(asked->dataStr = path);
        asked->clientURL = folder / "a";
        proxy->downfile(asked);
        proxy->startFrame();
        return framesUntil([&] { return !told.empty() && told.back() == last; }, 20);
    };
    TimeManager::setPauseGame(true);
    EXPECT_TRUE(tells("/stuck", "0.25 25%"));
    // Starts while the stalled download still holds the same target, so the proxy has to drop the
    // old one for the new.
    EXPECT_TRUE(tells("/file", "/file "));
    EXPECT_TRUE(content("a") == file);
    EXPECT_TRUE(tells("/none", "/none HTTP 404 Not Found"));
    EXPECT_TRUE(tells("/stuck", "0.25 25%"));
    proxy->Dispose();
    EXPECT_TRUE(framesUntil([&] { return !Files::exists(folder / "a.tmp"); }));
}

TEST_F(DownloadFileTest, TheResumingWorkerKeepsWhatIsShortAndDeletesWhatIsWrong) {
    const std::string half = file.substr(0, 2000);
    struct Case {
        const char* name;
        std::string before;
        HttpAnswer answer;
        std::string crc, range, outcome, after;
    };
    // The range shows what the worker kept: 2000 bytes ask for "2000-", but a crumb of 5 is thrown
    // away and asks for "0-". A short file stays for the next try, while a wrong checksum, a byte
    // too many or a tiny answer deletes it. Without a length even a whole file ends as an error,
    // though it is kept. When the server starts 77 bytes early, the overlap must not be written
    // twice.
    const Case cases[] = {
        {"a crumb", "12345", {file}, crc, "0-", "complete:", file},
        {"a half", half, {file}, crc, "2000-", "complete:", file},
        {"ranges ignored", half, {.body = file, .ranged = false}, "", "2000-", "complete:", file},
        {"an earlier range", half, {.body = file, .rangeEarlier = 77}, "", "2000-", "complete:", file},
        {"a shorter range", "", {.body = file, .rangeAtMost = 2000}, "", "0-", "error", half},
        {"packed", "", {.body = file, .compressed = true}, crc, "0-", "complete:", file},
        {"finished before", file, {file}, crc, "4000-", "complete:", file},
        {"finished, but another", testing::noise(4000, 2), {file}, crc, "4000-", "error", "no file"},
        {"too long", file + "x", {file}, "", "4001-", "error", "no file"},
        {"a redirect",
         half,
         {"see there", 302, {{"Location", "/"}}},
         "",
         "2000-",
         "error:HTTP 302 brings no file",
         half},
        {"no length", "", {.body = file, .ranged = false, .withLength = false}, "", "0-", "error", file},
        {"cut off", "", {.body = file, .breakAfter = 2000}, crc, "0-", "error:.* 2000 bytes .*", half},
        {"a wrong byte", "", {.body = file, .flipAt = 9}, crc, "0-", "error", "no file"},
        {"too small", "", {"123"}, "", "0-", "error", "no file"},
    };
    // One worker serves every case, so each also shows that the failure before it left nothing
    // behind.
    Ref<DownloadFile2> worker = create<DownloadFile2>();
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        Files::write(folder / "a", one.before);
        server.answer("/file", one.answer);
        worker->push(request("/file", "a", one.crc));
        expectOutcome(one.outcome);
        EXPECT_EQ(server.questions().back().header("Range"), "bytes=" + one.range);
        EXPECT_TRUE(content("a") == one.after);
    }
    EXPECT_EQ(server.questions()[0].version, "HTTP/1.0");
    worker->killThread();
}

TEST_F(DownloadFileTest, TheResumingWorkerLeavesAStalledDownloadForTheNext) {
    server.answerInTurn("/file", {stuck, stuck, {file}});
    Ref<DownloadFile2> worker = create<DownloadFile2>();
    worker->push(request("/file", "a", crc));
    // Waits behind the first request and names no queues of its own.
    worker->push({.httpURL = server.url("/file"), .clientURL = folder / "a"});
    ASSERT_TRUE(framesUntil([&] { return pump(), !percents.empty() && percents.back() == 25; }, 20));
    // After the first call, four more find silence and are still tolerated; the sixth call below
    // ends the download.
    for (int check = 0; check < 5; ++check) worker->checkTimeout();  // the first of them finds progress
    EXPECT_EQ(error->Count(), 0);
    EXPECT_EQ(worker->getDownTotal(), 1);
    worker->checkTimeout();
    EXPECT_EQ(outcome(), "error");

    // The second request goes on at byte 1000 and stalls after another 1000, so the file grows to
    // 2000.
    ASSERT_TRUE(reaches("a", 2000));
    framesUntil([] { return false; }, 0.3);  // it waits for bytes again
    worker->stopload(server.url("/file"), folder / "a");
    // The stopped request came without queues, yet its abort arrives in the one given with the
    // first request.
    EXPECT_EQ(outcome(), "error:Request Aborted");
    worker->push(request("/file", "a", crc));
    EXPECT_EQ(outcome(), "complete:");
    // Each attempt began where the one before had stopped, and the checksum given with the third
    // covers the bytes of all three.
    EXPECT_EQ(server.ranges("/file"), "0- 1000- 2000-");
    worker->killThread();
}

}  // namespace
}  // namespace dorvo
