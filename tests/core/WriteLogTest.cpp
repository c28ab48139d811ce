/*
 * Sends messages through the game's log functions and compares what arrives in the two possible
 * places, the log file and the console. The fixture listens to the console and collects its lines
 * as text, while files are read back after the writers have been stopped. A test usually starts
 * the writers, calls run() and then logs; which place gets a message depends on the platform and
 * the switches set before. The later tests add errors from other threads and writers that restart
 * while threads are logging.
 */
#include <gtest/gtest.h>

#include <regex>
#include <thread>

#include "app/DorvoGame.h"
#include "config/CacheFolder.h"
#include "config/PackConfig.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "core/WriteLog.h"
#include "engine/files/Files.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/Errors.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

class WriteLogTest : public ::testing::Test {
protected:
    void SetUp() override {
        CacheFolder::path = folder.path();
        PackConfig::GetInstance();  // the start has loaded it before anything logs
        log::setPrinting(false);
        listener = log::listen([this](const log::Line& line) {
            // The string is indexed by the number of the kind, so its letters have to keep the
            // order of the enumeration.
            console += std::string(&"iwex"[static_cast<int>(line.kind)], 1) + " " + line.message + "\n";
        });
    }
    void TearDown() override {
        // The listener captures the fixture, so it has to be gone before the fixture is.
        log::stopListening(listener);
        WriteLog::stopWriters();
    }
    /// What a log file holds, with "T" for the time of day.
    std::string file(const std::string& name = "outLog.txt") {
        // Stopping makes the writers finish what is queued, so the file is complete when it is
        // read. A test that wants to log to the file after this has to start them again.
        WriteLog::stopWriters();
        static const std::regex time(R"(\d\d:\d\d:\d\d:\d\d\d\d)");
        return std::regex_replace(Files::readText(folder / name), time, "T");
    }
    testing::TemporaryFolder folder;
    std::string console;
    int listener;
};

TEST_F(WriteLogTest, AReleaseBuildLogsToItsFile) {
    // Held back until the writers exist, then written first.
    DorvoDebug::Log("before the writers");
    WriteLog::startWriters();
    WriteLog::run();
    DorvoDebug::Log("hello", 5);
    DorvoDebug::socketLog("a", 1);
    DorvoDebug::LogWarning("careful");
    DorvoDebug::LogError("boom");
    DorvoDebug::threadLog("t");
    DorvoDebug::loadLog("l", 0.5f, true);
    DorvoDebug::writeLog(Value());
    // Appears neither in the file nor on the console of a release build.
    DorvoDebug::Log3("for the editor");
    EXPECT_EQ(file(),
              "\n"
              "T>:before the writers / \n"
              "T>:hello / 5 / \n"
              "T>:type socket:a / 1 /  / \n"
              "T::careful /  / \n"
              "T>::boom /  / \n"
              "Ttype thread:t / \n"
              "T>:type load:l / 0.5 / True / \n"
              "T: / \n");
    EXPECT_EQ(console, "i >>>" + folder / "outLog.txt\n");
    // Warnings go to the common log in order with the rest; this file gets no more than its first
    // empty line.
    EXPECT_EQ(file("outWarning.txt"), "\n");
}

TEST_F(WriteLogTest, TheWritersKeepTheFolderThatTheyStartedWith) {
    WriteLog::startWriters();
    // Changed after the start, so it must have no effect; file() still looks in the first folder.
    CacheFolder::path = folder / "elsewhere";
    WriteLog::writeLog("here");
    EXPECT_EQ(file(), "\nhere\n");
}

TEST_F(WriteLogTest, AListenersErrorReachesNeitherTheWriterNorTheOtherListeners) {
    testing::expectErrors();
    int heard = 0;
    // Registered before the one that counts, which therefore hears something only if the error is
    // caught for each listener separately.
    int failing = log::listen([](const log::Line&) { throw Error("broken"); });
    int next = log::listen([&](const log::Line&) { ++heard; });
    log::warning("a");
    // Joined at once, so the count is read after the other thread has raised it.
    std::thread([] { log::exception("worker", Error("b")); }).join();
    EXPECT_EQ(heard, 2);
    for (int id : {failing, next}) log::stopListening(id);
}

TEST_F(WriteLogTest, ALogThatCannotBeEmptiedStopsNobodyAndBeginsLater) {
    // A folder under the log's name keeps the file from being opened and emptied at the start.
    Files::createFolder(folder / "outLog.txt");
    WriteLog::startWriters();
    WriteLog::run();
    EXPECT_NE(console.find("w the log can't be written"), std::string::npos) << console;
    Files::remove(folder / "outLog.txt");
    // The emptying is made up for at the next message: this old line must be gone from the result,
    // not stand before the new one.
    Files::write(folder / "outLog.txt", "of the last run\n");
    DorvoDebug::Log("hello");
    EXPECT_EQ(file(), "\nT>:hello / \n");
}

