// Plain C functions: nothing here has a destructor, so an error may leave at any point.
#include <bit>
#include <cctype>
#include <cstdint>
#include <cstring>
#include <lua.hpp>

#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptState.h"

namespace dorvo {
namespace {

/// One letter of a format with what came before it.
struct Format {
    lua_State* script;
    const char* next;
    bool little = std::endian::native == std::endian::little;
    std::size_t alignment = 1;
    char letter = 0;
    std::size_t size = 0;

    // Leaves next behind the digits, so that advance goes on with the following letter. The limit
    // is tested after each digit, which keeps the product far from an overflow.
    std::size_t number(std::size_t otherwise) {
        if (!std::isdigit(static_cast<unsigned char>(*next))) return otherwise;
        std::size_t number = 0;
        while (std::isdigit(static_cast<unsigned char>(*next))) {
            number = number * 10 + static_cast<std::size_t>(*next++ - '0');
            if (number > 1 << 30) luaL_error(script, "the number in the format is too large");
        }
        return number;
    }

    /// Goes on to the next letter that stands for data.
    bool advance() {
        // A continue leaves the switch and takes the next letter, so byte order and alignment only
        // change the fields for what follows. At the terminating zero next stays where it is, and
        // a further call answers false again.
        for (;;) {
            letter = *next;
            if (!letter) return false;
            ++next;
            switch (letter) {
                case ' ': continue;
                case '<': little = true; continue;
                case '>': little = false; continue;
                case '=': little = std::endian::native == std::endian::little; continue;
                case '!':
                    alignment = number(8);
                    // A bare "!" means 8. Zero has no bit set, so "!0" is refused too.
                    if (!std::has_single_bit(alignment)) luaL_error(script, "an alignment must be a power of 2");
                    continue;
                case 'x':
                case 'b':
                case 'B': size = 1; return true;
                case 'h':
                case 'H': size = 2; return true;
                case 'l':
                case 'L':
                case 'd': size = 8; return true;
                case 'f': size = 4; return true;
                case 'i':
                case 'I':
                    size = number(4);
                    if (size < 1 || size > 8) luaL_error(script, "a number has 1 to 8 bytes");
                    return true;
                case 'c': size = number(1); return true;
                case 's': size = 0; return true;
                default: luaL_error(script, "the format has an unknown letter '%c'", letter);
            }
        }
    }

