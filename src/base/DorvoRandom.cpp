/*
 * Draws distinct numbers from a pool that lives as long as the object, so a later draw goes on
 * with what earlier ones left.
 */
#include "base/DorvoRandom.h"

#include <algorithm>
#include <numeric>

#include "engine/time/Clock.h"

namespace dorvo {

DorvoRandom::DorvoRandom(std::int32_t n) : ls(std::max(n, 0)), total(n) { std::iota(ls.begin(), ls.end(), 0); }

std::vector<std::int32_t> DorvoRandom::getRandom(std::int32_t n) {
    if (n >= total) return ls;
    std::vector<std::int32_t> left, drawn;
    std::copy_if(ls.begin(), ls.end(), std::back_inserter(left), [](std::int32_t number) { return number >= 0; });
    while (static_cast<std::int32_t>(drawn.size()) < n && !left.empty()) {
        std::swap(left[Random::whole(0, static_cast<std::int32_t>(left.size()))], left.back());
        drawn.push_back(left.back());
        // The mark keeps the number out of later calls, while removing it from `left` does so for
        // this one.
        ls[left.back()] = -1;
        left.pop_back();
    }
    return drawn;
}

}  // namespace dorvo