TEST_F(WriteLogTest, TheEditorLogsToItsConsole) {
    Platform::current = Platform::Kind::windowsEditor;
    DorvoDebug::isEditor = true;  // as the first scene sets it
    WriteLog::startWriters();
    WriteLog::run();
    DorvoDebug::Log("hello", 5);
    DorvoDebug::LogWarning("careful");
    DorvoDebug::LogError("boom");
    DorvoDebug::Log3("for the editor");
    // Skips the first line, with which run() names the log file.
    EXPECT_EQ(console.substr(console.find('\n') + 1),
              "i >:hello / 5 / \n"
              "w :careful / \n"
              "i >: ------ error ------ / :boom /  / \n"
              "e :boom / \n"
              "i :for the editor / \n");
    EXPECT_EQ(file(), "\n");
}

TEST_F(WriteLogTest, LoggingStopsAndStartsAgain) {
    Platform::current = Platform::Kind::android;
    WriteLog::startWriters();
    WriteLog::run();
    DorvoDebug::enabled = false;
    DorvoDebug::Log("unheard");
    // Switching the log off silences Log() but not loadLog(), which needs a writer all the same.
    DorvoDebug::loadLog("loads are always logged");
    DorvoDebug::stopLogThread();
    DorvoDebug::loadLog("but not without a writer");
    // Switching on brings the writer back. It appends this time: the line from before the stop is
    // still in the file.
    DorvoDebug::enabled = true;
    DorvoDebug::Log("again");
    DorvoDebug::luaSetLogEnabled = false;
    DorvoDebug::Log("unwanted");
    EXPECT_EQ(file(), "\nT>:type load:loads are always logged / \nT>:again / \n");

    Platform::current = Platform::Kind::windowsPlayer;
    DorvoDebug::enabled = false;
    // The Windows player doesn't accept being switched off; the assignment leaves the value true.
    EXPECT_TRUE(DorvoDebug::enabled);
}

TEST_F(WriteLogTest, TheDeviceReportIsComplete) {
    DeviceFacts::set("deviceModel", "P7");
    std::string report = DorvoDebug::getSystemInfo();
    // Pins the number of lines, so a fact that drops out of the report is noticed.
    EXPECT_EQ(std::count(report.begin(), report.end(), '\n'), 19);
    EXPECT_NE(report.find("\n设备的模型:P7\n"), std::string::npos);
}

TEST_F(WriteLogTest, EngineErrorsOfAnyThreadReachTheGameOnce) {
    testing::expectErrors();
    Ref<DorvoGame> game = SceneObject::make("game")->add<DorvoGame>();
    std::string shown;
    game->addEventListener(
        DorvoEventEnum::gameErrorEvent,
        [&](DorvoEvent& event) {
            shown += event.data2.text() + " at " + event.data.text() + "; ";
            // An error logged while one is being reported must not be reported in turn.
            log::error("the report fails too");  // or it would come back in every frame
        },
        "test");
    WriteLog::registerLogCallback(false);
    std::thread([] { log::exception("a worker", Error("boom")); }).join();
    // The error came from another thread, so it waits for a frame of the main thread before the
    // game hears of it.
    EXPECT_EQ(shown, "");
    for (int frame = 0; frame < 6; ++frame) World::frame();
    EXPECT_EQ(shown, "boom at a worker; ");
    // Started only now: the error's text was kept until there was a file for it.
    WriteLog::startWriters();
    EXPECT_NE(file().find("\na worker\n---------------------------\nboom\na worker\n"), std::string::npos);
}

TEST_F(WriteLogTest, ManyThreadsLogWhileTheWritersComeAndGo) {
    WriteLog::run();
    Clock::setStep(0.03);
    std::vector<std::thread> threads;
    for (int t = 0; t < 4; ++t)
        threads.emplace_back([t] {
            for (int i = 0; i < 500; ++i) DorvoDebug::Log(t, i);
        });
    for (int i = 0; i < 20; ++i) {
        WriteLog::startWriters();
        Clock::sample();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // Leaves logging on after round 18, so that the final round restarts the writers under
        // full load.
        if (i < 19) DorvoDebug::luaSetLogEnabled = i % 2 == 0;
    }
    for (std::thread& thread : threads) thread.join();
    DorvoDebug::luaSetLogEnabled = true;
    DorvoDebug::Log("the last");
    // How many lines are silenced depends on timing, so only the end is compared: after the join,
    // nothing may come behind this message.
    EXPECT_TRUE(file().ends_with("T>:the last / \n"));
}

}  // namespace
}  // namespace dorvo
