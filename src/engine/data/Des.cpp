/*
 * Encrypts and decrypts with DES-CBC through OpenSSL's triple DES. Both directions run through one
 * function, which differs by a flag alone and fails with a `FormatError` when OpenSSL refuses a
 * step.
 */
#include "engine/data/Des.h"

#include <openssl/evp.h>

#include <memory>

#include "engine/object/Error.h"

namespace dorvo::des {
namespace {

Bytes run(bool encrypting, std::string_view content, std::string_view key, std::string_view start) {
    // OpenSSL gets bare pointers and reads as many bytes as the cipher needs, so the lengths must
    // be right before.
    if (key.size() != 8 || start.size() != 8) throw ArgumentError("DES takes a key and a start vector of 8 bytes");
    // Triple DES with one key thrice is plain DES, which OpenSSL leaves out by default.
    std::string thrice = std::string(key) + std::string(key) + std::string(key);
    auto bytes = [](std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 8 bytes: 16 bytes become 24, and 13 become 16. The true length is known
    // after the final step.
    Bytes result(content.size() + 8);
    int length = 0, last = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_des_ede3_cbc(), nullptr, bytes(thrice), bytes(start), encrypting) ||
        !EVP_CipherUpdate(cipher.get(), result.data(), &length, bytes(content), static_cast<int>(content.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), result.data() + length, &last))
        throw FormatError("the content isn't encrypted with this DES key");
    result.resize(length + last);
    return result;
}

}  // namespace

Bytes encrypt(std::string_view content, std::string_view key, std::string_view start) {
    return run(true, content, key, start);
}
Bytes decrypt(std::string_view content, std::string_view key, std::string_view start) {
    return run(false, content, key, start);
}

}  // namespace dorvo::des
