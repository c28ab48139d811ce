#pragma once
#include <atomic>
#include <cstdint>

namespace dorvo {

/// A number higher than all before. Meshes, materials and textures take one whenever they change, so the highest of
/// several tells whether any of them has.
inline std::uint64_t nextVersion() {
    static std::atomic<std::uint64_t> last = 0;
    return ++last;
}

}  // namespace dorvo
