#pragma once

struct lua_State;

namespace dorvo {

/// Makes the native libraries ready for `require`: cjson, lpeg, struct, protobuf, and two that the bootstrap script
/// needs. They open at their first use.
void preloadLibraries(lua_State* script);
/// The same for LuaSocket's core and MIME modules, which most scripts have no business with.
void preloadSockets(lua_State* script);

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
int openProtobuf(lua_State* script);

/// A function that makes a class known by name, and says whether there is one.
int openClasses(lua_State* script);

}  // namespace dorvo
