-- Events of every frame. The engine calls `Frame.update` and `Frame.lateUpdate`; scripts add what they want called:
--
--     Frame.Update:Add(self.onFrame, self)       -- self:onFrame(delta, realDelta), in seconds
--     Frame.Update:Remove(self.onFrame, self)

local runtime = require "dorvo.runtime"
local addTrace, ipairs, setmetatable, xpcall = runtime.addTrace, ipairs, setmetatable, xpcall

local Event = {}
Event.__index = Event

local function newEvent(name) return setmetatable({ name = name, listeners = {} }, Event) end

local function find(event, called, self)
    for index, listener in ipairs(event.listeners) do
        if listener.called == called and listener.self == self then return index end
    end
end

--- The same function with the same table is there once.
function Event:Add(called, owner)
    if called == nil then
        runtime.warnOfNoFunction(self.name .. ":Add")
    elseif not find(self, called, owner) then
        self.listeners[#self.listeners + 1] = { called = called, self = owner }
    end
end

function Event:Remove(called, owner)
    local index = find(self, called, owner)
    if index then
        -- Whoever goes through the old list isn't disturbed.
        local left = {}
        for other, listener in ipairs(self.listeners) do
            if other ~= index then left[#left + 1] = listener end
        end
        self.listeners[index].removed = true
        self.listeners = left
    end
end

--- A listener's error is its own: it is logged, and the others are called.
function Event:Raise(...)
    local listeners = self.listeners
    for index = 1, #listeners do
        local listener = listeners[index]
        if not listener.removed then
            local done, failure
            if listener.self ~= nil then done, failure = xpcall(listener.called, addTrace, listener.self, ...)
            else done, failure = xpcall(listener.called, addTrace, ...) end
            if not done then runtime.report(self.name, failure) end
        end
    end
end

local update, lateUpdate = newEvent("Frame.Update"), newEvent("Frame.LateUpdate")
Frame = { Update = update, LateUpdate = lateUpdate }

function Frame.update(delta, realDelta) update:Raise(delta, realDelta) end
function Frame.lateUpdate() lateUpdate:Raise() end

return Frame
