#pragma once
#include <string_view>

#include "engine/object/Value.h"

/// What can't be unpacked fails with a `FormatError`.
namespace dorvo::compression {

/// In the zlib form.
Bytes deflate(std::string_view content);
/// What follows the end, such as the zeros of a longer buffer, is passed over.
Bytes inflate(std::string_view packed);

Bytes gzip(std::string_view content);
/// Several members after another make one content.
Bytes gunzip(std::string_view packed);

}  // namespace dorvo::compression
