-- What vectors, rotations, colours and rectangles have in common. The engine has made their tables, which are also the
-- metatables of the values that it hands to scripts.

local abs, max, rawget, rawset = math.abs, math.max, rawget, rawset
local _G, error, setmetatable = _G, error, setmetatable

local ValueType = {}

--- `make` is `New`, and what the class does when it is called. Properties are functions of the value, which can only be
--- read. Constants are made afresh at each look, because values can be written.
function ValueType.define(name, make, properties, constants)
    local class = _G[name]
    class.New = make
    class.__index = function(value, key)
        local member = rawget(class, key)
        if member ~= nil then return member end
        local property = properties[key]
        return property and property(value)
    end
    class.__newindex = function(value, key, new)
        if properties[key] then error(name .. "." .. key .. " can only be read", 2) end
        rawset(value, key, new)
    end
    setmetatable(class, {
        __call = function(_, ...) return make(...) end,
        __index = function(_, key)
            local constant = constants[key]
            return constant and constant()
        end,
    })
end

--- Whether two fields count as equal. The engine keeps 32-bit floats, and works positions out through their parents:
--- what it answers is never quite what a script wrote.
function ValueType.near(a, b)
    return a == b or abs(a - b) < max(1e-4, 1e-6 * abs(a))
end

function ValueType.clamp(number, lowest, highest)
    return number < lowest and lowest or number > highest and highest or number
end

return ValueType
