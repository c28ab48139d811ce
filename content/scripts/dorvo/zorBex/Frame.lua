-- Events of every frame. The engine calls `Frame.update` and `Frame.lateUpdate`; scripts add what they want called:
--
--     Frame.Update:Add(self.onFrame, self)       -- self:onFrame(delta, realDelta), in seconds
--     Frame.Update:Remove(self.onFrame, self)

local Event = {}
Event.__index = Event

local function newEvent() return setmetatable({ listeners = {} }, Event) end

local function find(event, called, self)
    for index, listener in ipairs(event.listeners) do
        if listener.called == called and listener.self == self then return index end
    end
end

--- The same function with the same table is there once.
function Event:Add(called, owner)
    if not find(self, called, owner) then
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

--- Everybody is called, also when one fails; then the first error is passed on.
function Event:Raise(...)
    local failure
    local listeners = self.listeners
    for index = 1, #listeners do
        local listener = listeners[index]
        if not listener.removed then
            local done, message
            if listener.self ~= nil then done, message = pcall(listener.called, listener.self, ...)
            else done, message = pcall(listener.called, ...) end
            if not done then failure = failure or message end
        end
    end
    if failure then error(failure, 0) end
end

Frame = { Update = newEvent(), LateUpdate = newEvent() }

function Frame.update(delta, realDelta) Frame.Update:Raise(delta, realDelta) end
function Frame.lateUpdate() Frame.LateUpdate:Raise() end

return Frame
