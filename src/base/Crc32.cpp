/*
 * Computes CRC-32 checksums, at once or piece by piece, for two classes that keep their running
 * value differently. Both go through the `add()` helpers, which take the checksum so far and
 * return the one that includes the new bytes.
 */
#include "base/Crc32.h"

#include <zlib.h>

#include "engine/data/Checksum.h"
#include "engine/files/File.h"
#include "engine/log/Log.h"

namespace dorvo {
namespace {

std::uint32_t add(std::uint32_t crc, const std::uint8_t* bytes, std::size_t count) {
    return checksum::crc32({reinterpret_cast<const char*>(bytes), count}, crc);
}

// Covers only what lies after the stream's current position.
std::uint32_t add(std::uint32_t crc, File& rest) { return checksum::crc32(rest, rest.size() - rest.position(), crc); }

}  // namespace

void CRC::Crc32::Crc(std::int32_t byte) {
    auto low = static_cast<std::uint8_t>(byte);
    crc = add(crc, &low, 1);
}

void CRC::Crc32::Crc(const Bytes& buf) { crc = add(crc, buf.data(), buf.size()); }

void CRC::Crc32::Crc(const Bytes& buf, std::int32_t offset, std::int32_t length) {
    // Widened before adding, so the sum can't overflow. Of 10 bytes, 8 + 2 passes and 8 + 3
    // throws, with `crc` unchanged.
    if (offset < 0 || length < 0 || static_cast<std::size_t>(offset) + length > buf.size())
        throw ArgumentError(std::to_string(length) + " bytes from " + std::to_string(offset) + " on, of " +
                            std::to_string(buf.size()));
    crc = add(crc, buf.data() + offset, length);
}

std::uint32_t CRC::Crc32::ComputeCrc32(std::uint32_t reg, std::uint8_t byte) {
    // One step on the bare register, without the inversions before and after: 0x12345678 with byte
    // 0x9A looks up entry 0xE2 and combines it with 0x123456.
    return static_cast<std::uint32_t>(get_crc_table()[(reg ^ byte) & 0xFF]) ^ reg >> 8;
}

std::string CRC::Crc32::createCRC(const std::string& path) {
    try {
        File file(path, File::Mode::read);
        // Continues from the `crc` held so far. If reading fails, that value stays and the result
        // is empty.
        crc = add(crc, file);
        return std::to_string(crc);
    } catch (const Error& error) {
        log::information(error.what());
        return {};
    }
}

void Tolvane::CRC32::Update(const Bytes& bytes, std::int32_t count) {
    if (count <= 0) return;
    std::size_t stepped = std::min<std::size_t>(count, bytes.size());
    // `mHash` holds the inverse of what `add()` works with, hence both inversions. Asked for 5
    // bytes of 3, it takes in the 3 before it throws.
    mHash = ~add(~mHash, bytes.data(), stepped);
    if (stepped < static_cast<std::size_t>(count))
        throw ArgumentError(std::to_string(count) + " bytes of " + std::to_string(stepped));
}

std::uint32_t Tolvane::CRC32::GetCRC32(const Bytes& bytes) { return add(0, bytes.data(), bytes.size()); }
std::uint32_t Tolvane::CRC32::GetCRC32(File& stream) { return add(0, stream); }

}  // namespace dorvo
