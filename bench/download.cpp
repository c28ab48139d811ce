// Receiving and checking a package from a server in this process, beside a plain copy with a checksum. The processor
// time is the main thread's.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <thread>

#include "../tools/serving/HttpServer.h"
#include "engine/data/Checksum.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "resources/ResTempData.h"
#include "update/download/DorvoLoadPKGManager.h"
#include "update/download/SegmentedDownloader.h"

using namespace dorvo;

namespace {

// A server in this process offers a package of ten segments, and DorvoLoadPKGManager fetches it in
// one piece or in segments, at full or at limited speed. PlainCopyWithChecksum does the least that
// such a job needs: read, check and write. Both work on the same package and in the same folder,
// which main removes after the workers have been joined.
constexpr std::size_t segment = Tolvane::SegmentedDownloader::SEGMENT_SIZE, size = 10 * segment;
const std::string package = testing::noise(size);
const std::string folder = (std::filesystem::temp_directory_path() / "dorvo-bench-download").string();

void PlainCopyWithChecksum(benchmark::State& state) {
    Files::write(folder + "/source", package);
    std::string block(256 << 10, '\0');
    for (auto _ : state) {
        Files::remove(folder + "/copy");
        File from(folder + "/source", File::Mode::read), to(folder + "/copy", File::Mode::write);
        std::uint32_t crc = 0;
        while (std::size_t count = from.read(block.data(), block.size())) {
            // The last result goes back in, so the blocks chain into one checksum of the whole
            // package.
            crc = checksum::crc32(std::string_view(block.data(), count), crc);
            to.write(std::string_view(block.data(), count));
        }
        benchmark::DoNotOptimize(crc);
    }
    state.SetBytesProcessed(state.iterations() * size);
}

void Download(benchmark::State& state, bool inSegments, double bytesPerSecondEach) {
    testing::HttpServer server;
    server.answer("/5.pkg", {.body = package, .bytesPerSecond = bytesPerSecondEach});
    Ref<ResTempData> request = create<ResTempData>();
    request->url = server.url("/5.pkg");
    request->clientURL = folder + "/5.pkg";
    request->needLoadBytes = size;
    request->crc = std::to_string(checksum::crc32(package));
    // One checksum for each segment, in the order of the file. The size is an exact multiple of a
    // segment, so there are ten and the last segment is a full one.
    for (std::size_t at = 0; at < size; at += segment)
        request->crcs.push_back(checksum::crc32(std::string_view(package).substr(at, segment)));

    Ref<DorvoLoadPKGManager> front = create<DorvoLoadPKGManager>(inSegments);
    for (auto _ : state) {
        // The file of the last pass must go, or the test below would take it for the result of
        // this one.
        Files::remove(request->clientURL);
        // The frames run on this thread until the manager reports that it is done. The pause of a
        // millisecond keeps the loop from spinning and leaves the processor to the server and the
        // workers.
        for (front->load(request); front->isDownloading(); World::frame())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (!Files::isFile(request->clientURL)) state.SkipWithError("the download failed");
    }
    // The manager is shut down while the server still exists, since the server is destroyed only
    // when the function ends.
    front->Dispose();
    state.SetBytesProcessed(state.iterations() * size);
}

// Wall-clock time decides here, because the main thread's processor time leaves out waiting and
// the work of other threads.
BENCHMARK(PlainCopyWithChecksum)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);
BENCHMARK_CAPTURE(Download, InOnePiece, false, 0)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);
BENCHMARK_CAPTURE(Download, InSegments, true, 0)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);
// Ten connections of 1 MiB a second allow 8 seconds.
BENCHMARK_CAPTURE(Download, InSegmentsOverSlowConnections, true, 1 << 20)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(1);

}  // namespace

int main(int argc, char** argv) {
    log::setPrinting(false);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    Worker::joinAll(5);
    World::end();
    Files::remove(folder);
}
