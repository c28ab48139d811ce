-- Runs first in every script state: the value types, the frame events and the engine's classes by their bare names.

require "ValueType"
for _, name in ipairs { "Vector2", "Vector3", "Vector4", "Quaternion", "Color", "Rect", "Int64" } do require(name) end
require "Frame"

-- A class may be known already, or become known when a script first names it. `Transform` is `Engine.Transform` unless
-- a script has a global of that name.
local know = require "classes"
Engine = Engine or {}
setmetatable(Engine, { __index = function(_, name) return know(name) and rawget(Engine, name) or nil end })
setmetatable(_G, {
    __index = function(_, name)
        local class = rawget(Engine, name)
        if class == nil and know(name) then class = rawget(_G, name) or rawget(Engine, name) end
        return class
    end,
})

--- Whether there is nothing, or an object that was destroyed.
function isNone(value)
    return value == nil or type(value) == "userdata" and value.isDestroyed
end
