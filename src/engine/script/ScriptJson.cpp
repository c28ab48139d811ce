#include <lua.hpp>
#include <string_view>

#include "engine/script/ScriptLibraries.h"

extern "C" int luaopen_cjson(lua_State* script);  // its header lies among those of Lua 5.1, which aren't LuaJIT's

namespace dorvo {
namespace {

/// cjson writes 14 digits at most, and no 64-bit numbers. Where that shows, the value is encoded once more with such
/// numbers as marked texts, whose marks and quotes are then taken off. And it refuses a whole message for half an
/// emoji, which a server leaves where it cuts a player's text: that is decoded once more, with U+FFFD in its place.
constexpr std::string_view amendments = R"lua(
local abs, floor, error, next, pcall, tostring, type = math.abs, math.floor, error, next, pcall, tostring, type
local mark = ("whole%p:"):format({})

local function digitsOf(value)
    if type(value) == "cdata" then return tostring(value):match("^(-?%d+)U?LL$") end
    if type(value) == "number" and abs(value) >= 1e14 and abs(value) < 2 ^ 64 and floor(value) == value then
        return ("%.0f"):format(value)
    end
end

local function marked(value, copies)
    if type(value) ~= "table" then
        local digits = digitsOf(value)
        return digits and mark .. digits or value
    end
    if not copies[value] then
        local copy = {}
        copies[value] = copy
        for key, item in next, value do copy[digitsOf(key) or key] = marked(item, copies) end
    end
    return copies[value]
end

local function withoutHalves(text)
    local secondHalfAt
    return (text:gsub("()\\(.)", function(at, kind)
        if kind ~= "u" or at == secondHalfAt or not text:find("^[dD][89a-fA-F]%x%x", at + 2) then return end
        if text:find("^.[89abAB]..\\u[dD][c-fC-F]%x%x", at + 2) then secondHalfAt = at + 6 else return mark end
    end):gsub(mark .. "....", "\\ufffd"))
end

local function widen(json)
    local decode, encode, new = json.decode, json.encode, json.new
    function json.decode(text)
        local done, value = pcall(decode, text)
        if not done and type(text) == "string" then done, value = pcall(decode, withoutHalves(text)) end
        if not done then error(value, 2) end
        return value
    end
    function json.encode(value)
        local done, text = pcall(encode, value)
        if done and not text:find("e+1", 1, true) then return text end
        done, text = pcall(encode, marked(value, {}))
        if not done then error(text, 2) end
        return (text:gsub('"' .. mark .. '(-?%d+)"', "%1"))
    end
    function json.new() return widen(new()) end
    return json
end
return widen
)lua";

int openJson(lua_State* script) {
    lua_pushvalue(script, lua_upvalueindex(1));
    lua_pushcfunction(script, luaopen_cjson);
    lua_call(script, 0, 1);
    lua_call(script, 1, 1);
    return 1;
}

}  // namespace

void pushJsonOpener(lua_State* script) {
    luaL_loadbuffer(script, amendments.data(), amendments.size(), "=cjson");
    lua_call(script, 0, 1);
    lua_pushcclosure(script, openJson, 1);
}

}  // namespace dorvo
