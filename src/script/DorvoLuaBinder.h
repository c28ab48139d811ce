#pragma once
#include "script/LuaState.h"

namespace dorvo {

/// Makes the exported classes known to the scripts before these start: one group a frame, so that no frame stalls, or
/// only what the first screen needs and the rest by name when it is asked for (`DorvoLuaBinderOne`).
class DorvoLuaBinder {
public:
    /// One step, which registers one group. Nothing once all is done, or in lazy mode.
    static void Update(const Ref<LuaState>& state);
    /// Whether the scripts may start.
    static bool parserEnd();
    /// The classes that stand in modules of their own, and those that wait for their first `require`.
    static void BindEngine2(const Ref<LuaState>& state);

    static inline std::int32_t Update_n = 0;  // steps taken; -1 when all is done
    static inline bool flag1 = false;         // lazy mode, as the remote configuration says
};

}  // namespace dorvo
