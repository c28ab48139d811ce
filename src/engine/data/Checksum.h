#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace dorvo {
class File;
}

namespace dorvo::checksum {

/// CRC-32 of a piece, going on from that of the pieces before it.
std::uint32_t crc32(std::string_view piece, std::uint32_t before = 0);
/// The same of a file's next bytes. Fails when it has fewer.
std::uint32_t crc32(File& file, std::int64_t count, std::uint32_t before = 0);
/// MD5 as lower-case hex digits.
std::string md5(std::string_view content);

}  // namespace dorvo::checksum
