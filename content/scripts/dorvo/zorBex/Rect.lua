local ValueType = require "dorvo.zorBex.ValueType"
local Rect, Vector2, near = Rect, Vector2, ValueType.near
local setmetatable = setmetatable

--- `x` and `y` are its bottom-left corner.
local function new(x, y, width, height)
    return setmetatable({ x = x or 0, y = y or 0, width = width or 0, height = height or 0 }, Rect)
end

ValueType.define("Rect", new, {
    xMin = function(a) return a.x end,
    yMin = function(a) return a.y end,
    xMax = function(a) return a.x + a.width end,
    yMax = function(a) return a.y + a.height end,
    position = function(a) return Vector2(a.x, a.y) end,
    size = function(a) return Vector2(a.width, a.height) end,
    center = function(a) return Vector2(a.x + a.width / 2, a.y + a.height / 2) end,
}, {
    zero = function() return new() end,
})

function Rect.__eq(a, b)
    return near(a.x, b.x) and near(a.y, b.y) and near(a.width, b.width) and near(a.height, b.height)
end
function Rect.__tostring(a) return "(" .. a.x .. ", " .. a.y .. ", " .. a.width .. ", " .. a.height .. ")" end

function Rect:Set(x, y, width, height) self.x, self.y, self.width, self.height = x, y, width, height end
function Rect:Clone() return new(self.x, self.y, self.width, self.height) end
--- Its left and lower edges are inside, the others aren't.
function Rect:Contains(point)
    return point.x >= self.x and point.x < self.xMax and point.y >= self.y and point.y < self.yMax
end
function Rect:Overlaps(other)
    return other.x < self.xMax and self.x < other.xMax and other.y < self.yMax and self.y < other.yMax
end

return Rect
