/*
 * Plays a game's network life between Lua scripts and a small server inside the test: connecting,
 * login and key, framing, compression, retries, closing and quitting. A message from the server
 * passes through a parser into a record and on to a handler, which adds to the list heard;
 * connection events land in the same list, so one string shows their order. The server does
 * nothing on its own, so a test decides when it accepts, sends, stalls or hangs up. Handling
 * happens in frames, and next() runs them until enough has been heard. The last test runs the
 * whole program instead.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <fstream>
#include <random>

#include "config/DorvoCore.h"
#include "core/DorvoTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "net/messages/ByteArrayBuffer.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"
#include "net/socket/DorvoSocketManager.h"
#include "net/socket/SocketConnThread.h"
#include "support/Errors.h"
#include "support/Frames.h"
#include "support/GameServer.h"
#include "support/Program.h"
#include "support/UiTest.h"

// Weak, so the address is null unless a sanitizer's runtime is linked in. Check it before calling.
extern "C" __attribute__((weak)) std::size_t __sanitizer_get_current_allocated_bytes();

namespace dorvo {
namespace {

using Server = testing::GameServer;

/// A game's side of the protocol: it logs in, is given its key, and notes all that it hears.
constexpr const char* client = R"(
    heard = {}
    function note(text) heard[#heard + 1] = text end
    function send(id, text)
        local message = DorvoLuaIO.getSocketSendDataProxy(id, 3)
        message:addStringData(text)
        return DorvoLuaIO.sendMainSocketDataProxy(message)
    end
    local function parse(buffer)
        local record = DorvoLuaIO.createSocketReceiveDataProxy(buffer)
        record:addMutableString()
        return record
    end
    Parsers = { login = parse, say = parse, run = parse }
    Handlers = {
        socketTologin = function(record) DorvoLuaIO.setGameSocketKey(record:getItemData(3)) note("in") end,
        socketTosay = function(record) note(record:getItemData(3)) end,
        socketTorun = function(record) loadstring(record:getItemData(3))() end,
    }
    SocketErrorCommand = { error = function(record) note("error " .. record:getErrorCode()) end }
    DorvoLuaIO.addServerInterfaceLua({ login = 1000, say = 2000, run = 3000 }, "Codes")
    DorvoLuaIO.addParserServerCodeLua(Parsers, "Parsers")
    DorvoLuaIO.getReceiveSocketDataCommand():registerCommandLua(Handlers, "Handlers")
    for name, word in pairs { connNetSucEvent = "up", connNetFaultEvent = "fault", connNetDisEvent = "down" } do
        GameMain.Instance():listenerAppEvent(name, function(event)
            note((event.data2 and "" or "chat ") .. word)
        end, "test")
    end
    GameMain.Instance():listenerAppEvent("connNetRetryEvent", function(event) note(event.data.data) end, "test")
)";

// Connects the script client to the server. Message 1000 sets the key, 2000 notes its text and
// 3000 runs its text as Lua, which lets a test act from inside a handler. The body of a received
// record starts at item 3, after the id, the error code and the compression flag.
class ConnectionTest : public testing::UiTest {
protected:
    void SetUp() override {
        ASSERT_EQ(lua(client), "");
        give("port", server.port());
    }
    // Logs in nobody: the connection is up, but without a key only a login gets through unless the
    // script has switched that off.
    void connect() {
        lua("DorvoLuaIO.connectGameSocket('127.0.0.1', port)");
        ASSERT_TRUE(server.accept());
        ASSERT_EQ(next(1), "up");
    }
    std::string say(const std::string& text) const { return server.frame(2000, Server::text(text)); }
    std::string run(const std::string& chunk) const { return server.frame(3000, Server::text(chunk)); }
    int heard() { return std::stoi(lua("return #heard")); }
    /// What the scripts have heard by the time that it is so much.
    std::string next(int count) {
        // Stops at count entries or when the time is up, then returns and empties the whole list.
        // More entries than expected show up in the string as well.
        testing::framesUntil([&] { return heard() >= count; }, 20);
        return lua("local all = table.concat(heard, '|') heard = {} return all");
    }
    /// Without frames: until all that the server has sent waits in the connection.
    void hangUpAndWait() {
        server.hangUp();
        // Gives up after 20,000 rounds of a millisecond. No frame runs here, so the messages stay
        // unhandled.
        for (int i = 0; i < 20'000 && DorvoCore::mainSocketManager->isConneted(); ++i) usleep(1000);
    }

    Server server;
};

// Follows one player through login, chat, a lost line, a return and a close. A message other than
// a login that is sent before the key is dropped, not kept, though send() still answers true.
TEST_F(ConnectionTest, AScriptLogsInChatsLosesTheConnectionAndComesBack) {
    connect();
    EXPECT_EQ(lua("return send(2000, 'too early') and send(1000, 'anna')"), "True");
    std::optional<Server::Message> login = server.receive();
    ASSERT_TRUE(login);
    EXPECT_EQ(std::tuple(login->id, login->back, login->body), std::tuple(1000, 3, Server::text("anna")));
    server.send(server.frame(1000, Server::text("k3y!")));
    EXPECT_EQ(next(1), "in");

    // Set only after the login has been exchanged, which went in plain.
    server.key = "k3y!";
    lua("send(2000, '你好, everybody')");
    EXPECT_EQ(server.receive().value().body, Server::text("你好, everybody"));
    // One byte per frame, so the message has to be put together from many reads, its length
    // included.
    for (char byte : say("byte by byte")) server.send({byte}), World::frame();
    // A bare length of 4 is a frame with nothing in it, and the ids 77 and 0 have no handler. None
    // of the three may be heard or disturb the long text behind them.
    server.send(Server::number(4, 4) + server.frame(77) + server.frame(0) + say(std::string(5000, 'x')));
    server.send(server.frame(2000, Server::text("packed, packed, packed"), 0, true));
    server.send(server.frame(2000, Server::text("refused"), 5));
    // A message with an error code is told twice: first to SocketErrorCommand, then to its usual
    // handler.
    EXPECT_EQ(next(5), "byte by byte|" + std::string(5000, 'x') + "|packed, packed, packed|error 5|refused");

    // The line breaks in the middle of a frame. The key stays, the half frame doesn't.
    server.send(say("last words") + say("never whole").substr(0, 9));
    server.hangUp();
    EXPECT_EQ(next(2), "last words|down");
    EXPECT_EQ(lua("return send(2000, 'anybody?')"), "False");
    lua("DorvoCore.mainSocketManager:reconn()");
    ASSERT_TRUE(server.accept());
    server.send(say("welcome back"));
    // If the nine bytes of the broken frame were still there, this message would be read as their
    // continuation.
    EXPECT_EQ(next(2), "up|welcome back");

    // After a close it needs a new key.
    lua("DorvoLuaIO.closeGameSocket()");
    EXPECT_EQ(next(1), "down");
    EXPECT_TRUE(DorvoSocketManager::socketList.empty());
    // The next login goes out in plain again, so the server must forget the old key too.
    server.key.clear();
    connect();
    EXPECT_EQ(DorvoSocketManager::socketList.size(), 1u);
    lua("send(2000, 'dropped') send(1000, 'again')");
    EXPECT_EQ(server.receive().value().body, Server::text("again"));
}

// At most five messages are handled in a frame, so twelve take three frames. The loss is told only
// after the last of them, 31 frames later, and just once.
TEST_F(ConnectionTest, WhatTheServerSaidBeforeItHungUpComesFiveAFrameAndThenTheLoss) {
    connect();
    std::string twelve;
    for (int i = 0; i < 12; ++i) twelve += say("word");
    // Everything has to be taken at once, or the hang-up would cut off the rest.
    ASSERT_EQ(server.offer(twelve), twelve.size());
    hangUpAndWait();
    for (int expected : {5, 10, 12}) {
        frames(1);
        EXPECT_EQ(heard(), expected);
    }
    frames(30);
    EXPECT_EQ(heard(), 12);
    frames(1);
    EXPECT_EQ(lua("return heard[13]"), "down");
    frames(70);
    EXPECT_EQ(heard(), 13);
}

// The length counts its own four bytes, so anything below 4 is impossible, and 16 MiB is the most
// allowed. What follows cannot be found any more, so "behind" is never heard, while "before" still
// arrives.
TEST_F(ConnectionTest, ALengthThatCannotBeEndsTheConnection) {
    for (std::int64_t length : {3, 0, -1, (16 << 20) + 1}) {
        connect();
        server.send(say("before") + Server::number(length, 4) + say("behind"));
        EXPECT_EQ(next(2), "before|down") << length;
    }
}

TEST_F(ConnectionTest, AMessageThatFailsCostsOnlyItself) {
    testing::expectErrors();
    // The limit also holds for the inflated size: the 30,000 letters below are tiny on the wire
    // but pass 20,000 when unpacked.
    ByteArrayBuffer::largestFrame = 20'000;
    connect();
    // Two bytes of id, four of error code and a flag of 1, which says that the rest is deflated.
    std::string head = Server::number(2000, 2) + Server::number(0, 4) + Server::number(1, 1);
    server.send(server.frameOf(head + "no stream") + server.frameOf(head + Server::deflated("cut off").substr(0, 5)) +
                server.frame(2000, Server::text(std::string(30'000, 'b')), 0, true) + say("quiet"));
    EXPECT_EQ(next(1), "quiet");
    // Bad compressed data is dropped without an error in the scripts.
    EXPECT_EQ(errors, "");
    // A handler that raises, a body without the text its parser wants, and a payload too short for
    // an id. The message behind them must still be handled.
    server.send(run("error('broken handler')") + server.frame(2000) + server.frameOf("x") + say("still here"));
    EXPECT_EQ(next(1), "still here");
    EXPECT_NE(errors.find("broken handler"), std::string::npos);
    errors.clear();
}

// Each failed attempt tells its own line, and the fault follows the third. The stalled server
// makes attempts run out of time, and one that stopped listening makes them fail outright; both
// must read the same.
TEST_F(ConnectionTest, ThreeAttemptsAreToldInOrderAndTheFaultComesLast) {
    const std::string failure = "重连(1/3)|重连(2/3)|重连(3/3)|fault";
    // Short, because against the stalled server each attempt lasts this long.
    SocketConnThread::attemptSeconds = 0.1;
    server.stall();
    lua("DorvoLuaIO.connectGameSocket('127.0.0.1', port)");
    EXPECT_EQ(next(4), failure);
    server.stopListening();
    lua("DorvoLuaIO.connectGameSocket('localhost', port)");
    EXPECT_EQ(next(4), failure);
    // An empty host, and below a port above 65535, are given up at once, with no attempts told.
    lua("DorvoLuaIO.connectChatSocket('', port)");
    EXPECT_EQ(next(1), "chat fault");
    lua("DorvoLuaIO.connectChatSocket('127.0.0.1', 70000)");
    EXPECT_EQ(next(1), "chat fault");
}

// With other, other, good the third attempt succeeds. With a fourth address in the list the good
// one is never reached, because there are only three attempts. After a failed version 6 address
// the next attempt goes to the version 4 one, skipping the remaining version 6 entries. An empty
// list is a fault without any attempt.
TEST_F(ConnectionTest, EachAttemptTakesTheHostsNextAddress) {
    // The server listens on the good one only.
    const Address good{"127.0.0.1"}, other{"127.0.0.2"}, version6{"::1", true};
    struct {
        std::vector<Address> addresses;
        int count;
        const char* heard;
    } cases[] = {
        {{good, other}, 1, "up"},
        {{other, other, good}, 3, "重连(1/3)|重连(2/3)|up"},
        {{version6, version6, version6, good}, 2, "重连(1/3)|up"},
        {{other, other, other, good}, 4, "重连(1/3)|重连(2/3)|重连(3/3)|fault"},
        {{}, 1, "fault"},
    };
    // Static, so that the lambda below can use it without a capture.
    static std::vector<Address> addresses;
    SocketConnThread::resolve = [](const std::string&) { return addresses; };
    for (auto& one : cases) {
        addresses = one.addresses;
        lua("DorvoLuaIO.connectGameSocket('game.test', port)");
        EXPECT_EQ(next(one.count), one.heard);
    }
}

// The lookup of game.test hangs until mayAnswer is set. Meanwhile frames run, joinAll() does not
// wait for it, and a second connect takes its place.
TEST_F(ConnectionTest, ASlowLookUpHoldsUpNeitherFramesNorALaterConnectNorTheEnd) {
    static std::atomic<bool> mayAnswer = false;
    SocketConnThread::resolve = [](const std::string&) {
        mayAnswer.wait(false);
        return std::vector<Address>();
    };
    lua("DorvoLuaIO.connectGameSocket('game.test', port)");
    frames(5);
    EXPECT_TRUE(Worker::joinAll(20));
    // Works although resolve would still block, so an address written in numbers is not looked up.
    connect();
    // The value has to change before the wake-up, or the waiting thread would go back to sleep.
    // The late answer is an empty list, which would be a fault if the connect still counted.
    mayAnswer = true;
    mayAnswer.notify_all();
    server.send(say("no fault"));
    frames(5);
    EXPECT_EQ(next(1), "no fault");
}

// The handler counts a message only if its number is the next one expected, so a lost or swapped
// message stops the count for good.
TEST_F(ConnectionTest, AServerThatTalksTooFastWaitsAndLosesNothing) {
    lua("DorvoDebug.enabled = false count = 0 Handlers.socketTosay = function(record) "
        "if tonumber(record:getItemData(3)) == count then count = count + 1 end end");
    connect();
    int count = 0;
    std::string unsent;
    // Ends when the server could hand over nothing a hundred times in a row, with 2 ms between
    // tries. Any byte taken starts that count anew.
    for (int refusals = 0; refusals < 100 && count < 3000;) {  // no frame runs meanwhile
        if (unsent.empty()) unsent = say(std::to_string(count++) + std::string(30'000, ' '));
        const std::size_t taken = server.offer(unsent);
        unsent.erase(0, taken);
        refusals = taken > 0 ? 0 : refusals + 1;
        if (taken == 0) usleep(2000);
    }
    // Reaching 3000 would mean that the client had taken in some 90 MB without handling any of it.
    EXPECT_LT(count, 3000);
    // The last message is usually taken only in part; this sends the rest of it.
    server.send(unsent);
    EXPECT_TRUE(testing::framesUntil([&] { return lua("return count") == std::to_string(count); }, 60));
}

TEST_F(ConnectionTest, SwitchesHoldFromTheNextMessageOn) {
    connect();
    // With setGameIsSocketKey(0) other messages need not wait for the login. A key that is set is
    // still applied to what the client sends.
    lua("DorvoLuaIO.setGameSocketKey('k3y') DorvoLuaIO.setGameIsSocketKey(0) send(2000, 'scrambled')");
    server.send(say("plain"));
    server.key = "k3y";
    EXPECT_EQ(server.receive().value().body, Server::text("scrambled"));
    EXPECT_EQ(next(1), "plain");

    lua("ByteArray.flag1 = false");
    // With flag1 off, numbers are read with the lowest byte first. 15 is the whole frame: 4 bytes
    // of length, 2 of id (0xD0 and 7 make 2000), 4 of error code, 1 flag, 2 of text length and the
    // 2 letters.
    server.send({15, 0, 0, 0, '\xD0', 7, 0, 0, 0, 0, 0, 2, 0, 'l', 'e'});
    EXPECT_EQ(next(1), "le");
}

// The chat connection sends an ordinary message straight after connecting, without login or key.
TEST_F(ConnectionTest, TheChatWaitsForNoKey) {
    lua("DorvoLuaIO.connectChatSocket('127.0.0.1', port)");
    ASSERT_TRUE(server.accept());
    EXPECT_EQ(next(1), "chat up");
    lua("DorvoLuaIO.sendChatSocketDataProxy(DorvoLuaIO.getSocketSendDataProxy(5005, 0))");
    EXPECT_EQ(server.receive().value().id, 5005);
    lua("DorvoLuaIO.closeGameSocket() DorvoLuaIO.closeChatSocket()");  // there is no game connection to tell of
    EXPECT_EQ(next(1), "chat down");
}

/// A handler of the framework's own.
class SayCommand : public Object {
public:
    // The operation's name is what ties it to a message: "socketTo" and the name registered for
    // the id, here say for 2000.
    static void describe(ClassOf<SayCommand>& it) {
        it.extends<Object>();
        it.operation("socketTosay", &SayCommand::socketTosay);
    }
    void socketTosay(DorvoSocketReceiveDataProxy& record) { said += record.getItemData(3).text(); }

    std::string said;
};

// The command is registered after the script's handlers and still wins for say, so the script
// notes nothing for "mine". The command has no operation for run, so that one stays with the
// script.
TEST_F(ConnectionTest, TheFrameworksHandlerTakesThePlaceOfTheScripts) {
    Ref<SayCommand> command = create<SayCommand>();
    give("command", command);
    lua("DorvoLuaIO.getReceiveSocketDataCommand():registerCommand(command) "
        "WeakNetworkMsgManager = { csReceiveMsg = note }");
    connect();
    server.send(say("mine") + run("note('theirs')"));
    // csReceiveMsg is given the id of each message before its handler runs, so 3000 comes ahead of
    // "theirs".
    EXPECT_EQ(next(3), "2000|3000|theirs");
    EXPECT_EQ(command->said, "mine");
}

// A handler may end the very connection whose messages are being handled. The messages behind it,
// already received, must then be dropped.
TEST_F(ConnectionTest, HandlersMayCloseReconnectAndDispose) {
    connect();
    server.send(run("DorvoLuaIO.connectGameSocket('localhost', port)") + say("of the old line"));
    EXPECT_FALSE(server.receive());  // the old line is closed
    ASSERT_TRUE(server.accept());
    server.send(say("new") + run("DorvoLuaIO.closeGameSocket()") + say("too late"));
    // Replacing the old line told no "down"; the one heard here belongs to the close in the second
    // handler.
    EXPECT_EQ(next(3), "up|new|down");
    connect();
    server.send(run("DorvoLuaIO.disposeGameSocket()") + say("too late"));
    EXPECT_EQ(next(1), "down");
    EXPECT_FALSE(server.receive());
    // Time enough for a late event, but a disposed connection must stay silent.
    frames(40);
    EXPECT_EQ(heard(), 0);
    EXPECT_FALSE(DorvoCore::mainSocketManager);
}

// Closing must first send what is queued, here 200 texts of 60,000 bytes, about 12 MB.
TEST_F(ConnectionTest, WhatIsSentRightBeforeACloseArrives) {
    connect();
    // Left unread on purpose. Closing a TCP socket with unread input can reset the connection, and
    // a reset may throw away data still on its way to the server.
    server.offer(say("unread"));
    lua("DorvoLuaIO.setGameIsSocketKey(0) for i = 1, 200 do send(2000, ('x'):rep(60000)) end "
        "DorvoLuaIO.closeGameSocket()");
    int arrived = 0;
    while (server.receive()) ++arrived;
    EXPECT_EQ(arrived, 200);
}

// A text adds two bytes of length, and five bytes of head come before the body. Nine letters make
// 11 + 5 = 16 bytes and stay plain; ten letters make a body of 12, which is deflated. The 500
// letters would shrink to almost nothing, but the payload is still 5 + 502 = 507 bytes.
TEST_F(ConnectionTest, LongerMessagesAreDeflatedAndNeverShorter) {
    connect();
    lua("DorvoSocketSendDataProxy.needCompress = true DorvoLuaIO.setGameIsSocketKey(0)");
    struct {
        std::string text;
        bool isDeflated;
        std::size_t payload;
    } cases[] = {
        {"123456789", false, 16},
        {"1234567890", true, 5 + Server::deflated(Server::text("1234567890")).size()},
        {std::string(500, 'a'), true, 507},
    };
    for (auto& one : cases) {
        lua("send(2000, '" + one.text + "')");
        Server::Message message = server.receive().value();
        EXPECT_EQ(std::tuple(message.wasDeflated, message.payloadBytes, message.body),
                  std::tuple(one.isDeflated, one.payload, Server::text(one.text)));
    }
}

// Logged records show a text by its size only, so hunter2 becomes "(7 bytes)". Ids returned by the
// ignSocket hook are left out of the log altogether.
TEST_F(ConnectionTest, ARecordIsSentOnceAndItsTextsStayOutOfTheLog) {
    std::string logged;
    int listener = log::listen([&](const log::Line& line) { logged += line.message + "\n"; });
    lua("DorvoDebug.enabled = true DorvoLuaHooks = { ignSocket = function() return '7,1004' end }");
    connect();
    EXPECT_EQ(lua(R"(local message = DorvoLuaIO.getSocketSendDataProxy(1000, 0)
                     message:addStringData("hunter2")
                     local first, second = DorvoLuaIO.sendMainSocketDataProxy(message),
                                           DorvoLuaIO.sendMainSocketDataProxy(message)
                     send(1004, "")
                     return first and not second)"),
              "True");
    // Two records were asked for and one was handed in twice, yet the cache holds a single one.
    EXPECT_EQ(DorvoSocketManager::cacheSendSockets.size(), 1u);
    server.send(say("s3cret"));
    next(1);
    log::stopListening(listener);
    for (const char* line :
         {"socket send:  $short-0:1000 $short-1:0 $string-2:(7 bytes)", "socket receive: $short-0:2000"})
        EXPECT_NE(logged.find(line), std::string::npos) << logged;
    for (const char* secret : {"hunter2", "s3cret", ":1004"})
        EXPECT_EQ(logged.find(secret), std::string::npos) << secret;
}

// The clock is set by a 1004 message that arrives without an error code while flag1 is on. The
// earlier 1004, sent before the switch, and both 5005 messages leave it alone.
TEST_F(ConnectionTest, TheGamesKeepAliveSetsTheClockAndKeptRecordsStayWhole) {
    lua(R"(Alive = { socketTokeeyConnectMsg = function(record) kept = record note(record:size()) end }
           DorvoLuaIO.getReceiveSocketDataCommand():registerCommandLua(Alive, "Alive")
           DorvoSocketManager.addCacheRecProxy(1004))");
    connect();
    const std::int64_t time = 1'900'000'000'000;
    const std::string answer = server.frame(1004, Server::number(time, 8) + Server::text("zone"));
    server.send(answer + server.frame(5005, Server::number(time, 8)) + say("other"));
    // Three head items, the time and "zone" make a size of 5.
    EXPECT_EQ(next(2), "5|other");
    // Read after further messages have come in, which must not have reused the kept record.
    EXPECT_EQ(lua("return kept:getItemData(4)"), "zone");
    lua("ReceiveSocketDataMediator.flag1 = true");
    server.send(server.frame(5005, Server::number(time, 8)) +
                server.frame(1004, Server::text("a") + Server::text("b") + Server::text("c"), 101));
    // With an error code the same id is read as plain texts: three head items and three texts make
    // 6.
    EXPECT_EQ(next(2), "error 101|6");
    server.send(server.frame(1004, std::string(1 << 20, '\0'), 101, true));  // half a million empty texts
    // The 524,288 empty texts are cut off, and the record ends at 1000 items.
    EXPECT_EQ(next(2), "error 101|1000");
    EXPECT_LT(DorvoTimeUtils::serverTime(), time);
    server.send(answer);
    next(1);
    // Not an exact match, because the clock may move on before it is read.
    EXPECT_GE(DorvoTimeUtils::serverTime(), time);
}

// Ids are 16-bit and signed, so 40000 is refused, and the error names the entry. Claiming 2000
// again as shout raises no error, but the id stays with say.
TEST_F(ConnectionTest, TheFirstToClaimAnIdOrANameKeepsIt) {
    struct {
        const char *chunk, *error;
    } cases[] = {
        {"DorvoLuaIO.addParserServerCodeLua(nil, 'Gone')", "is missing"},
        {"DorvoLuaIO.addParserServerCodeLua({ say = print }, 'Other')", "has a parser already"},
        {"DorvoLuaIO.addServerInterfaceLua({ large = 40000 }, 'Codes')", "large"},
        {"DorvoLuaIO.getReceiveSocketDataCommand():registerCommandLua(nil, 'Gone')", "is missing"},
    };
    for (auto& one : cases) EXPECT_NE(lua(one.chunk).find(one.error), std::string::npos) << lua(one.chunk);
    lua("DorvoLuaIO.addServerInterfaceLua({ shout = 2000 }, 'Codes') "
        "DorvoLuaIO.getReceiveSocketDataCommand():registerCommandLua(Handlers, 'Handlers')");
    connect();
    server.send(say("twice"));
    // Registering the same handlers again adds to them, so one message is handled twice.
    EXPECT_EQ(next(2), "twice|twice");
}

// DORVO_FRAMES=1000000 for the long run.
TEST_F(ConnectionTest, DamagedFramesLeaveNothingBehind) {
    testing::expectErrors();
    const char* asked = std::getenv("DORVO_FRAMES");
    const int rounds = (asked ? std::atoi(asked) : 4000) / 500;
    // The login handler is removed because a random text would otherwise become the key, and the
    // notes are dropped because the list would grow with each round.
    lua("DorvoDebug.enabled = false note = function() end SocketErrorCommand = nil "
        "Handlers.socketTorun = function() done = true end Handlers.socketTologin = nil "
        "DorvoLuaIO.connectGameSocket('127.0.0.1', port)");
    ASSERT_TRUE(server.accept());
    // A fixed seed, so that a failure can be repeated.
    std::mt19937 random(5);
    std::size_t early = 0, late = 0;
    for (int round = 0; round < rounds; ++round) {
        std::string frames;
        for (int i = 0; i < 500; ++i) {
            const int ids[] = {1000, 1004, 2000, 5005};
            std::string body = Server::text(std::string(random() % 40, 'a')) + Server::number(random(), 8);
            // Cuts off the four bytes of length; frameOf() adds a fitting one after the damage.
            // The stream therefore stays in step, and the damage ends with its frame.
            std::string payload = server.frame(ids[random() % 4], body, random() % 3 * 100, random() % 2).substr(4);
            // Starts behind the two bytes of id, so that damaged messages still reach a parser.
            for (int flips = random() % 3; flips > 0; --flips) payload[2 + random() % (payload.size() - 2)] = random();
            frames += server.frameOf(random() % 4 ? payload : payload.substr(0, random() % payload.size()));
        }
        // The empty chunk is the last message of the round, and its handler sets done.
        server.send(frames + run(""));
        ASSERT_TRUE(testing::framesUntil(
            [&] {
                // At five messages a frame, the 501 of a round would take over a hundred frames.
                for (int i = 0; i < 100; ++i) DorvoCore::mainSocketManager->step();
                return lua("return done") == "True";
            },
            60));
        // Lua frees an object with a finalizer only in the collection after the one that ran it,
        // so it takes two.
        lua("done = false collectgarbage() collectgarbage()");
        errors = {};
        World::frame();
        if (__sanitizer_get_current_allocated_bytes) late = __sanitizer_get_current_allocated_bytes();
        // The first rounds fill caches and pools, which would look like a leak if they were
        // counted.
        if (round == 2) early = late;
    }
    EXPECT_LE(late, early + 300'000);
}

// Quits the real program at different frames, while the game connection is stuck at the stalled
// server and the chat connection queues a megabyte each frame. The test never accepts or reads on
// the open server, so those sends pile up. Each run must end with status 0 and with nothing left
// living.
TEST(QuittingTest, AtAnyMomentOfAConnectOrASendLeavesNothingLiving) {
    Server open, stalled;
    stalled.stall();
    testing::TemporaryFolder folder;
    // The ports are chosen at run time, so they are written as globals ahead of the script.
    std::ofstream(folder / "GameMain.lua") << "port, stalled = " << open.port() << ", " << stalled.port() << R"(
        function GameMain.Start(main)
            DorvoLuaIO.connectGameSocket("127.0.0.1", stalled)
            DorvoLuaIO.connectChatSocket("localhost", port)
            main:addFrameListener(function()
                local message = DorvoLuaIO.getSocketSendDataProxy(2000, 0)
                message:addByteArray(("x"):rep(1000000))
                DorvoLuaIO.sendChatSocketDataProxy(message)
            end, "test")
            print("connecting")
        end)";
    for (const char* frames : {"7", "8", "9", "30"}) {
        testing::ProgramRun run = testing::runProgram({"--headless", "--living", "--step", "0.03", "--frames", frames,
                                                       "--scripts", folder.path(), "--data", folder / "data"});
        EXPECT_EQ(run.status, 0) << run.log;
        EXPECT_EQ(run.output, "connecting\n");
        EXPECT_NE(run.log.find("nothing is left living"), std::string::npos) << run.log;
    }
}

}  // namespace
}  // namespace dorvo
