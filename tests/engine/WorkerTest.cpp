/*
 * Starts threads and background pieces and checks how they end: a sleeping worker is woken by its
 * stop, a stubborn one is given up after a time limit, and pieces run side by side yet report in
 * the order of their start.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/threads/Background.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

TEST(WorkerTest, StopsInTheMiddleOfItsSleepAndIsJoinedLater) {
    auto passes = std::make_shared<std::atomic<int>>(0);
    auto cut = std::make_shared<std::atomic<bool>>(false);
    Worker worker;
    worker.start([=](Worker::Life& life) {
        life.whenStopping([=] { *cut = true; });
        do ++*passes;
        while (life.sleep(60));
    });
    while (*passes == 0) std::this_thread::yield();
    worker.stop();
    EXPECT_TRUE(Worker::joinAll(5));
    EXPECT_EQ(*passes, 1);
    EXPECT_TRUE(*cut);
    // Only the test's own pointer is left, so the worker has also let go of the function it ran.
    EXPECT_EQ(passes.use_count(), 1);
}

TEST(BackgroundTest, ASmallPieceDoesNotWaitForALargeOneYetSteppedRunsKeepTheirOrder) {
    Clock::setStep(0.1);
    std::atomic<bool> smallIsDone = false, wasOvertaken = false;
    std::string finished;
    Background::run(
        Background::large,
        [&] {
            // Waits up to 1000 times 10 ms for the small piece, which would come too late if it
            // were queued behind this one.
            for (int i = 0; i < 1000 && !wasOvertaken; ++i) {
                wasOvertaken = smallIsDone.load();
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            }
        },
        [&] { finished += "large "; });
    Background::run(0, [&] { smallIsDone = true; }, [&] { finished += "small"; });
    Background::finishReady();
    EXPECT_TRUE(wasOvertaken);
    EXPECT_EQ(finished, "large small");
    EXPECT_TRUE(Worker::joinAll(5));
}

TEST(WorkerTest, OneThatDoesNotEndInTimeIsLeftBehind) {
    // Shared, as the thread still runs when joinAll gives up; the count at the end tells when it
    // has dropped its copy.
    auto release = std::make_shared<std::atomic<bool>>(false);
    Worker worker;
    worker.start([=](Worker::Life&) {
        while (!*release) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
    worker.stop();
    EXPECT_FALSE(Worker::joinAll(0.02));
    *release = true;
    while (release.use_count() > 1) std::this_thread::yield();
}

}  // namespace
}  // namespace dorvo
