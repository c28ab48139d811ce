#include "engine/data/Checksum.h"

#include <libdeflate.h>
#include <openssl/evp.h>

namespace dorvo::checksum {

std::uint32_t crc32(std::string_view piece, std::uint32_t before) {
    return libdeflate_crc32(before, piece.data(), piece.size());  // wide instructions: several times as fast as zlib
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
