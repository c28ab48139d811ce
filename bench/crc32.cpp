// The checksum of a large file, beside zlib's own and beside a plain read of the same file.
#include "base/Crc32.h"

#include <benchmark/benchmark.h>
#include <zlib.h>

#include <filesystem>

#include "engine/files/File.h"
#include "engine/files/Files.h"

using namespace dorvo;

namespace {

// A file of 256 MiB is filled with noise once and then gone through in three ways. PlainRead and
// Zlib share eachBlock, so they differ only by the checksum, while Checksum hands over the path
// and includes the reading done behind createCRC. All three get the path from file().
constexpr std::size_t size = 256 << 20;

const std::string& file() {
    // A local static is built on the first call and destroyed when the program exits, so the file
    // is written once and removed at the end.
    static const struct Package {
        Package() {
            Bytes content(size);
            std::uint32_t noise = 1;
            // Unsigned arithmetic wraps at 32 bits, and the fixed start gives the same bytes in
            // each run. The top 8 bits are taken because the low bits of such a generator repeat
            // after short periods.
            for (std::uint8_t& byte : content)
                byte = static_cast<std::uint8_t>((noise = noise * 1664525 + 1013904223) >> 24);
            Files::write(path, content);
        }
        ~Package() { Files::remove(path); }
        // Set before the constructor's body runs, although it is declared below it, so the write
        // already has its path.
        std::string path = (std::filesystem::temp_directory_path() / "dorvo-bench.pkg").string();
    } package;
    return package.path;
}

/// Hands the file over in the blocks that the checksum takes.
template <class F>
void eachBlock(F&& take) {
    File open(file(), File::Mode::read);
    std::string block(256 << 10, '\0');
    while (std::size_t count = open.read(block.data(), block.size())) take(block.data(), count);
}

void PlainRead(benchmark::State& state) {
    file();  // made, and in the system's memory
    for (auto _ : state) eachBlock([](char* data, std::size_t) { benchmark::DoNotOptimize(data); });
    state.SetBytesProcessed(state.iterations() * size);
}

void Checksum(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(CRC::Crc32().createCRC(file()));
    state.SetBytesProcessed(state.iterations() * size);
}

void Zlib(benchmark::State& state) {
    for (auto _ : state) {
        // zlib's checksum starts at 0, and each call continues from the last result, so the blocks
        // add up to the checksum of the whole file.
        uLong crc = 0;
        eachBlock([&](char* data, std::size_t count) { crc = crc32(crc, reinterpret_cast<Bytef*>(data), count); });
        benchmark::DoNotOptimize(crc);
    }
    state.SetBytesProcessed(state.iterations() * size);
}

BENCHMARK(PlainRead)->Unit(benchmark::kMillisecond);
BENCHMARK(Checksum)->Unit(benchmark::kMillisecond);
BENCHMARK(Zlib)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
