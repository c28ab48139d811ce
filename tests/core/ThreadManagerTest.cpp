/*
 * Runs real worker threads against the message queues that carry their answers to the main thread.
 * Workers push, and the test pumps the queue itself, so the handlers run on the test's thread and
 * may touch its locals without a lock. Most tests follow the order of the game's end: tell the
 * threads to stop, close the manager, then wait with a time limit until the workers are gone. The
 * chat log tests look at what reaches the disk, and what is kept when it can't.
 */
#include <gtest/gtest.h>

#include <thread>

#include "config/CacheFolder.h"
#include "core/DorvoDebug.h"
#include "core/threads/ThreadManager.h"
#include "core/threads/WriteChatLogThread.h"
#include "engine/data/Compression.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "script/FrameworkClasses.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

TEST(RequestMessageQueueTest, HandsOverOneMessageAFrameAndMayBeDroppedByItsHandler) {
    std::vector<std::int32_t> heard;
    Ref<RequestMessageQueue> queue = create<RequestMessageQueue>("test");
    queue->queueFun = [&](const Ref<Object>&, const Value& data) {
        heard.push_back(data.int32());
        // Pushed while message 1 is being handled, 4 lines up behind 2 and 3, so it is heard in
        // the fourth frame.
        if (data.int32() == 1) queue->push(nullptr, 4);
        // This lets go of the test's reference while pump() is still running, so the queue and the
        // handler must last until the call is over.
        if (data.int32() == 4) queue = nullptr;
    };
    for (int i = 1; i <= 3; ++i) queue->push(nullptr, i);
    for (int frame = 0; frame < 4; ++frame) queue->pump();
    EXPECT_EQ(heard, (std::vector<std::int32_t>{1, 2, 3, 4}));
    EXPECT_FALSE(queue);
}

/// Never stops talking by itself.
class Chatter : public ThreadBase {
public:
    static void describe(ClassOf<Chatter>& it) { it.extends<ThreadBase>(); }
    void run(const Ref<RequestMessageQueue>& queue) {
        // The thread's function holds counted references to both, so worker and queue live on
        // while it runs, even after the test has cleared its own list.
        startThread([self = Ref<Chatter>(this), queue](Worker::Life& life) {
            for (std::int32_t i = 0; !life.isStopping(); ++i) {
                queue->push(Ref<Object>(self.behind()), i);
                DorvoDebug::Log("busy", i);
                self->trace("busy", i);
            }
        });
    }
};

class ThreadManagerTest : public ::testing::Test {
protected:
    void SetUp() override {
        log::setPrinting(false);
        Clock::setStep(0.03);
        CacheFolder::path = folder.path();
        ThreadManager::Instance()->init();
    }
    testing::TemporaryFolder folder;
};

TEST_F(ThreadManagerTest, TheImageCacheIsDeletedWhenItIsTooLarge) {
    Files::write(folder / "img/small/a.png", std::string(3000, 'x'));
    // The small file of 3000 bytes counts as 2 KB. The first case thus comes to 102399 KB and
    // stays, the second to 102401 KB and goes, one on either side of 100 MB. The case that stays
    // has to come first, because the small file is written once for both.
    struct {
        std::int64_t bytes;
        bool stays;
    } cases[] = {{102397LL * 1024, true}, {102399LL * 1024, false}};
    for (auto& one : cases) {
        Files::write(folder / "img/large", "");
        // Sets the length without writing out some 100 MB; the file has to exist before, hence the
        // empty write.
        std::filesystem::resize_file(folder / "img/large", one.bytes);
        std::vector<std::int32_t> sizes;
        Ref<DelDictThread> cleaner = create<DelDictThread>();
        Ref<RequestMessageQueue> answers = cleaner->completeCall = create<RequestMessageQueue>();
        answers->queueFun = [&](const Ref<Object>&, const Value& size) { sizes.push_back(size.int32()); };
        cleaner->run();
        while (sizes.empty()) {
            answers->pump();
            std::this_thread::yield();
        }
        EXPECT_EQ(sizes.front(), one.bytes / 1024 + 2);  // measured before the deletion, each file rounded down
        // The folder is looked at as soon as the answer is there, so the cleaner has to answer
        // after it has deleted.
        EXPECT_EQ(Files::isFolder(folder / "img"), one.stays);
    }
}

