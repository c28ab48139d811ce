-- Whole numbers beyond 2^53. Smaller ones are plain numbers; the engine hands large ones to scripts as values that
-- count and compare like numbers, also with these.

local ffi = require "ffi"

Int64 = {}

--- From a number, or from a text with decimal digits, of which none gets lost.
function Int64.New(value)
    if type(value) ~= "string" then return ffi.cast("int64_t", value) end
    local sign, digits = value:match("^([+-]?)(%d+)$")
    if not digits then error("'" .. value .. "' is no whole number", 2) end
    local number = 0LL
    for digit in digits:gmatch("%d") do number = number * 10 + tonumber(digit) end
    return sign == "-" and -number or number
end
--- The digits alone, where `tostring` adds "LL".
function Int64.ToText(value)
    return (tostring(value):gsub("U?LL$", ""))
end

return Int64
