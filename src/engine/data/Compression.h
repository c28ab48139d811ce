#pragma once
#include <string_view>

#include "engine/object/Value.h"

/// What can't be unpacked fails with a `FormatError`.
namespace dorvo::compression {

/// A megabyte may unpack to a gigabyte. A content that is larger than this fails, unless the caller allows more.
constexpr std::size_t largestContent = 32 << 20;

/// In the zlib form.
Bytes deflate(std::string_view content);
/// What follows the end, such as the zeros of a longer buffer, is passed over.
Bytes inflate(std::string_view packed, std::size_t largest = largestContent);
/// Counts without keeping anything. What is damaged counts as far as it goes.
bool inflatesBeyond(std::string_view packed, std::size_t size);

Bytes gzip(std::string_view content);
/// Several members after another make one content.
Bytes gunzip(std::string_view packed, std::size_t largest = largestContent);

}  // namespace dorvo::compression
