// 100,000 small messages from a socket to a script's handler, beside the same script calls and field reads on one
// message that lies ready. The times are the main thread's.
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "config/DorvoCore.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "host/Start.h"
#include "net/messages/ByteArray.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"
#include "net/messages/Spares.h"
#include "net/socket/DorvoSocketManager.h"
#include "net/socket/SocketFacade.h"
#include "script/DorvoCallLuaTool.h"

using namespace dorvo;

namespace {

// Sends messages through a real loopback connection into the running game and waits until its
// script has counted them all. The second benchmark calls the same script functions directly on
// one buffer, so the difference is the cost of the way from the socket to the handler. The game
// must have started first, because both rely on the functions that its script defines.
constexpr int messages = 100'000;
// The first two bytes are the code: 0x07D0 is 2000, which the script registers as `say`. A text is
// preceded by its length in two bytes, here 5.
const Bytes payload{0x07, 0xD0, 0, 0, 0, 0, 0, /* who */ 0, 0, 0, 42, /* what */ 0, 5, 'h', 'e', 'l', 'l', 'o'};

// Handled is defined within Start, so its existence tells startGame that the script has run. The
// handler reads both fields, adding 42 + 5 = 47 to `letters` for each message.
constexpr std::string_view game = R"(
    function GameMain.Start()
        DorvoDebug.enabled = false
        local handled, letters = 0, 0
        function Handled() return handled end
        WeakNetworkMsgManager = { csReceiveMsg = function(id) end }
        Parsers = { say = function(buffer)
            local record = DorvoLuaIO.createSocketReceiveDataProxy(buffer)
            record:addIntData()
            record:addMutableString()
            return record
        end }
        Handlers = { socketTosay = function(record)
            handled, letters = handled + 1, letters + record:getItemData(3) + #record:getItemData(4)
        end }
        DorvoLuaIO.addServerInterfaceLua({ say = 2000 }, "Codes")
        DorvoLuaIO.addParserServerCodeLua(Parsers, "Parsers")
        DorvoLuaIO.getReceiveSocketDataCommand():registerCommandLua(Handlers, "Handlers")
    end)";

void startGame() {
    log::setPrinting(false);
    const std::string folder = std::filesystem::temp_directory_path() / "dorvo-bench-messages";
    std::filesystem::create_directories(folder);
    Files::write(folder + "/GameMain.lua", Bytes(game.begin(), game.end()));
    start(Options::read({"--scripts", folder, "--data", folder + "/data", "--step", "0.03"}));
    while (!DorvoCallLuaTool::cacheFun("Handled")) World::frame();
}

/// The server's end of a connection that stands.
int connect() {
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    // Port 0 lets the system choose a free one, which getsockname then reports for the client to
    // use.
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener, 1);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    GameSocket::Instance().connectGameSocket("127.0.0.1", ntohs(address.sin_port));
    // The system completes connections to a listening socket by itself, so the client may connect
    // before this call on the same thread.
    int server = accept(listener, nullptr, nullptr);
    close(listener);
    while (!GameSocket::Instance().isGameSocketConnect()) World::frame();
    return server;
}

void fromTheSocket(benchmark::State& bench) {
    Bytes stream;
    for (int i = 0; i < messages; ++i) {
        // The length in front counts its own four bytes: 18 of payload make 22. Only the lowest
        // byte is filled, so a payload may have at most 251 bytes.
        stream.insert(stream.end(), {0, 0, 0, static_cast<std::uint8_t>(payload.size() + 4)});
        stream.insert(stream.end(), payload.begin(), payload.end());
    }
    int server = connect();
    for (auto _ : bench) {
        // The script's count runs on through all rounds, so each round aims at a number relative
        // to the present one.
        const int goal = DorvoCallLuaTool::callLuaReInt("Handled") + messages;
        // The 2.2 MB may not fit into the socket's buffers, and then send blocks until this thread
        // has read some. Hence a thread of its own, which is joined at the end of the round.
        std::jthread sender([&] { send(server, stream.data(), stream.size(), 0); });
        while (DorvoCallLuaTool::callLuaReInt("Handled") < goal) {
            // No World::frame runs here, so the loop itself steps the sockets and frees objects.
            // It asks for the count only after 100 steps, which keeps that script call from
            // weighing on the result.
            for (int i = 0; i < 100; ++i) DorvoCore::mainSocketManager->step();
            Object::freeUnreferenced();
        }
    }
    GameSocket::Instance().closeGameSocket();
    close(server);
}

void lyingReady(benchmark::State& bench) {
    Ref<ByteArray> buffer = create<ByteArray>(payload);
    for (auto _ : bench) {
        for (int i = 0; i < messages; ++i) {
            // The parser moves through the buffer as it reads, so the same message has to be
            // rewound for each pass.
            buffer->readIndex = 0;
            auto record = DorvoCallLuaTool::callLuaReObject<DorvoSocketReceiveDataProxy>("Parsers.say", buffer);
            DorvoCallLuaTool::callLua("WeakNetworkMsgManager.csReceiveMsg", 2000);
            DorvoCallLuaTool::callLua("Handlers.socketTosay", record);
            // The record is given away only after the handler has read it.
            spares::keep(DorvoSocketManager::cacheRecSockets, std::move(record));
        }
    }
}

}  // namespace

BENCHMARK(fromTheSocket)->Unit(benchmark::kMillisecond);
BENCHMARK(lyingReady)->Unit(benchmark::kMillisecond);

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    startGame();
    benchmark::RunSpecifiedBenchmarks();
    // std::_Exit needn't write out buffered output, so the results are flushed first.
    std::fflush(stdout);
    std::_Exit(0);  // the game is still running
}
