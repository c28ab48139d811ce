/*
 * Runs a whole game and checks what DorvoLuaIO keeps on disk, sends and reports. Text logs can be
 * read back at once, whereas chat logs go through a writer that works in the background, so those
 * tests wait for frames or force the write with a pause. Role settings, the message pool and the
 * start record are shared state, which makes the order of calls within a test matter.
 */
#include <gtest/gtest.h>

#include <thread>

#include "../../tools/serving/HttpServer.h"
#include "base/SharedObject.h"
#include "config/DorvoCore.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/platform/NativeSide.h"
#include "engine/scene/World.h"
#include "net/messages/DorvoSocketSendDataProxy.h"
#include "net/socket/DorvoSocketManager.h"
#include "services/DorvoLuaIO.h"
#include "support/Frames.h"
#include "support/Game.h"
#include "support/Script.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

struct DorvoLuaIOTest : ::testing::Test {
    // Six frames pass before each test body so that the game is running when it begins.
    void SetUp() override { game.frames(6); }
    testing::Game game;
};

TEST_F(DorvoLuaIOTest, TextsOfThePlayerComeBackAndStayInTheirFolder) {
    // The text has 10007 bytes: 6 for the two characters, 1 for the line break and 10000 for the
    // filling. A file under 200 bytes shows that it is stored compressed.
    std::string text = "你好\n" + std::string(10000, 'x');
    DorvoLuaIO::writeTxtLog("diary", text);
    EXPECT_EQ(DorvoLuaIO::readTxtLog("diary"), text);
    std::string file = game.folder / "files/img/txt/diary.txt";
    EXPECT_LT(Files::size(file), 200);
    // A file that cannot be unpacked reads as empty, just like a missing one; neither raises an
    // error.
    Files::write(file, "no archive");
    EXPECT_EQ(DorvoLuaIO::readTxtLog("diary"), "");
    EXPECT_EQ(DorvoLuaIO::readTxtLog("none"), "");

    DorvoLuaIO::writeChatLog("7", "hello");
    EXPECT_TRUE(testing::framesUntil([] { return DorvoLuaIO::readChatLog("7") == "hello"; }));

    testing::Script script;
    // Names that would leave the folder, or name nothing, are refused. The last one passes through
    // two levels of escaping and reaches the function as a, one backslash, b.
    for (const char* name : {"../diary", "a/b", "..", "", "a\\\\b"}) {
        std::string call = std::string("('") + name + "', 'x')";
        // An error raised by the call comes back as the text of the script's result, so it can be
        // searched.
        EXPECT_NE(script("DorvoLuaIO.writeTxtLog" + call).find("no plain file name"), std::string::npos) << name;
        EXPECT_NE(script("DorvoLuaIO.writeChatLog" + call).find("no plain file name"), std::string::npos) << name;
    }
}

TEST_F(DorvoLuaIOTest, APauseWritesWhatTheDiskHadRefused) {
    const std::string file = game.folder / "files/img/chat/7.txt";
    // A folder in the place of the log file makes the write fail until it is removed.
    Files::createFolder(file + "/inside");
    DorvoLuaIO::writeChatLog("7", "hello");
    std::this_thread::sleep_for(std::chrono::milliseconds(100));  // the writer has tried, and rests for seconds
    std::filesystem::remove_all(file);
    // The pause must write the waiting text before it returns, since the file is checked right
    // after with no frame in between.
    World::setPaused(true);
    EXPECT_TRUE(Files::isFile(file));
    EXPECT_EQ(DorvoLuaIO::readChatLog("7"), "hello");
}

TEST_F(DorvoLuaIOTest, EachRoleHasItsOwnSettings) {
    testing::Script script;
    // The role number does not fit into 32 bits, and the key must hold all its digits, without an
    // exponent or a decimal part.
    script("DorvoLuaIO.reflashSharedobject(100000000000001, 7)");
    EXPECT_TRUE(script("return DorvoLuaIO.getSharedobjectKey()").ends_with("_100000000000001_7"));
    SharedObject::setValue("hat", "red");
    script("DorvoLuaIO.reflashSharedobject(100000000000002, 7)");
    EXPECT_EQ(SharedObject::getValue("hat"), "");
    // Numbers given as text lead to the same key, so the value saved under the first role is back.
    script("DorvoLuaIO.reflashSharedobject('100000000000001', '7')");
    EXPECT_EQ(SharedObject::getValue("hat"), "red");
}

TEST_F(DorvoLuaIOTest, AMessageThatCannotBeSentIsPooledOnce) {
    Ref<DorvoSocketSendDataProxy> message = create<DorvoSocketSendDataProxy>();
    EXPECT_FALSE(DorvoLuaIO::sendMainSocketDataProxy(message));
    // The second failure must not add the message again: the pool is expected to hold it once and
    // nothing else.
    EXPECT_FALSE(DorvoLuaIO::sendMainSocketDataProxy(message));
    EXPECT_EQ(DorvoSocketManager::cacheSendSockets, std::vector{message});
}

TEST_F(DorvoLuaIOTest, AStepOfTheStartIsReportedOnceForEachVersion) {
    // The rows build on one another. Steps are compared as whole numbers, so 1 and 100 are new
    // although 10 is recorded; a new version starts the record afresh, and an empty version leaves
    // it as it was.
    struct {
        const char* version;
        std::int32_t step;
        const char* record;
    } cases[] = {{"1.0", 10, "1.0@10"},        {"1.0", 1, "1.0@10,1"}, {"1.0", 10, "1.0@10,1"},
                 {"1.0", 100, "1.0@10,1,100"}, {"1.1", 1, "1.1@1"},    {"", 5, "1.1@1"}};
    for (auto& one : cases) {
        NativeSide::set("VersionName", one.version);
        DorvoLuaIO::gameStartReport(one.step);
        EXPECT_EQ(Preferences::getText("game_start_report"), one.record) << one.version << " " << one.step;
    }
}

TEST_F(DorvoLuaIOTest, AReportArrivesFieldByField) {
    testing::HttpServer server;
    DorvoCore::httpVersion->crash_domain = server.url("");
    DorvoCore::packclientVersion->PRODUCTID = "p1";
    DorvoLuaIO::report("s", "r", "home", "main", "2", "3");
    DorvoLuaIO::report("s", "r", "home", "", "2", "3");
    DorvoLuaIO::report("s", "r", "home", "", "2", "4");  // without a scene, and too soon after another
    ASSERT_TRUE(server.waitFor(2));
    EXPECT_EQ(server.questions()[0].path, "/report/gam/gather.do");
    EXPECT_EQ(server.questions()[0].form(),
              "m=clientClick productId=p1 serverId=s roleId=r location=home scene=main bStep=2 sStep=3 url=" +
                  server.url("/report/gam/gather.do") + " submitType=post");
    // Waits a little longer to prove an absence: the third report differs from the second in its
    // last step only and must not arrive.
    EXPECT_FALSE(server.waitFor(3, 0.3));
}

}  // namespace
}  // namespace dorvo
