#pragma once
#include <cstdint>

namespace dorvo {

/// The numbers of the behaviour events.
struct GameCustomBehaviourEventContants {
    static constexpr std::int32_t behEvt_enterGame = 1;
};

}  // namespace dorvo
