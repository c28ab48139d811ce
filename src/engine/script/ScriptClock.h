#pragma once

struct lua_State;

namespace dorvo {

/// Scripts draw their luck from the program's seed. In a run with a fixed step their `os.time`, `os.date` and
/// `os.clock` follow the engine's clock, so that the run repeats exactly.
void followClock(lua_State* script);

}  // namespace dorvo
