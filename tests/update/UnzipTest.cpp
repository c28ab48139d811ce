/*
 * Runs the workers that unpack a zip into a folder, turn a script archive into sources or
 * functions, or read scripts out of packages. A test hands a worker its queues and lets frames
 * pass until one of them has dispatched a message; the handler notes which queue spoke and what it
 * brought. The Lua state is lent out for compiling, so the tests also watch that it is back before
 * a handler runs and after a worker is killed.
 */
#include "engine/data/Zip.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"
#include "resources/ResTempData.h"
#include "script/DorvoLuaInit.h"
#include "script/LuaScriptMgr.h"
#include "update/UpdateTest.h"
#include "update/UpdateVerControl.h"
#include "update/unpacking/UnBytesThread.h"
#include "update/unpacking/UnZipThread.h"
#include "update/unpacking/ZipWorker.h"

namespace dorvo {
namespace {

Bytes zipOf(const packing::NamedFiles& files, const std::string& password = "") {
    ZipWriter zip(password);
    for (auto& file : files) zip.add(file.name, file.content);
    return zip.finish();
}

class UnzipTest : public testing::UpdateTest {
protected:
    UnzipTest() {
        request->Password = "key";
        log::listen([this](const log::Line& line) {
            if (line.kind == log::Kind::warning) warnings += line.message + "\n";
        });
    }
    // Words are appended, so two messages would read "completecomplete" and fail the comparison.
    // The handler keeps the bare pointer `word`, which has to live as long as the queue, as a
    // literal does.
    Ref<RequestMessageQueue> queueFor(const char* word) {
        return create<RequestMessageQueue>(word, [this, word](auto&, const Value& data) {
            heard += word;
            answer = data;
            EXPECT_FALSE(host->isLent()) << "the handler starts the scripts";
        });
    }
    /// "complete" or "error".
    std::string outcome() {
        // Both queues are pumped before the check. If nothing comes in time the answer is "",
        // which matches neither word; the exchange clears `heard` for the next run.
        testing::framesUntil([&] { return complete->pump(), error->pump(), !heard.empty(); }, 60);
        return std::exchange(heard, "");
    }

