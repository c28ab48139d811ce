-- Runs first in every script state: the value types, the frame events and the engine's classes by their bare names.

require "ValueType"
for _, name in ipairs { "Vector2", "Vector3", "Vector4", "Quaternion", "Color", "Rect", "Int64" } do require(name) end
require "Frame"

-- Classes are made known step by step, so they are looked up when a script names them: `Transform` is `Engine.Transform`
-- unless a script has a global of that name.
Engine = Engine or {}
setmetatable(_G, { __index = Engine })

--- Whether there is nothing, or an object that was destroyed.
function isNone(value)
    return value == nil or type(value) == "userdata" and value.isDestroyed
end
