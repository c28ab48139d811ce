/*
 * Runs package downloads against a local HTTP server whose answers are scripted, faults included,
 * and compares the errors told, the ranges asked for and the files left on the disk. The fixture
 * owns the server, a temporary folder and one front at a time; it records the front's events while
 * the tests drive frames until the download has ended or a limit is reached. One group covers
 * downloads in one piece, one those in segments, and a third what both share. The last test kills
 * a process in the middle of a download and has a second one finish it from what is left.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>
#include <set>
#include <thread>

#include "../../tools/serving/HttpServer.h"
#include "core/DorvoEventEnum.h"
#include "engine/data/Checksum.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "resources/ResTempData.h"
#include "support/Frames.h"
#include "support/Paths.h"
#include "support/Script.h"
#include "update/download/DorvoLoadPKGManager.h"
#include "update/download/DorvoLoaderPKGCURL.h"
#include "update/download/UpdateManager.h"
#include "update/download/WebRequestUtil.h"

namespace dorvo {
namespace {

using testing::framesUntil;
using testing::HttpAnswer;
using testing::HttpServer;
using testing::noise;
using Tolvane::SegmentedDownloader;
using Tolvane::WebRequestUtil;

// 8 MiB, as the range 8388608-16777215 of the second segment shows below.
constexpr std::size_t segment = SegmentedDownloader::SEGMENT_SIZE;
const HttpAnswer loginPage{.body = "<html>please log in</html>", .ranged = false};

// Describes the file as it should arrive: its length, a checksum of the whole and one for each
// segment. The last piece may be shorter than a segment, so 2 * segment + 1 bytes give three
// checksums, the third of a single byte.
Ref<ResTempData> requestFor(std::string_view file, const std::string& url, const std::string& path) {
    Ref<ResTempData> request = create<ResTempData>();
    request->url = url;
    request->clientURL = path;
    request->needLoadBytes = file.size();
    request->crc = std::to_string(checksum::crc32(file));
    for (std::size_t at = 0; at < file.size(); at += segment)
        request->crcs.push_back(checksum::crc32(file.substr(at, segment)));
    return request;
}

// A missing file, or a folder at that path, gives the text "no file", so callers can compare
// without asking first.
std::string contentOf(const std::string& path) {
    return Files::isFile(path) ? std::string(view(Files::read(path))) : "no file";
}

/// The segments that the questions from one on were about.
std::multiset<std::size_t> segmentsAsked(const HttpServer& server, std::size_t from = 0) {
    // A multiset, so that a segment fetched twice shows up in a comparison.
    std::multiset<std::size_t> asked;
    // substr(6) drops "bytes=" and stoul stops at the dash: "bytes=8388608-16777215" gives
    // 8388608, hence segment 1. It needs questions that carry a Range header, which a download in
    // one piece does not send with its first request.
    for (const auto& questions = server.questions(); from < questions.size(); ++from)
        asked.insert(std::stoul(questions[from].header("Range").substr(6)) / segment);
    return asked;
}

// Subclasses get one server and folder for the whole test, while load() swaps the front. The
// members' order matters: url is made from server and path from folder, so both must be declared
// after them.
class PackageDownloadTest : public ::testing::Test {
protected:
    PackageDownloadTest() {
        log::setPrinting(false);
        Clock::setScale(50);  // the pauses after failures
    }
    // Runs before the members go, so the front is disposed of while the record its listeners write
    // to still exists.
    ~PackageDownloadTest() override {
        if (front) front->Dispose();
    }

    /// A new front, whose events are written down.
    void load(bool inSegments, const Ref<ResTempData>& request) {
        // The old front ends before the record is cleared, so nothing it tells can slip into the
        // new download's outcome.
        if (front) front->Dispose();
        front = create<DorvoLoadPKGManager>(inSegments);
        told.clear();
        events.clear();
        // The listeners are in place before load(), because an error can be told during that very
        // call.
        for (const char* name : {DorvoEventEnum::onProgressEvent, DorvoEventEnum::onCompleteEvent,
                                 DorvoEventEnum::onErrorEvent, DorvoEventEnum::startCrcCheckEvent,
                                 DorvoEventEnum::onCheckCrcProgressEvent, DorvoEventEnum::OnDownloadCompleteEvent})
            front->addEventListener(name, [this](DorvoEvent& event) { hear(event); });
        front->load(request);
    }
    void load(bool inSegments, const std::string& file) { load(inSegments, requestFor(file, url, path)); }
    void hear(DorvoEvent& event) {
        // Keeps a reference to the event itself, so a test can look at its fields after the
        // download has ended.
        events[event.name].emplace_back(&event);
        if (event.name == DorvoEventEnum::onCompleteEvent) told += "complete";
        // An error is written as data3, with data2 in brackets unless it is zero, and then a
        // space. Error 3 with 404, followed by a completion, reads "3(404) complete"; error 13
        // with a zero reads "13 ".
        if (event.name == DorvoEventEnum::onErrorEvent)
            told += event.data3.toText() + (event.data2.int64() ? "(" + event.data2.toText() + ") " : " ");
        // Comes last, so the event is already on record when a test's hook ends or restarts the
        // download from within it.
        if (alsoHears) alsoHears(event);
    }
    /// The errors' numbers and the completion, once it has ended.
    std::string outcome() {
        // A paused download in one piece also counts as not downloading, so this would return at
        // once with what was told so far. On reaching the limit it appends "hangs", which makes
        // the comparison fail with a readable text.
        return framesUntil([&] { return !front->isDownloading(); }, 60) ? told : told + "hangs";
    }
    bool reaches(const std::string& file, std::int64_t size) {
        return framesUntil([&] { return Files::size(file) == size; }, 30);
    }
    void clearDisk() { Files::remove(folder / "update"); }
    std::size_t filesOnDisk() { return Files::list(folder / "update").size(); }

    testing::TemporaryFolder folder;
    HttpServer server;
    const std::string url = server.url("/5.pkg?v=1"), path = folder / "update/5.pkg";
    Ref<DorvoLoadPKGManager> front;
    std::string told;
    std::map<std::string, std::vector<Ref<DorvoEvent>>> events;
    std::function<void(DorvoEvent&)> alsoHears;
};

/// Each value with its kind of number.
std::string fieldsOf(const DorvoEvent& event) {
    // Writes "-" for an empty field, and marks int64 with L and single with f, so that a number of
    // the right value but the wrong type fails as well. The order is data2, data3, data4, data5,
    // data7, data9.
    std::string text;
    for (const Value& value : {event.data2, event.data3, event.data4, event.data5, event.data7, event.data9}) {
        const char* kind = value.kind() == Value::Kind::int64 ? "L" : value.kind() == Value::Kind::single ? "f" : "";
        text += (value.isNone() ? "-" : value.toText()) + kind + " ";
    }
    return text;
}

// In one piece --------------------------------------------------------------------------------------------------------

TEST_F(PackageDownloadTest, OnePieceTakesOnlyTheRightBytesWhateverTheServerDoes) {
    const std::string file = noise(1000), begun = file.substr(0, 300), other = noise(1000, 2);
    const HttpAnswer good{file};
    // tmp and inPlace are what an earlier start left in the .tmp file and at the final path; an
    // empty one means no such file. In ranges, "all" stands for a request without a range and
    // "300-" for one from byte 300 on.
    struct Case {
        const char* name;
        std::string tmp, inPlace;
        std::vector<HttpAnswer> answers;
        std::string ranges, outcome;
    };
    // A download first asks for the whole, which settles the length: a body of 1001 bytes, or a
    // 404 of the right length, ends it there with 13. The ranges follow from what .tmp holds. If
    // old bytes make the checksum fail, it starts over from 0 without telling an error, but a
    // wrong byte in a fresh download ends with 131.
    const Case cases[] = {
        {"fresh", "", "", {good}, "all 0-", "complete"},
        {"resumed", begun, "", {good}, "all 300-", "complete"},
        {"all there", file, "", {good}, "all", "complete"},
        {"in place", "", file, {good}, "", "complete"},
        {"ranges ignored", begun, "", {{.body = file, .ranged = false}}, "all 300-", "complete"},
        {"an earlier range", begun, "", {{.body = file, .rangeEarlier = 44}}, "all 300-", "complete"},
        {"short ranges", "", "", {{.body = file, .rangeAtMost = 400}}, "all 0- 400- 800-", "complete"},
        {"cut off", "", "", {good, {.body = file, .breakAfter = 300}, good}, "all 0- 300-", "13 complete"},
        {"stalled",
         "",
         "",
         {good, {.body = file, .pauseAfter = 300, .pause = 100}, good},
         "all 0- 300-",
         "13 complete"},
        {"wrong pages",
         begun,
         "",
         {good, loginPage, {other, 503}, {""}, good},
         "all 300- 300- 300- 300-",
         "13 13 13 complete"},
        {"redirected", begun, "", {good, HttpAnswer::redirect("?again"), good}, "all 300- 300-", "complete"},
        {"another version's beginning", other.substr(0, 300), "", {good}, "all 300- all 0-", "complete"},
        {"a longer version", other + "x", "", {good}, "all 0-", "complete"},
        {"another version in place", "", other, {good}, "all 0-", "complete"},
        {"a wrong byte", "", "", {{.body = file, .flipAt = 9}}, "all 0-", "131 "},
        {"wrong again", "", other, {{other}}, "all 0-", "131 "},
        {"another length", "", "", {{file + "x"}}, "all", "13 "},
        {"an error of that length", "", "", {{other, 404}}, "all", "13 "},
    };
    for (const Case& one : cases) {
        clearDisk();
        Files::createFolder(folder / "update");
        if (!one.tmp.empty()) Files::write(path + ".tmp", one.tmp);
        if (!one.inPlace.empty()) Files::write(path, one.inPlace);
        // A server for each case, so that the answers' turns and the recorded ranges start from
        // nothing.
        HttpServer own;
        own.answerInTurn("/5.pkg", one.answers);
        // Set in each case because it is static and would carry over. The stalled answer pauses
        // for 100, far beyond 2, so the silence has to end the request.
        WebRequestUtil::longestSilence = one.name == std::string("stalled") ? 2 : 30;
        alsoHears = [&](DorvoEvent& event) {
            // Skipped where the case itself put a file at the final path.
            if (event.name != DorvoEventEnum::onCompleteEvent && one.inPlace.empty()) {
                EXPECT_FALSE(Files::exists(path)) << one.name << ": in place before it was checked";
            }
        };
        load(false, requestFor(file, own.url("/5.pkg"), path));
        EXPECT_EQ(outcome(), one.outcome) << one.name;
        EXPECT_EQ(own.ranges("/5.pkg"), one.ranges) << one.name;
        const bool isComplete = one.outcome.ends_with("complete");
        // EXPECT_TRUE on a comparison, since EXPECT_EQ would print both files' raw bytes on
        // failure.
        EXPECT_TRUE(contentOf(path) == (isComplete ? file : "no file")) << one.name;
        // One file after success and none after an error, so no .tmp may stay behind either way.
        EXPECT_EQ(filesOnDisk(), isComplete ? 1u : 0u) << one.name;
    }
}

// 25 MiB are checked in blocks of 2 MiB, which makes 13 progress events, the last for 1 MiB. At
// five blocks a frame these fall into 3 frames of 10, 10 and 5 MiB. The first event tells 2 / 25 =
// 8%.
TEST_F(PackageDownloadTest, OnePieceTellsItsProgressAndChecksTenMiBAFrame) {
    const std::string file = noise(25 << 20);
    server.answer("/5.pkg", {file});
    WebRequestUtil::Locale = "tw";
    std::set<std::int64_t> framesOfCheck;
    alsoHears = [&](DorvoEvent& event) {
        if (event.name == DorvoEventEnum::onCheckCrcProgressEvent) framesOfCheck.insert(Clock::frame());
    };
    load(false, file);
    ASSERT_EQ(outcome(), "complete");
    // 25600 is the size in KiB.
    EXPECT_EQ(fieldsOf(*events["onProgressEvent"].back()), "25.00M/25.00M 1f 5 25600 25600 5 ");
    EXPECT_EQ(events["startCrcCheckEvent"].size(), 1u);
    EXPECT_EQ(events["onCheckCrcProgressEvent"].size(), 13u);
    EXPECT_EQ(framesOfCheck.size(), 3u);
    EXPECT_EQ(fieldsOf(*events["onCheckCrcProgressEvent"][0]), "8% 0.08f - - - - ");
    EXPECT_EQ(fieldsOf(*events["onCompleteEvent"][0]), "- 0 5 - - - ");
    // Joining both headers checks two things at once: the first question carries the locale, and
    // the second adds no accepted encoding to the text.
    EXPECT_EQ(server.questions()[0].header("X-TL-Locale") + server.questions()[1].header("Accept-Encoding"), "tw");
}

// The bytes found on the disk must not count as progress: of 600 KiB, 100 lie there already, so
// the steps in data8 add up to about 500. The server's limited speed spreads the rest over time.
TEST_F(PackageDownloadTest, TheStepsOfProgressAddUpToWhatHasCome) {
    const std::string file = noise(600 << 10);
    server.answer("/5.pkg", {.body = file, .bytesPerSecond = 800'000});
    for (bool inSegments : {false, true}) {
        clearDisk();
        Files::write(path + (inSegments ? ".seg/0.tmp" : ".tmp"), file.substr(0, 100 << 10));
        load(inSegments, file);
        ASSERT_EQ(outcome(), "complete");
        std::int32_t sum = 0;
        for (const Ref<DorvoEvent>& event : events["onProgressEvent"]) sum += event->data8.int32();
        // Allows an error of one KiB for each event.
        EXPECT_NEAR(sum, 500, events["onProgressEvent"].size()) << inSegments;  // each is rounded
    }
}

// The server holds two of its answers back after 500 bytes, so that pause() and resume() strike
// while a request is under way. If the old request and the new one both wrote to .tmp, the bytes
// would be mixed up.
TEST_F(PackageDownloadTest, APausedDownloadHasOneWriterWhenItGoesOn) {
    const std::string file = noise(3000);
    server.answerInTurn("/5.pkg", {{file},
                                   {.body = file, .pauseAfter = 500, .pause = 0.3, .rangeAtMost = 1000},
                                   {file},
                                   {.body = file, .pauseAfter = 500, .pause = 0.3},
                                   {.body = file, .delay = 0.3}});
    load(false, file);
    ASSERT_TRUE(framesUntil([&] { return Files::size(path + ".tmp") > 0; }, 30));
    front->pause();
    EXPECT_FALSE(front->isDownloading());
    // Pausing lets the current request run to its end. The server sends at most 1000 bytes for it,
    // so .tmp stops at exactly that size.
    ASSERT_TRUE(reaches(path + ".tmp", 1000));  // the request that was under way
    // Lets frames pass with a condition that is never met, to give a wrong further request the
    // time to show itself.
    framesUntil([] { return false; }, 0.2);
    EXPECT_EQ(server.ranges("/5.pkg"), "all 0-");

    front->resume();
    ASSERT_TRUE(framesUntil([&] { return Files::size(path + ".tmp") > 1000; }, 30));
    // Resumes at once, while the server still holds back the rest of the earlier answer.
    front->pause();
    front->resume();
    EXPECT_EQ(outcome(), "complete");
    // A second check would mean that two requests had each finished the file.
    EXPECT_EQ(events["startCrcCheckEvent"].size(), 1u);
    EXPECT_TRUE(contentOf(path) == file);
}

TEST_F(PackageDownloadTest, AFailedWriteLeavesNoHoleAndAFullDiskEndsOnePiece) {
    const std::string file = noise(300'000);
    server.answer("/5.pkg", {file});
    // Without this the signal would end the test process when a write passes the size limit;
    // ignored, the write fails with an error instead.
    signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    for (bool inSegments : {false, true}) {
        clearDisk();
        // Lowers the soft limit alone. The hard limit stays as it was, so the listener can raise
        // the soft one again without privileges. The limit lies inside the 300'000 bytes, so the
        // file begins well and then fails.
        const rlimit small{100'001, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
        alsoHears = [&](DorvoEvent& event) {
            // Lifted at the first error, so the next attempt can go on. A gap or a doubled piece
            // at the point of failure would show in the final comparison.
            if (event.name == DorvoEventEnum::onErrorEvent) setrlimit(RLIMIT_FSIZE, &usual);
        };
        load(inSegments, file);
        EXPECT_EQ(outcome(), inSegments ? "1 3(206) complete" : "13 complete");
        EXPECT_TRUE(contentOf(path) == file);
    }

    // Otherwise the finished file in place would complete the next download without a write.
    Files::remove(path);
    // On Linux each write to /dev/full fails as on a full disk. This ends the download with 23,
    // without the new attempt that follows 13.
    std::filesystem::create_symlink("/dev/full", path + ".tmp");
    load(false, file);
    EXPECT_EQ(outcome(), "23 ");
}

// In segments ---------------------------------------------------------------------------------------------------------

TEST_F(PackageDownloadTest, SegmentsComeFromAllMirrorsAndAreJoined) {
    // Two full segments and one byte, so three requests are shared between two mirrors.
    const std::string file = noise(2 * segment + 1);
    server.answer("/5.pkg", {file});
    server.answer("/mirror", {file});
    Ref<ResTempData> request = requestFor(file, url, path);
    request->urls = {url, server.url("//mirror")};
    load(true, request);
    // Pausing does not stop a download in segments: the outcome below is still a completion.
    front->pause();
    ASSERT_EQ(outcome(), "complete");
    EXPECT_TRUE(contentOf(path) == file);
    EXPECT_EQ(filesOnDisk(), 1u);
    EXPECT_EQ(server.ranges("/mirror"), "8388608-16777215");
    // The questions of both paths together: each segment was asked for exactly once.
    EXPECT_EQ(segmentsAsked(server), (std::multiset<std::size_t>{0, 1, 2}));
    // Progress is told in whole KiB, so the one byte beyond 16384 KiB is lost here, while
    // OnDownloadCompleteEvent below gives the exact 16777217.
    EXPECT_EQ(fieldsOf(*events["onProgressEvent"].back()), "16.00M/16.00M 1f " + url + " 16384 16384 5.pkg?v=1 ");
    EXPECT_EQ(fieldsOf(*events["onCompleteEvent"].at(0)), "- 0 " + url + " 5.pkg?v=1 - - ");
    EXPECT_EQ(fieldsOf(*events["OnDownloadCompleteEvent"].at(0)), "- - - 16777217L - - ");
    EXPECT_EQ(SegmentedDownloader::GetDownloadedSize(path), std::ssize(file));
}

// The bad mirror comes first in the list and the good one second, so the last question shows what
// was still needed. Bytes of a broken transfer are kept, and after 300 of them the good mirror is
// asked for 300-999. Refused pages and failed checksums leave nothing to build on, so there it is
// 0-999.
TEST_F(PackageDownloadTest, ASegmentThatFailsGoesToTheNextMirror) {
    const std::string file = noise(1000);
    server.answer("/good", {file});
    struct Case {
        const char* name;
        HttpAnswer answer;
        std::string outcome, rest;
    };
    const Case cases[] = {
        {"missing", {"gone", 404}, "0 3(404) complete", "0-999"},
        {"ranges ignored", {.body = file, .ranged = false}, "0 3(200) complete", "0-999"},
        {"a login page", loginPage, "0 3(200) complete", "0-999"},
        {"a wrong byte", {.body = file, .flipAt = 9}, "4 complete", "0-999"},
        {"cut off", {.body = file, .breakAfter = 300}, "3(206) complete", "300-999"},
        {"crawling", {.body = file, .pauseAfter = 300, .pause = 100}, "complete", "300-999"},
    };
    // As long as the crawling answer's pause, so that the change of mirror comes from the low
    // speed and not from the silence; accordingly no error is told.
    WebRequestUtil::longestSilence = 100;
    for (const Case& one : cases) {
        clearDisk();
        server.answer("/bad", one.answer);
        Ref<ResTempData> request = requestFor(file, url, path);
        request->urls = {server.url("/bad"), server.url("/good")};
        request->crcs.clear();  // one segment has the file's checksum
        load(true, request);
        if (one.answer.pause > 0) {
            // The clock's step is set once the 300 bytes are on the disk; earlier, the change of
            // mirror could come before them and the rest would not be 300-999.
            ASSERT_TRUE(reaches(path + ".seg/0.tmp", 300));
            Clock::setStep(0.1);
        }
        EXPECT_EQ(outcome(), one.outcome) << one.name;
        EXPECT_EQ(server.questions().back().header("Range"), "bytes=" + one.rest) << one.name;
        EXPECT_TRUE(contentOf(path) == file) << one.name;
    }
}

// Each case leaves files as an earlier start might have and names the segments that must still be
// fetched. The changed byte 5 lies in segment 0, so segments 1 and 2 of that version remain
// usable.
TEST_F(PackageDownloadTest, WhatLiesOnTheDiskCountsOnlyWithItsChecksum) {
    const std::string file = noise(2 * segment + 500);
    std::string changed = file;
    changed[5] ^= 1;
    auto part = [](const std::string& of, std::size_t index) { return of.substr(index * segment, segment); };
    server.answer("/5.pkg", {file});
    struct Case {
        const char* name;
        std::map<std::string, std::string> left;
        std::multiset<std::size_t> fetched;
    };
    // The keys are endings to the path, "" being the file itself. A file of another length counts
    // for nothing, even if its beginning is right. In the joining case, combine holds segment 0
    // and 77 bytes of segment 1; segment 1 still comes from its own file, so 2 alone is fetched.
    const Case cases[] = {
        {"the file", {{"", file}, {".seg/combine", "left by a kill"}}, {}},
        {"another version", {{"", changed}}, {0}},
        {"another length", {{"", file + "x"}}, {0, 1, 2}},
        {"joined but for the first", {{".seg/combine", changed.substr(0, 2 * segment)}}, {0, 2}},
        {"killed while joining", {{".seg/combine", file.substr(0, segment + 77)}, {".seg/1", part(file, 1)}}, {2}},
        {"segments", {{".seg/0", part(changed, 0)}, {".seg/1", part(file, 1)}, {".seg/2.tmp", part(file, 2)}}, {0}},
    };
    for (const Case& one : cases) {
        clearDisk();
        for (const auto& [ending, content] : one.left) Files::write(path + ending, content);
        // The server serves all the cases, so the questions are counted from here.
        const std::size_t before = server.questions().size();
        load(true, file);
        EXPECT_EQ(outcome(), "complete") << one.name;
        EXPECT_EQ(segmentsAsked(server, before), one.fetched) << one.name;
        EXPECT_TRUE(contentOf(path) == file) << one.name;
        EXPECT_EQ(filesOnDisk(), 1u) << one.name;
    }
}

TEST_F(PackageDownloadTest, SegmentsThatCannotStartOrBeJoinedEndWithAnError) {
    const std::string file = noise(1000);
    server.answer("/5.pkg", {file});
    Ref<ResTempData> request = requestFor(file, url, path);
    // Now there are two checksums for a file of one segment. The mismatch is told within load()
    // itself, so the checks below need no frames.
    request->crcs.push_back(1);
    load(true, request);
    EXPECT_EQ(events["onErrorEvent"].size(), 1u);
    EXPECT_FALSE(front->isDownloading());

    // Makes a folder at the final path, so the segment can be fetched but the result cannot take
    // its place.
    Files::write(path + "/inside", "a folder is in the way");
    load(true, file);
    EXPECT_EQ(outcome(), "1 ");
}

// Five samples give the mirrors speeds of 1'000'000, 300'000 and 10'000. Given mirror 1, the
// choice stays there, as 300'000 is not far enough behind; given mirror 2, it moves to mirror 0.
// For a single request on mirror 2, the border lies at 10'240.
TEST(MirrorsTest, ASlowMirrorIsLeftButNotOneThatServesManyRequests) {
    Tolvane::Mirrors mirrors({"a", "b", "c"});
    for (int i = 0; i < 5; ++i) {
        mirrors[0].tracker.add(1'000'000);
        mirrors[1].tracker.add(300'000);
        mirrors[2].tracker.add(10'000);
        mirrors.sample(1);
    }
    EXPECT_EQ(mirrors.ChooseBestUrl(1, 0), 1u);
    EXPECT_EQ(mirrors.ChooseBestUrl(2, 0), 0u);
    EXPECT_FALSE(mirrors.CheckSpeed(2, 10'239));
    EXPECT_TRUE(mirrors.CheckSpeed(2, 10'240));  // it gains
    EXPECT_FALSE(mirrors.CheckSpeed(1, 100'000));
    // With ten requests on the mirror, 100'000 for one of them is its tenth of 1'000'000, so the
    // low figure does not count against the mirror. Mirror 1 was refused at the same figure.
    mirrors[0].requests = 10;
    EXPECT_TRUE(mirrors.CheckSpeed(0, 100'000));
}

// Both ----------------------------------------------------------------------------------------------------------------

TEST_F(PackageDownloadTest, AListenerMayEndOrRestartTheDownloadInAnyEvent) {
    const std::string file = noise(5000);
    // 28 runs: bit 0 picks the kind of download, bit 1 whether the listener restarts or ends it,
    // and run / 4 the event, 0 to 6, in which it does so. Run 13 is in segments, ends it, and acts
    // in the fourth event.
    for (int run = 0; run < 2 * 2 * 7; ++run) {
        const bool inSegments = run & 1, restarts = run & 2;
        clearDisk();
        server.answerInTurn("/5.pkg", {{file}, {.body = file, .breakAfter = 100}, {file}});
        if (inSegments) server.answerInTurn("/5.pkg", {loginPage, {file}});
        int before = run / 4, after = 0;
        alsoHears = [&](DorvoEvent&) {
            after += before < 0;
            // The count falls before the action, so events raised from within a restart find it
            // negative and do not act again. From then on each event adds to after. If fewer
            // events come than the run asks for, the download simply completes.
            if (before-- != 0) return;
            if (restarts)
                front->load(requestFor(file, url, path));
            else if (inSegments)
                DorvoLoaderPKGCURL::Deinitialize();
            else
                front->stop();
        };
        load(inSegments, file);
        const bool isComplete = outcome().ends_with("complete");
        const std::size_t asked = server.questions().size();
        // A request still to come from an ended download would raise the count within these
        // frames.
        framesUntil([] { return false; }, 0.05);
        EXPECT_EQ(server.questions().size(), asked) << run;
        if (restarts)
            EXPECT_TRUE(isComplete && contentOf(path) == file) << run << " " << told;
        else
            EXPECT_LE(after, isComplete ? 1 : 0) << run;  // a completion of segments is two events
    }
}

// New() without an argument follows the static userCURL, while an explicit false overrides it.
// Neither may be downloading before load() is called.
TEST(PackageFrontTest, ScriptsChooseTheKindOfDownload) {
    testing::Script script;
    EXPECT_EQ(script(R"(
        DorvoLoadPKGManager.userCURL = true
        local chosen, told = DorvoLoadPKGManager.New(), DorvoLoadPKGManager.New(false)
        local idle = not chosen:isDownloading() and not told:isDownloading()
        return idle and chosen.pkgCURL ~= nil and chosen.pkgLoader == nil and told.pkgLoader.url == ""
    )"),
              "True");
}

/// One start of the game in a process of its own: it loads a package until it has it. It is made while the test has no
/// threads yet, and waits to be told where the server is.
class Start {
public:
    // The child blocks on the pipe until go() writes the port. The parent can thus make both
    // processes before it starts a server.
    Start(bool inSegments, const std::string& file, const std::string& path) {
        int ends[2];
        if (pipe(ends) != 0 || (process_ = fork()) < 0) throw Error("no process");
        if (process_ == 0) {
            int port = 0;
            close(ends[1]);
            // Leaves with _exit, so the child does not run the exit handlers or flush the buffers
            // it has copied from the test's process.
            _exit(read(ends[0], &port, sizeof port) > 0 && play(inSegments, file, port, path) ? 0 : 1);
        }
        close(ends[0]);
        signal_ = ends[1];
    }
    ~Start() { kill(), close(signal_); }

    void go(int port) { ASSERT_GT(write(signal_, &port, sizeof port), 0); }
    // Takes process_ out while waiting, so a later kill(), also the destructor's, does not signal
    // a process number that is no longer its own. It may be called once; a failed wait leaves
    // status at -1 and counts as not ending well.
    bool endsWell() {
        int status = -1;
        waitpid(std::exchange(process_, 0), &status, 0);
        return status == 0;
    }
    void kill() {
        // Waits after the signal, so when kill() returns the process has ended and can change no
        // more files.
        if (process_ > 0) ::kill(process_, SIGKILL), endsWell();
    }

private:
    static bool play(bool inSegments, const std::string& file, int port, const std::string& path) {
        log::setPrinting(false);
        Clock::setScale(100);
        // Short, because a faulty answer may pause for 100.
        WebRequestUtil::longestSilence = 0.3;
        bool isComplete = false;
        Ref<DorvoLoadPKGManager> front = create<DorvoLoadPKGManager>(inSegments);
        front->addEventListener(DorvoEventEnum::onCompleteEvent, [&](DorvoEvent&) { isComplete = true; });
        Ref<ResTempData> request = requestFor(file, "http://127.0.0.1:" + std::to_string(port) + "/5.pkg", path);
        return framesUntil(
            [&] {
                // Makes the first load and also each new one after an error. isComplete is asked
                // first, so a finished package is not loaded again.
                if (!isComplete && !front->isDownloading()) front->load(request);
                return isComplete;
            },
            100);
    }

    pid_t process_ = 0;
    int signal_ = -1;
};

/// Some faults, then the file, slowly enough for a kill to come in between.
std::vector<HttpAnswer> faultyAnswers(const std::string& file, std::mt19937& chance) {
    // One to five answers. At 30 times its size per second, the whole file takes about 33 ms.
    std::vector<HttpAnswer> answers(1 + chance() % 5, {.body = file, .bytesPerSecond = 30.0 * file.size()});
    // Stops before the last answer, which stays whole, so the download can succeed in the end.
    for (std::size_t i = 0; i + 1 < answers.size(); ++i) {
        HttpAnswer& answer = answers[i];
        // At least 1 and below the first segment's length, so the fault falls inside what is sent.
        // The file must have two bytes or more.
        const std::size_t somewhere = 1 + chance() % (std::min(file.size(), segment) - 1);
        // An 8 matches no case and leaves a good answer among the faults.
        switch (chance() % 9) {
            case 0: answer.ranged = false; break;
            case 1: answer.pauseAfter = somewhere, answer.pause = 100; break;
            case 2: answer.breakAfter = somewhere; break;
            case 3: answer = loginPage; break;
            case 4: answer.flipAt = chance() % file.size(); break;
            case 5: answer = HttpAnswer::redirect("?again"); break;
            case 6: answer.body = noise(file.size(), 99); break;
            case 7: answer.rangeEarlier = somewhere; break;
        }
    }
    return answers;
}

// The environment's DORVO_KILLS asks for more runs; each has its number as its seed.
TEST(PackageKillTest, AfterAKillAtAnyMomentTheNextStartEndsWithTheRightBytesAndKeepsWhatWasChecked) {
    const char* wanted = std::getenv("DORVO_KILLS");
    for (int run = 0; run < (wanted ? std::atoi(wanted) : 16); ++run) {
        SCOPED_TRACE(run);
        std::mt19937 chance(run);
        // Runs 0, 4, 8 and so on use segments, with a file of two: a full one and 200'000 bytes.
        const bool inSegments = run % 4 == 0;
        const std::string before = noise(inSegments ? segment + 200'000 : 200'000, run);
        std::string after = before;
        // In about a quarter of the runs the second start expects one other byte, the first or the
        // last. In segments this makes one of the two outdated and leaves the other usable.
        if (chance() % 4 == 0) after[chance() % 2 ? 0 : after.size() - 1] ^= 1;  // a new version
        testing::TemporaryFolder folder;
        const std::string path = folder / "5.pkg";
        // Both are forked before the servers below exist, since a server brings threads and fork()
        // carries over the calling thread alone.
        Start killed(inSegments, before, path), next(inSegments, after, path);
        {
            HttpServer server;
            server.answerInTurn("/5.pkg", faultyAnswers(before, chance));
            killed.go(server.port());
            ASSERT_TRUE(server.waitFor(1, 60));
            // The result is not checked: these further questions may never come, and the wait just
            // varies the moment of the kill.
            server.waitFor(1 + chance() % 4, 0.1);
            std::this_thread::sleep_for(std::chrono::microseconds(chance() % (inSegments ? 120'000 : 50'000)));
            killed.kill();
        }
        // Whatever the moment of the kill, the final path holds the complete old version or
        // nothing.
        ASSERT_TRUE(!Files::exists(path) || contentOf(path) == before);

        std::set<std::size_t> checked;
        // The joined bytes are in combine until the file is in place.
        const std::string joined = contentOf(Files::exists(path) ? path : path + ".seg/combine");
        for (std::size_t at = 0; at < after.size(); at += segment) {
            const std::string_view part = std::string_view(after).substr(at, segment);
            // Collects the segments that already match the new version, from their own files or
            // from the joined one. The size is compared first because compare() throws if at lies
            // beyond the end; a segment cut short there is unequal to the whole part. A .tmp file
            // is not counted.
            if (contentOf(path + ".seg/" + std::to_string(at / segment)) == part ||
                (joined.size() > at && joined.compare(at, segment, part) == 0))
                checked.insert(at / segment);
        }

        HttpServer server;
        server.answerInTurn("/5.pkg", faultyAnswers(after, chance));
        next.go(server.port());
        ASSERT_TRUE(next.endsWell());
        ASSERT_TRUE(contentOf(path) == after);
        ASSERT_EQ(Files::list(folder.path()).size(), 1u);
        // What was already right must not be fetched again. In one piece, segment 0 is the whole
        // file, so if it was in place, the server must not have been asked at all.
        for (std::size_t index : checked)
            ASSERT_TRUE(inSegments ? !segmentsAsked(server).contains(index) : server.questions().empty()) << index;
    }
}

}  // namespace
}  // namespace dorvo
