/*
 * Steps the world frame by frame at a fixed 0.4 seconds and notes in which frames the timers call
 * back, which makes the expected times exact. Frames are counted from the end of SetUp, where the
 * timers are registered. A new timer takes part from the second frame on: a frame listener is
 * called then, while an interval or a timeout begins to count there. Tasks, which run coroutines
 * over frames, and the conversions of server time are checked in the same way. The timer manager
 * is one shared instance, so its static switches have to be put back after use.
 */
#include <gtest/gtest.h>

#include "core/DorvoTimeUtils.h"
#include "core/TimeManager.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/Errors.h"

namespace dorvo {
namespace {

class TimeManagerTest : public ::testing::Test {
protected:
    void SetUp() override {
        Clock::setStep(0.4);
        log::setPrinting(false);
        World::frame();
        start = Clock::frame();
    }
    // The pause is static and would hold the timers of a later test as well.
    void TearDown() override { TimeManager::setPauseGame(false); }

    /// A callback that notes the frames of its calls, counted from the registration.
    TimerData::setFunction note(std::vector<int>& frames) {
        // Keeps a reference to the vector, which must outlive the timer.
        return [&, this](const Arguments&) { frames.push_back(static_cast<int>(Clock::frame() - start)); };
    }
    void run(int frames) {
        for (int i = 0; i < frames; ++i) World::frame();
    }
    TimeManager& timers = *TimeManager::Instance();
    std::int64_t start = 0;
};

TEST_F(TimeManagerTest, EveryKindKeepsItsExactFrame) {
    std::vector<int> frame, interval, timeout;
    EXPECT_EQ(timers.addFrameListener(note(frame), "a"), 11);
    // An interval of 0 is refused with id 0 and uses up no number: the next one gets 12.
    EXPECT_EQ(timers.setInterval(note(interval), 0, "a"), 0);
    EXPECT_EQ(timers.setInterval(note(interval), 1, "a"), 12);
    timers.setTimeout(note(timeout), 1, "a");
    run(9);
    EXPECT_EQ(frame, (std::vector{2, 3, 4, 5, 6, 7, 8, 9}));
    // One second needs three steps, 1.2 s, and the surplus of 0.2 s is dropped. Carried over, it
    // could bring the second call as early as frame 7.
    EXPECT_EQ(interval, (std::vector{5, 8}));  // counting from the second frame, every third
    EXPECT_EQ(timeout, (std::vector{5}));
    // 13 was the timeout's id; having fired, it is no longer known.
    EXPECT_THROW(timers.getTimerData(13), ArgumentError);
}

TEST_F(TimeManagerTest, TheServersClockKeepsUpWithRealTime) {
    DorvoTimeUtils::setServerTime(1'000'000);
    timers.startServerTime();
    // Adding one second at each call of a one-second interval would fall behind: such a timer
    // fires every 1.2 s here, about 83 times in 251 frames. The clock has to go by the time that
    // really passed.
    run(251);  // 100.4 seconds, in steps that each come a little late
    EXPECT_NEAR(DorvoTimeUtils::serverTime(), 1'100'000, 1000);
    Clock::skip(600);
    run(3);
    // In milliseconds: 100.4 s, the skipped 600 s and three steps of 1.2 s make about 1'701'600,
    // within the tolerance.
    EXPECT_NEAR(DorvoTimeUtils::serverTime(), 1'701'000, 1000);
    Clock::skip(600);
    DorvoTimeUtils::setServerTime(5'000'000);  // the server is first to say what was missed
    run(3);
    // The 600 s skipped before the server's answer must not be added to it, or this would be near
    // 5'601'200.
    EXPECT_NEAR(DorvoTimeUtils::serverTime(), 5'001'000, 1000);
}

TEST_F(TimeManagerTest, OneRemovedInTheSameFrameStaysSilent) {
    std::vector<int> calls;
    std::int32_t second = 0, self = 0;
    // Runs before the second listener in the same frame, so that one has to be passed over
    // although it was due. The call is repeated in later frames, where the id is already gone.
    timers.addFrameListener([&](const Arguments&) { timers.clearInterval(second); }, "first");
    second = timers.addFrameListener(note(calls), "second");
    self = timers.addFrameListener([&](const Arguments&) { calls.push_back(0), timers.removeFrameListener(self); },
                                   "self");
    run(5);
    // The single 0 comes from the listener that removes itself during its first call; a call of
    // the second would have added its frame number.
    EXPECT_EQ(calls, std::vector{0});
}

TEST_F(TimeManagerTest, PausesHoldTimersAndSkipPauseGoesOn) {
    std::vector<int> held, going, single;
    timers.setInterval(note(held), 0.4f, "held");
    timers.skipPause(timers.setInterval(note(going), 0.4f, "going"), true);
    std::int32_t id = timers.setTimeout(note(single), 1, "single");
    run(2);
    // This timer is now held twice, by its own pause and by the game's. Both cover the same three
    // frames and count once: due in frame 5, it comes in 8 and not in 11.
    timers.pause(id);
    TimeManager::setPauseGame(true);
    run(3);
    TimeManager::setPauseGame(false);
    timers.unpause(id);
    run(3);
    EXPECT_EQ(going, (std::vector{3, 4, 5, 6, 7, 8}));
    EXPECT_EQ(held, (std::vector{6, 7, 8}));
    EXPECT_EQ(single, (std::vector{8}));  // 1 s and the pause of 1.2 s after it began to count
}

TEST_F(TimeManagerTest, ACallbackKeepsItsArgumentsWhileItReplacesItsTimer) {
    TimeManager::flag2 = true;
    std::vector<int> calls;
    std::string argument;
    std::int32_t first = 0;
    first = timers.setTimeout(
        [&](const Arguments& args) {
            // Clears the very timer whose callback is running and adds another with different
            // arguments. The arguments are read only afterwards, so they must survive the removal
            // and not turn into "other".
            timers.clearSetTimeout(first);
            timers.setInterval(note(calls), 0.4f, "second", Arguments{"other"});
            argument = args.at(0).text();
        },
        0.4f, "first", Arguments{"own"});
    run(6);
    EXPECT_EQ(argument, "own");
    // The first fires in frame 3, and an interval of one step registered there is first called
    // three frames later.
    EXPECT_EQ(calls, (std::vector{6}));
    // Static, so it is put back for the tests that follow.
    TimeManager::flag2 = false;
}

TEST_F(TimeManagerTest, MisuseLeavesTheOtherTimersAlone) {
    std::vector<int> never, interval, timeout;
    EXPECT_EQ(timers.setInterval(note(never), NAN, "a"), 0);
    timers.setInterval(note(interval), 1, "a");
    // Unpausing a timer that was not paused must not shift it: it still fires in frame 5.
    timers.unpause(timers.setTimeout(note(timeout), 1, "a"));
    run(6);
    EXPECT_EQ(interval, std::vector{5});
    EXPECT_EQ(timeout, std::vector{5});
}

TEST_F(TimeManagerTest, OneThatFailsIsGone) {
    testing::expectErrors();
    std::int32_t id = timers.addFrameListener([](const Arguments&) { throw Error("broken"); }, "a");
    run(3);
    EXPECT_THROW(timers.getTimerData(id), ArgumentError);
}

TEST_F(TimeManagerTest, GroupsAreRemovedByTheirTag) {
    std::vector<int> calls;
    auto count = [&](const std::string& sign) {
        calls.clear();
        timers.addFrameListener(note(calls), sign);
        // Two frames, because a listener is not called in the first.
        run(2);
        return !calls.empty();
    };
    // The tag matches as the whole sign or between two underscores. At the front of a longer sign,
    // or as part of a word, it does not.
    for (auto [sign, stays] : {std::pair{"pop", false}, {"x_pop_y", false}, {"pop_x", true}, {"popx_y", true}}) {
        EXPECT_TRUE(count(sign));
        timers.removeAllTimeByDomain("pop");
        calls.clear();
        run(1);
        EXPECT_EQ(!calls.empty(), stays) << sign;
        // Takes away a listener that stayed, by the id of the timer added last. Left alone, it
        // would go on noting calls into the same vector in the next round.
        timers.clearInterval(timers.total());
    }
}

Routine steps(int* count) {
    // Raises the count after each wait, so the third increase is also the end.
    for (; *count < 3; ++*count) co_await nextFrame();
}

TEST_F(TimeManagerTest, TasksTellTheirEnd) {
    int count = 0;
    std::vector<bool> ends;
    Ref<Task> task = create<Task>(steps(&count), true);
    task->whenFinished([&](bool stopped) { ends.push_back(stopped); });
    run(3);
    // The body starts in the first frame and waits; frames 2 and 3 bring two increases, and the
    // fourth frame the last.
    EXPECT_EQ(count, 2);
    EXPECT_TRUE(ends.empty());
    run(1);
    EXPECT_EQ(ends, std::vector{false});
    task = create<Task>(steps(&(count = 0)), true);
    task->whenFinished([&](bool stopped) { ends.push_back(stopped); });
    run(1);
    task->Stop();
    run(3);
    // Still the one from the first task: a stop alone tells the listener nothing in the frames
    // that follow.
    EXPECT_EQ(ends.size(), 1u);
}

// The parameter lives in the coroutine's frame, so the starter is held until that frame is
// destroyed, though the body doesn't use it.
Routine work(Ref<Object> starter, bool fails) {
    co_await nextFrame();
    if (fails) throw Error("broken");
}

TEST_F(TimeManagerTest, ATaskLetsGoOfItsStarterHoweverItEnds) {
    testing::expectErrors();
    struct {
        const char* what;
        bool fails, stopped, startedAgain;
        std::vector<bool> ends;
    } cases[] = {
        {"done", false, false, false, {false}},
        {"failed", true, false, false, {true}},
        {"stopped", false, true, false, {}},
        {"started again", false, true, true, {true}},
    };
    for (auto& one : cases) {
        std::vector<bool> ends;
        Ref<Object> starter = create<List>();
        Ref<Task> task = create<Task>(work(starter, one.fails), true);
        task->whenFinished([&ends, starter](bool early) { ends.push_back(early); });
        if (one.stopped) task->Stop();
        if (one.startedAgain) task->Start();
        run(1);
        // Three while it runs: this variable, the coroutine's parameter and the listener's
        // capture. Afterwards the task must have dropped the last two, although it still exists
        // itself.
        EXPECT_EQ(starter->references(), task->Running() ? 3 : 1) << one.what;
        run(1);
        EXPECT_FALSE(task->Running()) << one.what;
        EXPECT_EQ(ends, one.ends) << one.what;
        EXPECT_EQ(starter->references(), 1) << one.what;
    }
}

TEST(DorvoTimeUtilsTest, FormatsAndReadsTimes) {
    // In this POSIX notation the sign is reversed: CST-8 means eight hours ahead of UTC. The
    // expected texts below depend on it.
    setenv("TZ", "CST-8", 1);
    tzset();
    using T = DorvoTimeUtils;
    EXPECT_EQ(T::timerToString(59), "00:00:59");
    EXPECT_EQ(T::timerToString(3725), "01:02:05");
    // Hours are not turned into days here, unlike in timerToString2, where 90061 s are 1 day, 1
    // hour, 1 minute and 1 second.
    EXPECT_EQ(T::timerToString(360000), "100:00:00");
    EXPECT_EQ(T::timerToString2(90061), "01:01:01:01");
    EXPECT_EQ(T::checkTimeHms("9:5:3"), "09:05:03");
    EXPECT_EQ(T::addNum(-3), "0-3");
    T::setServerTime(1500);
    EXPECT_EQ(T::getNowFormat("/"), "1970/01/01 08:00:01:0000");
    EXPECT_EQ(T::getUnixTimeFormat(1705320000), "2024/01/15 20:00:00");
    EXPECT_EQ(T::getTimeByYmdHms("2024/1/15 20:0:0"), 1705320000);
    // In this zone 08:00:05 on the first day of 1970 is 5 s after the epoch.
    EXPECT_EQ(T::getTimeByHms("8:0:5"), 5);
    EXPECT_EQ(T::getTimeFormat(2024, 2, 29), "2024/02/29 00:00:00");
    EXPECT_THROW(T::getTimeFormat(2023, 2, 29), ArgumentError);
    EXPECT_THROW(T::checkTimeHms("9:5"), ArgumentError);
    // The calendar can't hold these. A NaN fails any comparison, so a range check has to be
    // written to refuse it too.
    for (double absurd : {1e12, -1e12, 1e300, std::nan("")}) EXPECT_THROW(T::getUnixTimeFormat(absurd), ArgumentError);
    EXPECT_THROW(T::ConvertDateTimeInt(INT64_MIN), ArgumentError);
    T::setServerTime(INT64_MAX);
    // Held at 23:59:59 UTC, which reads 07:59:59 eight hours ahead; substr skips the date and the
    // blank.
    EXPECT_EQ(T::getNowFormat("/").substr(11), "07:59:59:0000");  // the calendar's last second
    Clock::setStep(0.4);
    EXPECT_EQ(T::xDateSeconds(), "1704067200");
}

}  // namespace
}  // namespace dorvo
