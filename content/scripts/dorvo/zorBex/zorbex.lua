-- Runs first in every script state: the value types, the frame events and the classes by their names.
--
-- Short module names and globals belong to the game. The runtime's scripts require each other by their whole names, and
-- keep in locals what they need later.

local runtime = require "dorvo.runtime"

for _, name in ipairs { "Vector2", "Vector3", "Vector4", "Quaternion", "Color", "Rect", "Int64", "Frame" } do
    require("dorvo.zorBex." .. name)
end

-- Every class is a plain global from the start, so the game is free to give the globals a metatable. `Transform` is
-- `Engine.Transform` until a script has another use for the name.
local modules = runtime.offerClasses()
for _, module in ipairs { "Engine", "Tolvane", "ModelInfoEditor" } do
    for name, class in pairs(modules[module] or {}) do
        if _G[name] == nil then _G[name] = class end
    end
end

local isDestroyed = runtime.isDestroyed

--- Whether there is nothing, or an object that was destroyed.
function isNone(value) return value == nil or isDestroyed(value) end
