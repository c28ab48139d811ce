#include "engine/data/Checksum.h"

#include <openssl/evp.h>
#include <zlib.h>

namespace dorvo::checksum {

std::uint32_t crc32(std::string_view piece, std::uint32_t before) {
    return static_cast<std::uint32_t>(::crc32_z(before, reinterpret_cast<const Bytef*>(piece.data()), piece.size()));
}

std::string md5(std::string_view content) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(content.data(), content.size(), digest, &length, EVP_md5(), nullptr);
    std::string hex;
    for (unsigned i = 0; i < length; ++i) hex += {"0123456789abcdef"[digest[i] >> 4], "0123456789abcdef"[digest[i] & 15]};
    return hex;
}

}  // namespace dorvo::checksum
