local ValueType = require "dorvo.zorBex.ValueType"
local Vector3, near, sqrt = Vector3, ValueType.near, math.sqrt
local error, math, setmetatable, type = error, math, setmetatable, type

local function new(x, y, z) return setmetatable({ x = x or 0, y = y or 0, z = z or 0 }, Vector3) end

ValueType.define("Vector3", new, {
    magnitude = function(a) return sqrt(a.x * a.x + a.y * a.y + a.z * a.z) end,
    sqrMagnitude = function(a) return a.x * a.x + a.y * a.y + a.z * a.z end,
    normalized = function(a) return a:Clone():Normalize() end,
}, {
    zero = function() return new(0, 0, 0) end,
    one = function() return new(1, 1, 1) end,
    up = function() return new(0, 1, 0) end,
    down = function() return new(0, -1, 0) end,
    left = function() return new(-1, 0, 0) end,
    right = function() return new(1, 0, 0) end,
    forward = function() return new(0, 0, 1) end,
    back = function() return new(0, 0, -1) end,
})

function Vector3.__add(a, b) return new(a.x + b.x, a.y + b.y, a.z + b.z) end
function Vector3.__sub(a, b) return new(a.x - b.x, a.y - b.y, a.z - b.z) end
function Vector3.__unm(a) return new(-a.x, -a.y, -a.z) end
function Vector3.__div(a, number) return new(a.x / number, a.y / number, a.z / number) end
function Vector3.__eq(a, b) return near(a.x, b.x) and near(a.y, b.y) and near(a.z, b.z) end
function Vector3.__tostring(a) return "(" .. a.x .. ", " .. a.y .. ", " .. a.z .. ")" end
function Vector3.__mul(a, b)
    if type(a) == "number" then a, b = b, a end
    if type(b) == "table" then error("a vector is multiplied by a number, not by another: see Dot and Scale", 2) end
    return new(a.x * b, a.y * b, a.z * b)
end

function Vector3:Set(x, y, z) self.x, self.y, self.z = x, y, z end
function Vector3:Get() return self.x, self.y, self.z end
function Vector3:Clone() return new(self.x, self.y, self.z) end
--- Gives it the length 1 in place; a vector without a direction becomes zero.
function Vector3:Normalize()
    local length = self.magnitude
    if length > 1e-5 then self:Set(self.x / length, self.y / length, self.z / length) else self:Set(0, 0, 0) end
    return self
end

function Vector3.Dot(a, b) return a.x * b.x + a.y * b.y + a.z * b.z end
function Vector3.Cross(a, b)
    return new(a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x)
end
function Vector3.Distance(a, b) return (a - b).magnitude end
function Vector3.Scale(a, b) return new(a.x * b.x, a.y * b.y, a.z * b.z) end
function Vector3.Min(a, b) return new(math.min(a.x, b.x), math.min(a.y, b.y), math.min(a.z, b.z)) end
function Vector3.Max(a, b) return new(math.max(a.x, b.x), math.max(a.y, b.y), math.max(a.z, b.z)) end
function Vector3.Lerp(a, b, part)
    part = ValueType.clamp(part, 0, 1)
    return new(a.x + (b.x - a.x) * part, a.y + (b.y - a.y) * part, a.z + (b.z - a.z) * part)
end
--- From `a` towards `b`, at most `step` far.
function Vector3.MoveTowards(a, b, step)
    local way = b - a
    local length = way.magnitude
    return length <= step and b:Clone() or a + way * (step / length)
end
--- In degrees.
function Vector3.Angle(a, b)
    local lengths = a.magnitude * b.magnitude
    return lengths < 1e-15 and 0 or math.deg(math.acos(ValueType.clamp(Vector3.Dot(a, b) / lengths, -1, 1)))
end
function Vector3.ClampMagnitude(a, longest)
    local length = a.magnitude
    return length > longest and a * (longest / length) or a:Clone()
end
function Vector3.Project(a, onto)
    local square = onto.sqrMagnitude
    return square < 1e-15 and new() or onto * (Vector3.Dot(a, onto) / square)
end
function Vector3.Reflect(a, normal) return a - normal * (2 * Vector3.Dot(a, normal)) end

return Vector3
