/*
 * Computes CRC-32 through libdeflate and MD5 through OpenSSL. The CRC of a file is built block by
 * block, with the result of one block passed on as the start of the next.
 */
#include "engine/data/Checksum.h"

#include <libdeflate.h>
#include <openssl/evp.h>

#include <algorithm>

#include "engine/files/File.h"
#include "engine/files/FileError.h"

namespace dorvo::checksum {

std::uint32_t crc32(std::string_view piece, std::uint32_t before) {
    return libdeflate_crc32(before, piece.data(), piece.size());  // wide instructions: several times as fast as zlib
}

std::uint32_t crc32(File& file, std::int64_t count, std::uint32_t before) {
    std::string block(std::clamp<std::int64_t>(count, 0, 256 << 10), '\0');  // fits into the processor's cache
    while (count > 0) {
        // A read may bring less than was asked for, so what came is subtracted and the loop goes
        // on. With a count of 0 or less, `before` is answered unchanged.
        const std::size_t read = file.read(block.data(), std::min(count, std::ssize(block)));
        if (read == 0) throw FileError(file.path(), std::make_error_code(std::errc::io_error));
        before = crc32({block.data(), read}, before);
        count -= read;
    }
    return before;
}

std::string md5(std::string_view content) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(content.data(), content.size(), digest, &length, EVP_md5(), nullptr);
    std::string hex;
    for (unsigned i = 0; i < length; ++i)
        hex += {"0123456789abcdef"[digest[i] >> 4], "0123456789abcdef"[digest[i] & 15]};
    return hex;
}

}  // namespace dorvo::checksum
