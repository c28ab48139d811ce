/*
 * Turns bytes into Base64 and back with OpenSSL's block functions, which work in whole groups of 3
 * bytes and 4 letters. The code around them sizes the buffers, checks the padding and cuts the
 * result to its true length.
 */
#include "engine/data/Base64.h"

#include <openssl/evp.h>

#include "engine/object/Error.h"

namespace dorvo::base64 {

std::string encode(std::string_view content) {
    std::string text((content.size() + 2) / 3 * 4 + 1, '\0');  // and a zero, which the encoder puts behind it
    text.resize(EVP_EncodeBlock(reinterpret_cast<std::uint8_t*>(text.data()),
                                reinterpret_cast<const std::uint8_t*>(content.data()),
                                static_cast<int>(content.size())));
    return text;
}
std::string encode(const Bytes& content) { return encode(view(content)); }

Bytes decode(std::string_view text) {
    std::string plain;
    for (char letter : text)
        if (std::string_view(" \t\r\n").find(letter) == std::string_view::npos) plain += letter;
    std::size_t padding = plain.size() - (plain.find_last_not_of('=') + 1);
    // Room for whole groups, with the padding still counted: "TWE=" has 4 letters and decodes to 3
    // bytes, of which the last is dropped for its one "=".
    Bytes content(plain.size() / 4 * 3);
    // The decoder takes "=" anywhere for zero bits.
    if (plain.size() % 4 != 0 || padding > 2 || plain.find('=') < plain.size() - padding ||
        EVP_DecodeBlock(content.data(), reinterpret_cast<const std::uint8_t*>(plain.data()),
                        static_cast<int>(plain.size())) < 0)
        throw FormatError("the text is no Base64");
    content.resize(content.size() - padding);
    return content;
}

}  // namespace dorvo::base64
