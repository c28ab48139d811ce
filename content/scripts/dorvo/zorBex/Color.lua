local ValueType = require "dorvo.zorBex.ValueType"
local Color, near = Color, ValueType.near
local setmetatable, type = setmetatable, type

local function new(r, g, b, a) return setmetatable({ r = r or 0, g = g or 0, b = b or 0, a = a or 1 }, Color) end

ValueType.define("Color", new, {
    grayscale = function(c) return 0.299 * c.r + 0.587 * c.g + 0.114 * c.b end,
}, {
    white = function() return new(1, 1, 1) end,
    black = function() return new(0, 0, 0) end,
    gray = function() return new(0.5, 0.5, 0.5) end,
    red = function() return new(1, 0, 0) end,
    green = function() return new(0, 1, 0) end,
    blue = function() return new(0, 0, 1) end,
    yellow = function() return new(1, 0.92, 0.016) end,
    cyan = function() return new(0, 1, 1) end,
    magenta = function() return new(1, 0, 1) end,
    clear = function() return new(0, 0, 0, 0) end,
})

function Color.__add(a, b) return new(a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a) end
function Color.__sub(a, b) return new(a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a) end
function Color.__div(a, number) return new(a.r / number, a.g / number, a.b / number, a.a / number) end
function Color.__eq(a, b) return near(a.r, b.r) and near(a.g, b.g) and near(a.b, b.b) and near(a.a, b.a) end
function Color.__tostring(c) return "(" .. c.r .. ", " .. c.g .. ", " .. c.b .. ", " .. c.a .. ")" end
function Color.__mul(a, b)
    if type(a) == "number" then a, b = b, a end
    if type(b) == "number" then return new(a.r * b, a.g * b, a.b * b, a.a * b) end
    return new(a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a)
end

function Color:Set(r, g, b, a) self.r, self.g, self.b, self.a = r, g, b, a or 1 end
function Color:Get() return self.r, self.g, self.b, self.a end
function Color:Clone() return new(self.r, self.g, self.b, self.a) end

function Color.Lerp(a, b, part) return a + (b - a) * ValueType.clamp(part, 0, 1) end

return Color
