local ValueType = require "dorvo.zorBex.ValueType"
local rotation = require "dorvo.rotation"
local Quaternion, Vector3, near = Quaternion, Vector3, ValueType.near
local getmetatable, math, setmetatable, type = getmetatable, math, setmetatable, type

local function new(x, y, z, w) return setmetatable({ x = x or 0, y = y or 0, z = z or 0, w = w or 1 }, Quaternion) end

ValueType.define("Quaternion", new, {
    eulerAngles = rotation.toEulerAngles,
}, {
    identity = function() return new(0, 0, 0, 1) end,
})

function Quaternion.__eq(a, b) return near(a.x, b.x) and near(a.y, b.y) and near(a.z, b.z) and near(a.w, b.w) end
function Quaternion.__tostring(a) return "(" .. a.x .. ", " .. a.y .. ", " .. a.z .. ", " .. a.w .. ")" end
--- With a rotation, that one first; with a vector, the turned vector.
function Quaternion.__mul(a, b)
    if getmetatable(b) == Quaternion then
        return new(a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
                   a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z)
    end
    local axis = Vector3(a.x, a.y, a.z)
    local across = Vector3.Cross(axis, b) * 2
    return b + across * a.w + Vector3.Cross(axis, across)
end

function Quaternion:Set(x, y, z, w) self.x, self.y, self.z, self.w = x, y, z, w end
function Quaternion:Get() return self.x, self.y, self.z, self.w end
function Quaternion:Clone() return new(self.x, self.y, self.z, self.w) end

function Quaternion.Dot(a, b) return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w end
function Quaternion.Inverse(a) return new(-a.x, -a.y, -a.z, a.w) end
--- From angles in degrees, as a transform has them: numbers or a vector.
function Quaternion.Euler(x, y, z)
    return rotation.fromEulerAngles(type(x) == "number" and Vector3(x, y, z) or x)
end
function Quaternion.AngleAxis(degrees, axis)
    local half = math.rad(degrees) / 2
    local direction = axis.normalized * math.sin(half)
    return new(direction.x, direction.y, direction.z, math.cos(half))
end
function Quaternion.LookRotation(forward, up) return rotation.look(forward, up or Vector3.up) end
function Quaternion.Slerp(a, b, part) return rotation.between(a, b, ValueType.clamp(part, 0, 1)) end
--- The angle between two rotations, in degrees.
function Quaternion.Angle(a, b)
    return math.deg(math.acos(math.min(math.abs(Quaternion.Dot(a, b)), 1)) * 2)
end

return Quaternion
