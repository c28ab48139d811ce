local ValueType = require "dorvo.zorBex.ValueType"
local Vector2, near, sqrt = Vector2, ValueType.near, math.sqrt
local error, math, setmetatable, type = error, math, setmetatable, type

local function new(x, y) return setmetatable({ x = x or 0, y = y or 0 }, Vector2) end

ValueType.define("Vector2", new, {
    magnitude = function(a) return sqrt(a.x * a.x + a.y * a.y) end,
    sqrMagnitude = function(a) return a.x * a.x + a.y * a.y end,
    normalized = function(a) return a:Clone():Normalize() end,
}, {
    zero = function() return new(0, 0) end,
    one = function() return new(1, 1) end,
    up = function() return new(0, 1) end,
    down = function() return new(0, -1) end,
    left = function() return new(-1, 0) end,
    right = function() return new(1, 0) end,
})

function Vector2.__add(a, b) return new(a.x + b.x, a.y + b.y) end
function Vector2.__sub(a, b) return new(a.x - b.x, a.y - b.y) end
function Vector2.__unm(a) return new(-a.x, -a.y) end
function Vector2.__div(a, number) return new(a.x / number, a.y / number) end
function Vector2.__eq(a, b) return near(a.x, b.x) and near(a.y, b.y) end
function Vector2.__tostring(a) return "(" .. a.x .. ", " .. a.y .. ")" end
function Vector2.__mul(a, b)
    if type(a) == "number" then a, b = b, a end
    if type(b) == "table" then error("a vector is multiplied by a number, not by another: see Dot and Scale", 2) end
    return new(a.x * b, a.y * b)
end

function Vector2:Set(x, y) self.x, self.y = x, y end
function Vector2:Get() return self.x, self.y end
function Vector2:Clone() return new(self.x, self.y) end
--- Gives it the length 1 in place; a vector without a direction becomes zero.
function Vector2:Normalize()
    local length = self.magnitude
    if length > 1e-5 then self:Set(self.x / length, self.y / length) else self:Set(0, 0) end
    return self
end

function Vector2.Dot(a, b) return a.x * b.x + a.y * b.y end
function Vector2.Distance(a, b) return (a - b).magnitude end
function Vector2.Scale(a, b) return new(a.x * b.x, a.y * b.y) end
function Vector2.Lerp(a, b, part)
    part = ValueType.clamp(part, 0, 1)
    return new(a.x + (b.x - a.x) * part, a.y + (b.y - a.y) * part)
end
--- In degrees.
function Vector2.Angle(a, b)
    local lengths = a.magnitude * b.magnitude
    return lengths < 1e-15 and 0 or math.deg(math.acos(ValueType.clamp(Vector2.Dot(a, b) / lengths, -1, 1)))
end

return Vector2
