#pragma once
#include <string>
#include <string_view>

#include "engine/object/Value.h"

namespace dorvo::base64 {

/// In the standard alphabet, padded with "=", in one line.
std::string encode(std::string_view content);
std::string encode(const Bytes& content);
/// White space is passed over. Fails with a `FormatError` for anything else that isn't Base64.
Bytes decode(std::string_view text);

}  // namespace dorvo::base64
