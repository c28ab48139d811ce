local ValueType = require "dorvo.zorBex.ValueType"
local Vector4, near = Vector4, ValueType.near
local error, math, setmetatable, type = error, math, setmetatable, type

local function new(x, y, z, w) return setmetatable({ x = x or 0, y = y or 0, z = z or 0, w = w or 0 }, Vector4) end

ValueType.define("Vector4", new, {
    magnitude = function(a) return math.sqrt(Vector4.Dot(a, a)) end,
    sqrMagnitude = function(a) return Vector4.Dot(a, a) end,
}, {
    zero = function() return new(0, 0, 0, 0) end,
    one = function() return new(1, 1, 1, 1) end,
})

function Vector4.__add(a, b) return new(a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w) end
function Vector4.__sub(a, b) return new(a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w) end
function Vector4.__unm(a) return new(-a.x, -a.y, -a.z, -a.w) end
function Vector4.__div(a, number) return new(a.x / number, a.y / number, a.z / number, a.w / number) end
function Vector4.__eq(a, b) return near(a.x, b.x) and near(a.y, b.y) and near(a.z, b.z) and near(a.w, b.w) end
function Vector4.__tostring(a) return "(" .. a.x .. ", " .. a.y .. ", " .. a.z .. ", " .. a.w .. ")" end
function Vector4.__mul(a, b)
    if type(a) == "number" then a, b = b, a end
    if type(b) == "table" then error("a vector is multiplied by a number, not by another: see Dot", 2) end
    return new(a.x * b, a.y * b, a.z * b, a.w * b)
end

function Vector4:Set(x, y, z, w) self.x, self.y, self.z, self.w = x, y, z, w end
function Vector4:Get() return self.x, self.y, self.z, self.w end
function Vector4:Clone() return new(self.x, self.y, self.z, self.w) end

function Vector4.Dot(a, b) return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w end
function Vector4.Lerp(a, b, part) return a + (b - a) * ValueType.clamp(part, 0, 1) end

return Vector4
