#pragma once
#include <cstdint>
#include <vector>

namespace dorvo {

/// The numbers from 0 on, drawn without putting them back.
class DorvoRandom {
public:
    explicit DorvoRandom(std::int32_t n);
    /// Draws `n` of them, or as many as are left. Asked for all or more, it answers the whole pool in order instead,
    /// -1 where a number was drawn, and draws nothing.
    std::vector<std::int32_t> getRandom(std::int32_t n);

private:
    std::vector<std::int32_t> ls;  // each number at its own place, -1 once it is drawn
    std::int32_t total;
};

}  // namespace dorvo
