#include "base/DES.h"

#include <algorithm>

namespace dorvo {

Bytes DES::encrypt(const Bytes& bytes) const {
    Bytes result = bytes;
    if (key_a.empty() || bytes.empty()) return result;
    // The key moves on by one from block to block, but never further than a block is long.
    std::size_t block = (bytes.size() + key_a.size() - 1) / key_a.size();
    for (std::size_t start = 0, shift = 0; start < bytes.size(); start += block, ++shift) {
        std::size_t end = std::min(start + block, bytes.size());
        std::size_t key = (start + std::min(shift, block - 1)) % key_a.size();
        for (std::size_t i = start; i < end; ++i) {
            result[i] ^= key_a[key];
            if (++key == key_a.size()) key = 0;
        }
    }
    return result;
}

}  // namespace dorvo