TEST_F(ThreadManagerTest, BusyWorkersAreStopped) {
    Ref<RequestMessageQueue> queue = create<RequestMessageQueue>();
    // The first message is 0, so -1 can stand for nothing heard yet.
    std::int32_t last = -1;
    queue->queueFun = [&](const Ref<Object>&, const Value& data) { last = data.int32(); };
    std::vector<Ref<Chatter>> workers;
    for (int i = 0; i < 3; ++i) {
        workers.push_back(create<Chatter>());
        workers.back()->run(queue);
    }
    while (last < 0) {
        World::frame();
        queue->pump();
    }
    for (const Ref<Chatter>& worker : workers) worker->killThread();
    workers.clear();
    ThreadManager::Instance()->close();
    EXPECT_TRUE(Worker::joinAll(5));
}

TEST_F(ThreadManagerTest, AnAnswerThatNobodyFetchedDoesNotOutliveTheGame) {
    registerFrameworkClasses();
    ThreadManager::Instance()->startDelDict();
    create<Chatter>()->trace("unheard");
    ThreadManager::Instance()->close();
    // Living objects can be counted only once the threads have ended, since a running one still
    // holds its references; hence the assertion that breaks off.
    ASSERT_TRUE(Worker::joinAll(20));
    World::end();
    // Each class with something left is reported by itself, so that one run names all the leaks.
    for (const LivingCount& one : livingObjects()) ADD_FAILURE() << one.count << " " << one.className;
}

TEST(WorkerEndTest, OneThatIsLateIsMissedUntilItHasEnded) {
    std::atomic<bool> released = false;
    Worker worker;
    worker.start([&](Worker::Life&) { released.wait(false); });
    EXPECT_FALSE(Worker::joinAll(0.01));
    // Asked twice, because a wait that ran out must not forget the worker it was waiting for.
    EXPECT_FALSE(Worker::joinAll(0.01));
    released = true;
    released.notify_all();
    EXPECT_TRUE(Worker::joinAll(20));
}

TEST(WorkerEndTest, OneThatCannotStartIsNotRunning) {
    pthread_attr_t tooLarge;
    pthread_attr_init(&tooLarge);
    // A thread started without attributes of its own takes the process's default stack size. With
    // 2^60 bytes as the default the system can't create one, and start() throws.
    pthread_attr_setstacksize(&tooLarge, std::size_t(1) << 60);
    pthread_setattr_default_np(&tooLarge);
    Worker worker;
    EXPECT_THROW(worker.start([](Worker::Life&) {}), std::system_error);
    EXPECT_FALSE(worker.isRunning());
    EXPECT_TRUE(Worker::joinAll(0));
    // The default holds for the whole process, so threads started later need a usable 8 MB again.
    pthread_attr_setstacksize(&tooLarge, 8 << 20);
    pthread_setattr_default_np(&tooLarge);
}

TEST_F(ThreadManagerTest, AChatHistoryThatTheDiskRefusesIsKept) {
    ThreadManager::Instance()->startWriteLog3();
    WriteChatLogThread& writer = *ThreadManager::Instance()->writeLogThread3;
    // A plain file where the folder should be makes the write of chat/ann.txt fail. The text then
    // has to stay in the writer until a later run succeeds, and leave it after that.
    Files::write(folder / "chat", "a file in the folder's way");
    writer.pushLog(folder / "chat/ann.txt", "hello");
    writer.runNow();
    EXPECT_EQ(writer.unwritten(folder / "chat/ann.txt"), "hello");
    Files::remove(folder / "chat");
    writer.runNow();
    EXPECT_EQ(view(compression::gunzip(Files::readText(folder / "chat/ann.txt"))), "hello");
    EXPECT_FALSE(writer.unwritten(folder / "chat/ann.txt"));
    ThreadManager::Instance()->close();
}

TEST_F(ThreadManagerTest, ChatHistoriesHoldTheLatestTextAndSurviveTheEnd) {
    ThreadManager::Instance()->startWriteLog3();
    WriteChatLogThread& writer = *ThreadManager::Instance()->writeLogThread3;
    // A folder that holds something can't be replaced by a file, so the first log in line is sure
    // to fail.
    Files::createFolder(folder / "blocked/inside");
    writer.pushLog(folder / "blocked", "x");  // one that can't be written holds up no other
    writer.pushLog(folder / "chat.txt", "a long first text");
    // Shorter than the text before it, so that an appended text or a leftover tail would show in
    // the result.
    writer.pushLog(folder / "chat.txt", "short");
    ThreadManager::Instance()->close();
    // Read straight after close() with no further wait, so close() must have written what was
    // still pending.
    Bytes text = compression::gunzip(Files::readText(folder / "chat.txt"));
    EXPECT_EQ(std::string(text.begin(), text.end()), "short");
}

}  // namespace
}  // namespace dorvo
