-- Events of every frame. The engine calls `Frame.update` and `Frame.lateUpdate`; scripts add what they want called:
--
--     Frame.Update:Add(self.onFrame, self)       -- self:onFrame(delta, realDelta), in seconds
--     Frame.Update:Remove(self.onFrame, self)

local runtime = require "dorvo.runtime"
local addTrace, ipairs, setmetatable, xpcall = runtime.addTrace, ipairs, setmetatable, xpcall

local Event = {}
Event.__index = Event

local noOwner, count = {}, {} -- keys that no owner can be

-- `listeners` has them in their order, with those that were removed since the last frame. `known` finds the others by
-- their function and then by their owner.
local function newEvent(name) return setmetatable({ name = name, listeners = {}, known = {} }, Event) end

--- The same function with the same table is there once.
function Event:Add(called, owner)
    if called == nil then
        runtime.warnOfNoFunction(self.name .. ":Add") -- no tail call: it names the caller's line
        return
    end
    local owners, key = self.known[called] or {}, owner == nil and noOwner or owner
    if owners[key] then return end
    local listener = { called = called, self = owner }
    self.known[called], owners[key], self.listeners[#self.listeners + 1] = owners, listener, listener
    owners[count] = (owners[count] or 0) + 1
end

function Event:Remove(called, owner)
    local owners, key = self.known[called], owner == nil and noOwner or owner
    if not (owners and owners[key]) then return end
    owners[key].removed, self.hasRemoved = true, true
    owners[key], owners[count] = nil, owners[count] - 1
    if owners[count] == 0 then self.known[called] = nil end
end

--- Makes a new list, so that whoever goes through the old one isn't disturbed.
local function sweep(event)
    local left = {}
    for _, listener in ipairs(event.listeners) do
        if not listener.removed then left[#left + 1] = listener end
    end
    event.listeners, event.hasRemoved = left, false
end

--- A listener's error is its own: it is logged, and the others are called.
function Event:Raise(...)
    if self.hasRemoved then sweep(self) end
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
