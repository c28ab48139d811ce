#pragma once

struct lua_State;

namespace dorvo {

/// Makes the native libraries ready for `require`: cjson, lpeg, struct, protobuf, and for the runtime's own scripts
/// "dorvo.runtime" and "dorvo.rotation". They open at their first use.
void preloadLibraries(lua_State* script);
/// The same for LuaSocket's core and MIME modules, which most scripts have no business with.
void preloadSockets(lua_State* script);

/// Pushes the function that opens cjson. Its `encode` writes whole numbers with all their digits, 64-bit ones too.
void pushJsonOpener(lua_State* script);

/// Numbers and texts as packed bytes, by the letters of a format:
///
///     struct.pack(">I2s", 258, "ab")                 "\1\2ab\0"
///     local number, text, behind = struct.unpack(">I2s", bytes, first)
///     struct.size(">I2d")                            10
///
/// `<` `>` `=`  little, big, native byte order from here on      `!n`  aligned to at most n bytes from here on
/// `b` `h` `i` `l`  signed numbers of 1, 2, 4 and 8 bytes, `in` of n bytes; capitals are unsigned
/// `f` `d`  fractions      `s`  text up to a zero      `cn`  n bytes, `c0` as many as the number before says
/// `x`  a zero byte        blanks mean nothing
int openStruct(lua_State* script);

/// Protocol buffers:
///
///     protobuf.load(descriptorSet)                   what `protoc --include_imports --descriptor_set_out` writes
///     protobuf.encode("game.Login", { name = "Ada", heroes = { { id = 3 } } })
///     protobuf.decode("game.Login", bytes)
///
/// Enumerations are their names. What a message leaves out has its default, and is nil where a field can be absent.
/// 64-bit numbers may be given as texts. A file may be loaded twice, but not another one of its name.
int openProtobuf(lua_State* script);

/// What the runtime's own scripts need of the engine:
///
///     offerClasses()                  the classes and modules by name; each class becomes known at its first use
///     isDestroyed(value)              true for a destroyed object alone
///     addTrace, report(origin, e)     a handler for `xpcall`, and what logs its answer
///     keepTrace                       a handler that leaves the error as it is: raised again, it has its first trace
///     warnOfNoFunction(operation)     about the caller of the function that says so
int openRuntime(lua_State* script);

}  // namespace dorvo
