#pragma once
#include <string_view>

#include "engine/object/Value.h"

/// DES-CBC with PKCS#7 padding. Key and start vector have 8 bytes each.
namespace dorvo::des {

Bytes encrypt(std::string_view content, std::string_view key, std::string_view start);
/// Fails with a `FormatError` when the content wasn't encrypted so.
Bytes decrypt(std::string_view content, std::string_view key, std::string_view start);

}  // namespace dorvo::des