    const Ref<LuaScriptMgr> host = SceneObject::make("UI Root")->add<LuaScriptMgr>();
    const Ref<ResTempData> request = create<ResTempData>();
    // Made before `heard` and `answer` exist, which works because the handlers hold just `this`
    // and touch them no sooner than a pump.
    const Ref<RequestMessageQueue> complete = queueFor("complete"), error = queueFor("error");
    std::string heard, warnings;
    Value answer;
};

TEST_F(UnzipTest, AZipGoesIntoItsFolderAndNowhereElse) {
    // `cache` is folder/cache, so "../out" taken at its word would land in folder/out, where the
    // test looks. The run still has to complete.
    Files::write(folder / "a.zip", zipOf({{"empty/", ""}, {"../out", "x"}, {"..\\out", "x"}, {"a/b.json", "list"}}));
    UnZipThread::unzip(folder / "a.zip", cache, nullptr, complete, error);
    EXPECT_EQ(outcome(), "complete");
    EXPECT_EQ(Files::readText(cache + "/a/b.json"), "list");
    EXPECT_TRUE(Files::isFolder(cache + "/empty"));
    EXPECT_FALSE(Files::exists(folder / "out"));

    Bytes damaged = zipOf({{"a/b.json", testing::noise(200'000)}});
    // The index needs an archive of more than 150'000 bytes, so the content must hardly compress.
    // The earlier text of a/b.json has to survive this failure.
    damaged[150'000] ^= 1;
    Files::write(folder / "a.zip", damaged);
    UnZipThread::unzip(folder / "a.zip", cache, nullptr, complete, error);
    EXPECT_EQ(outcome(), "error");
    EXPECT_EQ(Files::readText(cache + "/a/b.json"), "list");
}

TEST_F(UnzipTest, TheArchiveBecomesSourcesOrFunctions) {
    const Bytes archive =
        packing::scriptArchive({{"ui/Login.lua", "return 7"}, {"empty.lua", ""}, {"broken.lua", "end"}}, "key");
    UnZipThread::unzipToCache(*request, archive, nullptr, complete, error);
    ASSERT_EQ(outcome(), "complete");
    // Nothing is compiled on this way, so the empty and the broken script count too.
    // "ui/Login.lua" is filed as "ui.Login".
    EXPECT_EQ(answer.as<Dictionary>()->entries.size(), 3u);
    EXPECT_EQ(view(answer.as<Dictionary>()->get("ui.Login").bytes()), "return 7");

    UnZipThread::unzipToCacheNew(*request, archive, nullptr, complete, error);
    EXPECT_TRUE(host->isLent());
    ASSERT_EQ(outcome(), "complete");
    // One of three is left: the empty script yields no function, and the broken one ends as a
    // warning instead of failing the run.
    EXPECT_EQ(answer.as<Dictionary>()->entries.size(), 1u);
    EXPECT_NE(warnings.find("broken:1: "), std::string::npos) << warnings;
    EXPECT_EQ(answer.as<Dictionary>()->get("ui.Login").as<ScriptFunction>()->call({}).int32(), 7);

    for (auto start : {&UnZipThread::unzipToCache, &UnZipThread::unzipToCacheNew}) {
        // A wrong password, an archive without its last 30 bytes, two names that differ just in
        // their extension, and no bytes at all.
        for (const Bytes& bad : {zipOf({{"a.lua", "return 1"}}, "other"), Bytes(archive.begin(), archive.end() - 30),
                                 zipOf({{"a/b.lua", "return"}, {"a/b.txt", "return"}}, "key"), Bytes()}) {
            start(*request, bad, nullptr, complete, error);
            EXPECT_EQ(outcome(), "error");
        }
    }
}

TEST_F(UnzipTest, ScriptsThatAreTooLargeTogetherAreRefused) {
    const std::string blanks(33 << 20, ' ');
    UnZipThread::unzipToCache(*request, zipOf({{"a.lua", blanks}, {"b.lua", blanks}}), nullptr, complete, error);
    EXPECT_EQ(outcome(), "error");
}

TEST_F(UnzipTest, AKilledWorkerSaysNothingAndTheStateComesBack) {
    packing::NamedFiles scripts;
    for (int i = 0; i < 300; ++i) scripts.push_back({"m" + std::to_string(i) + ".lua", "return " + std::to_string(i)});
    const Bytes archive = packing::scriptArchive(scripts, "key");
    const Ref<ZipWorker> done = UnZipThread::unzipToCacheNew(*request, archive, nullptr, complete, error);
    // Waits until the message is queued and the state is back, so that the kill comes after the
    // work and must silence a message already sent.
    ASSERT_TRUE(testing::framesUntil([&] { return complete->Count() == 1 && !host->isLent(); }, 60));
    done->killThread();
    complete->pump();
    EXPECT_EQ(heard, "");

    for (int i = 0; i < 10; ++i) {
        const Ref<ZipWorker> killed = UnZipThread::unzipToCacheNew(*request, archive, nullptr, complete, error);
        killed->killThread();
    }
    // Nobody keeps this worker and it has no queues, so stopping it is left to `killsAllDown`.
    UnZipThread::unzipToCacheNew(*request, archive, nullptr, nullptr, nullptr);
    UnZipThread::killsAllDown();
    EXPECT_TRUE(testing::framesUntil([&] { return !host->isLent(); }, 60));
    while (complete->Count() > 0) complete->pump();
    EXPECT_EQ(heard, "");
    EXPECT_EQ(error->Count(), 0);
}

TEST_F(UnzipTest, ThePackagesScriptsReplaceTheArchivesAndABadOneStopsNothing) {
    auto extract = [&](void (UnBytesThread::*run)()) {
        const Ref<UnBytesThread> worker = create<UnBytesThread>();
        worker->completeCall = complete;
        (worker.get()->*run)();
        return outcome();
    };
    EXPECT_EQ(extract(&UnBytesThread::run1), "complete") << "there is no store";
    EXPECT_EQ(extract(&UnBytesThread::run2), "complete");

    const std::string path = package(
        "1.pkg", {{"unreadable.lua", "return 1"}, {"broken.lua", "end"}, {"ui/Login.lua", "return 2"}, {"a.png", ""}});
    ASSERT_EQ(UpdateVerControl::parserPath(path, false, false, false), 0);
    Bytes bytes = Files::read(path);
    // Spoils the first byte of this one script. It has to come after `parserPath`, which makes the
    // script's place in the package known.
    bytes[UpdateVerControl::getFile("/unreadable.lua")->start] ^= 1;
    Files::write(path, bytes);
    // Old entries are planted under the three names; without them, a script missing later would
    // not show that it had been removed.
    for (const char* name : {"unreadable", "broken", "ui.Login"}) {
        DorvoLuaInit::addLuaByte(name, {'0'});
        DorvoLuaInit::addLuaCacheNew(name, host->getLuaState()->compile("return 0", "=old"));
    }

    ASSERT_EQ(extract(&UnBytesThread::run1), "complete");
    ASSERT_EQ(answer.as<List>()->items.size(), 1u) << "a syntax error is no damage";
    EXPECT_EQ(answer.as<List>()->items[0].text(), path);
    EXPECT_EQ(view(*DorvoLuaInit::FindBytes("ui.Login")), "return 2");
    EXPECT_FALSE(DorvoLuaInit::FindBytes("unreadable"));
    UpdateVerControl::getFile("/broken.lua")->read2();
    ASSERT_EQ(extract(&UnBytesThread::run2), "complete");
    EXPECT_EQ(DorvoLuaInit::FindLoadedFile("ui.Login")->call({}).int32(), 2);
    EXPECT_FALSE(DorvoLuaInit::FindLoadedFile("unreadable") || DorvoLuaInit::FindLoadedFile("broken"));
    EXPECT_FALSE(UpdateVerControl::getFile("/broken.lua")->fileBy());
    EXPECT_NE(warnings.find("broken.lua:1: "), std::string::npos) << warnings;
    // The cache is static and holds functions of this test's Lua state, so it is emptied before
    // the host goes.
    DorvoLuaInit::luacacheNew.clear();
}

}  // namespace
}  // namespace dorvo
