-- Whole numbers beyond 2^53. Smaller ones are plain numbers; the engine hands large ones to scripts as values that
-- count and compare like numbers, also with these.

local error, tonumber, tostring, type = error, tonumber, tostring, type

Int64 = {}

--- All its digits, where `tostring` adds "LL" to a large one and shortens a plain number to "1e+14". Ids are joined
--- into texts and used as keys in this form: two large values are different keys even when they are equal.
local function toText(value)
    if type(value) == "number" and value % 1 == 0 then return value == 0 and "0" or ("%.0f"):format(value) end
    return type(value) == "cdata" and (tostring(value):gsub("U?LL$", "")) or tostring(value)
end
Int64.ToText = toText

--- From a number, whose fraction is cut off, or from a text with decimal digits, of which none gets lost.
function Int64.New(value)
    if type(value) == "number" and value >= -2 ^ 63 and value < 2 ^ 63 then return 0LL + value end
    local text = toText(value)
    local sign, digits = text:match("^([+-]?)0*(%d+)$")
    if not digits then error("'" .. text .. "' is no whole number", 2) end
    local largest = sign == "-" and "9223372036854775808" or "9223372036854775807"
    if #digits > #largest or #digits == #largest and digits > largest then
        error(text .. " doesn't fit into 64 bits", 2)
    end
    local number = 0LL
    for digit in digits:gmatch("%d") do number = number * 10 + tonumber(digit) end
    return sign == "-" and -number or number
end

return Int64
