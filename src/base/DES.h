#pragma once
#include <utility>

#include "engine/object/Value.h"

namespace dorvo {

/// The scrambler of socket messages and downloaded texts. It only bears the name of the cipher: each byte is changed by
/// one of the key, which moves on by one more from block to block. The same step brings the bytes back.
///
/// It never changes once it is made, so several threads may use one.
class DES {
public:
    explicit DES(Bytes key) : key_a(std::move(key)) {}
    /// With an empty key the bytes stay as they are.
    Bytes encrypt(const Bytes& bytes) const;
    Bytes decrypt(const Bytes& bytes) const { return encrypt(bytes); }

private:
    const Bytes key_a;
};

}  // namespace dorvo
