#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// The main component.
class GameMain {
public:
    static inline bool InitLuased = false;  // the main script was started
};

}  // namespace dorvo
