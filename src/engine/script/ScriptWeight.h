#pragma once
#include <cstddef>

struct lua_State;

namespace dorvo {

class Object;

/// Lua's collector works as fast as Lua's own memory grows, and to it a texture is a handle of a few bytes. This counts
/// what stands behind the handles, and has the collector work for that too.
class ScriptWeight {
public:
    /// Memory was taken that scripts may be the last to hold. From any thread.
    static void add(std::size_t bytes);
    /// A script got a new handle of this object.
    static void handedOver(lua_State* script, const Object& object);
};

}  // namespace dorvo
