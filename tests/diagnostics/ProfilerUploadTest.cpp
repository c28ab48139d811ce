/*
 * Connects the profiler's sender to a server run by the test and checks the bytes that arrive,
 * then what happens when that server hangs up or stops reading. Scripts and the overlay send
 * through the same static instance, which connect() creates through Lua.
 */
#include "diagnostics/ProfilerPanel.h"
#include "diagnostics/ProfilerUpload.h"
#include "engine/log/Log.h"
#include "engine/panels/Panels.h"
#include "support/Frames.h"
#include "support/GameServer.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

class ProfilerUploadTest : public testing::UiTest {
protected:
    // The server member is built before this body runs, so its port is known here, and it must be
    // set before connect().
    ProfilerUploadTest() { ProfilerUpload::port = server.port(); }

    const Ref<ProfilerUpload>& connect() {
        EXPECT_EQ(lua("ProfilerUpload.New():connectProfilerServer()"), "");
        return ProfilerUpload::instance;
    }

    testing::GameServer server;
};

TEST_F(ProfilerUploadTest, ItTellsOfTheDeviceThenSendsForScriptsAndTheOverlay) {
    lua("DorvoLuaIO.sendProfilerMsg(7, 'nobody listens') ProfilerUpload.New():sendMsg(7, 'not connected')");
    Ref<ProfilerUpload> sender = connect();
    ASSERT_TRUE(server.accept());
    lua("DorvoLuaIO.sendProfilerMsg(7, '衣服') ProfilerUpload.instance:sendMsg(1, {'a', 'b'})");
    // A string goes out bare after its number and "~", while each entry of a table is closed by
    // "\n!". The device information comes first, so neither message sent before the connection was
    // kept.
    EXPECT_EQ(server.receiveUpTo("b\n!"), "2~" + DorvoDebug::getSystemInfo() + "7~衣服1~a\n!b\n!");

    ProfilerPanel::isDrawn = ProfilerPanel::profile->showPanel = true;
    EXPECT_TRUE(server.receiveUpTo("\n!3~").starts_with("1~memory:"));
    EXPECT_NE(server.receiveUpTo("\n!profile\n!").find("UI Root\n!"), std::string::npos);
    // The window's own controls are not drawn while its content goes to the server.
    EXPECT_EQ(std::ranges::count(Panels::pieces(), "renderLevel:3", &Panels::Piece::text), 0);

    server.hangUp();
    EXPECT_TRUE(testing::framesUntil([&] { return !sender->isConnected(); }, 30));
}

TEST_F(ProfilerUploadTest, AServerThatTakesNothingIsLeftAndTriedOnceMore) {
    ProfilerUpload::timeOut = 1;
    int failedAttempts = 0;
    int listener = log::listen(
        [&](const log::Line& line) { failedAttempts += line.message.find("连接服务器失败，1") != std::string::npos; });
    Ref<ProfilerUpload> sender = connect();
    ASSERT_TRUE(server.accept());
    server.stall();
    // 32 MB are more than the stalled connection takes, so the rest stays waiting.
    sender->sendMsg(5, std::string(32 << 20, 'x'));
    // 25 frames are about 0.83 s, within the limit of one second; ten more make 1.17 s.
    frames(25);
    sender->sendMsg(5, "still in time");
    EXPECT_TRUE(sender->isConnected());
    frames(10);
    sender->sendMsg(5, "too late");
    EXPECT_FALSE(sender->isConnected());
    // The one new attempt fails between 55 and 70 frames after the loss, and 200 further frames
    // bring no other.
    for (auto [count, attempts] : {std::pair{55, 0}, {15, 1}, {200, 1}}) {
        frames(count);
        sender->sendMsg(5, "lost");
        EXPECT_EQ(failedAttempts, attempts);
    }
    log::stopListening(listener);
}

}  // namespace
}  // namespace dorvo
