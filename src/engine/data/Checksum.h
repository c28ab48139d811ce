#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace dorvo::checksum {

/// CRC-32 of a piece, going on from that of the pieces before it.
std::uint32_t crc32(std::string_view piece, std::uint32_t before = 0);
/// MD5 as lower-case hex digits.
std::string md5(std::string_view content);

}  // namespace dorvo::checksum
