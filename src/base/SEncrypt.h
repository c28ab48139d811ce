#pragma once
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

/// The scrambler of texts: each 16-bit unit is changed by a unit of the stored key, and the same step brings it back.
/// A scrambled text may hold zeros. Any thread may use it.
class SEncrypt {
public:
    static std::string ByteEncrypt(const std::string& text);
    static Bytes ByteEncrypt(const Bytes& text);
    static std::string ByteDecrypt(const std::string& text) { return ByteEncrypt(text); }
    static Bytes ByteDecrypt(const Bytes& text) { return ByteEncrypt(text); }
    /// Changes the characters where they stand.
    static std::string ByteDecrypt(std::u16string& characters);

    /// The text in a downloaded file that was scrambled with a key of its own (see `DES`), or lies in an archive first.
    static std::string decrypt(const Bytes& data, const std::string& key, bool unzip);
    /// The first file of a zip archive, which is also left in the cache. Fails for a name that leads out of it.
    static Bytes UnZipConfig(const Bytes& archive);
};

}  // namespace dorvo