    bool isText() const { return letter == 's' || letter == 'c'; }
    std::size_t padding(std::size_t position) const {
        // Fills up to the next multiple of the smaller of size and alignment. In "!4bi" the "i"
        // would start at 1, so (4 - 1) % 4 gives 3 bytes and it starts at 4. A step that is no
        // power of 2, such as 3, gets no padding.
        std::size_t step = isText() || letter == 'x' ? 1 : std::min(size, alignment);
        return std::has_single_bit(step) ? (step - position % step) % step : 0;
    }
};

void addWhole(luaL_Buffer& buffer, std::uint64_t number, const Format& format) {
    // Only the lowest size bytes are written, so 300 as "B" becomes 44. 258 as "h" gives the bytes
    // 2, 1 in little-endian order and 1, 2 in the other.
    for (std::size_t i = 0; i < format.size; ++i) {
        std::size_t byte = format.little ? i : format.size - 1 - i;
        luaL_addchar(&buffer, static_cast<char>(number >> byte * 8));
    }
}

std::uint64_t readWhole(const char* data, const Format& format) {
    std::uint64_t number = 0;
    for (std::size_t i = 0; i < format.size; ++i) {
        std::size_t byte = format.little ? format.size - 1 - i : i;
        // Starts with the highest byte in either order. Without the cast a char may be negative,
        // and its sign bits would overwrite the bytes read before it.
        number = number << 8 | static_cast<unsigned char>(data[byte]);
    }
    return number;
}

std::uint64_t wholeAt(lua_State* script, int index) {
    if (lua_type(script, index) != 10) {  // large numbers are values of their own kind
        double number = luaL_checknumber(script, index);
        // Doubles from 2^63 to below 2^64 fit only the unsigned type. The others go through the
        // signed one, because converting a negative double straight to unsigned is undefined; -1
        // becomes 64 set bits. The negated test below also turns NaN away.
        if (number >= 9223372036854775808.0 && number < 18446744073709551616.0)
            return static_cast<std::uint64_t>(number);
        if (!(number >= -9223372036854775808.0 && number < 9223372036854775808.0))
            luaL_argerror(script, index, "a whole number is expected");
        return static_cast<std::uint64_t>(static_cast<std::int64_t>(number));
    }
    return static_cast<std::uint64_t>(ScriptState::read(script, index).int64());
}

int pack(lua_State* script) {
    Format format{script, luaL_checkstring(script, 1)};
    int argument = 2;
    std::size_t total = 0;
    // The buffer keeps parts of itself on the stack, so the arguments are read by their absolute places.
    luaL_Buffer buffer;
    luaL_buffinit(script, &buffer);
    while (format.advance()) {
        // total is the place in the result, counted from 0, and has to grow with each byte written
        // or later padding comes out wrong.
        for (std::size_t i = format.padding(total); i > 0; --i, ++total) luaL_addchar(&buffer, '\0');
        switch (format.letter) {
            case 'x': luaL_addchar(&buffer, '\0'); break;
            case 'f': {
                float number = static_cast<float>(luaL_checknumber(script, argument++));
                addWhole(buffer, std::bit_cast<std::uint32_t>(number), format);
                break;
            }
            case 'd':
                addWhole(buffer, std::bit_cast<std::uint64_t>(luaL_checknumber(script, argument++)), format);
                break;
            case 's':
            case 'c': {
                std::size_t length;
                const char* text = luaL_checklstring(script, argument, &length);
                // "s" and "c0" write the text in full, "s" with a zero behind it. "c3" writes
                // "abc" of "abcdef" and fails for "ab".
                bool whole = format.letter == 's' || format.size == 0;
                if (!whole && length < format.size) luaL_argerror(script, argument, "the text is too short");
                std::size_t written = whole ? length : format.size;
                luaL_addlstring(&buffer, text, written);
                if (format.letter == 's') luaL_addchar(&buffer, '\0'), ++written;
                total += written;
                ++argument;
                // total already contains what was written, so the addition below the switch must
                // be skipped.
                continue;
            }
            default: addWhole(buffer, wholeAt(script, argument++), format);
        }
        total += format.size;
    }
    luaL_pushresult(&buffer);
    return 1;
}

int unpack(lua_State* script) {
    Format format{script, luaL_checkstring(script, 1)};
    std::size_t length;
    const char* data = luaL_checklstring(script, 2, &length);
    double first = luaL_optnumber(script, 3, 1);
    luaL_argcheck(script, first >= 1 && first <= static_cast<double>(length) + 1, 3, "it lies outside the text");
    std::size_t position = static_cast<std::size_t>(first) - 1;
    // With the third argument gone, results start at slot 3. The test for "c0" and the final count
    // rely on that.
    lua_settop(script, 2);
    while (format.advance()) {
        // Padding counts from the start of the text and not from first, so an aligned record
        // inside a longer text has to begin at a multiple of its alignment, counted from 0.
        position += format.padding(position);
        if (format.letter == 'c' && format.size == 0) {
            // Before the first result the top is the text itself, which Lua would accept if it
            // reads like a number, hence the second test. With "Bc0" on a byte 3 and "abc", "B"
            // pushes 3, "c0" takes it off again and reads 3 bytes, and the script gets "abc" and
            // 5.
            if (!lua_isnumber(script, -1) || lua_gettop(script) == 2)
                return luaL_error(script, "'c0' needs a number before it");
            double count = lua_tonumber(script, -1);
            lua_pop(script, 1);
            // A count that is negative, NaN or too large becomes length + 1, which the next test
            // refuses.
            format.size =
                count >= 0 && count <= static_cast<double>(length) ? static_cast<std::size_t>(count) : length + 1;
        }
        // position is tested first: padding may have moved it past the end, and the subtraction
        // would then wrap around.
        if (position > length || format.size > length - position)
            return luaL_argerror(script, 2, "the text is too short");
        luaL_checkstack(script, 2, "too many values");
        const char* from = data + position;
        switch (format.letter) {
            case 'x': break;
            case 'f': {
                auto bits = static_cast<std::uint32_t>(readWhole(from, format));
                lua_pushnumber(script, std::bit_cast<float>(bits));
                break;
            }
            case 'd': lua_pushnumber(script, std::bit_cast<double>(readWhole(from, format))); break;
            case 'c': lua_pushlstring(script, from, format.size); break;
            case 's': {
                auto* end = static_cast<const char*>(std::memchr(from, 0, length - position));
                if (!end) return luaL_argerror(script, 2, "the text has no end");
                lua_pushlstring(script, from, static_cast<std::size_t>(end - from));
                position = static_cast<std::size_t>(end - data) + 1;
                break;
            }
            default: {
                std::uint64_t number = readWhole(from, format);
                bool isSigned = std::islower(static_cast<unsigned char>(format.letter));
                // Shifting up and back down copies the sign bit into the unused ones. A byte 255
                // has 56 unused bits and becomes -1 as "b", while as "B" it stays 255.
                int unused = 64 - static_cast<int>(format.size) * 8;
                auto whole = isSigned ? static_cast<std::int64_t>(number << unused) >> unused
                                      : static_cast<std::int64_t>(number);
                // An unsigned number from 2^63 on doesn't fit into the signed type, so it goes to
                // the script as a double and may be rounded.
                if (!isSigned && whole < 0)
                    lua_pushnumber(script, static_cast<double>(number));
                else
                    ScriptState::push(script, Value(whole));
            }
        }
        position += format.size;
    }
    lua_pushnumber(script, static_cast<double>(position + 1));
    return lua_gettop(script) - 2;
}

int size(lua_State* script) {
    Format format{script, luaL_checkstring(script, 1)};
    std::size_t total = 0;
    while (format.advance()) {
        if (format.letter == 's' || (format.letter == 'c' && format.size == 0))
            return luaL_argerror(script, 1, "it has no fixed size");
        // Uses the same padding as pack, so "!4bi" gives 1 + 3 + 4 = 8.
        total += format.padding(total) + format.size;
    }
    lua_pushnumber(script, static_cast<double>(total));
    return 1;
}

}  // namespace

int openStruct(lua_State* script) {
    lua_newtable(script);
    for (auto [name, function] : {luaL_Reg{"pack", pack}, {"unpack", unpack}, {"size", size}}) {
        lua_pushcfunction(script, function);
        lua_setfield(script, -2, name);
    }
    return 1;
}

}  // namespace dorvo
