-- The scripts' side of lists. A container knows a list only by a number and its length, and an item only by a name:
-- the framework calls the hooks below with those, and they find the tables that are meant.

local items = {}
local classes, lists, objects = {}, {}, {}
local lastId = 0

local function newId()
    lastId = lastId + 1
    return lastId
end

-- Shows `entries` in a container. Each of its items gets an object of `class`, which has the item as `self.item`:
-- `class:start()` runs once for it, and `class:show(entry, index)` whenever it stands for another entry.
function items.show(container, class, entries)
    if container:getDataProviderPID() == 0 then
        container.itemRendererClassLua = "Item" .. newId()
        classes[container.itemRendererClassLua] = { __index = class }
    end
    local id = container:getDataProviderPID()
    if id == 0 then id = newId() end
    lists[id] = { entries = entries, class = container.itemRendererClassLua }
    container:setDataProviderLua(id, #entries)
end

-- From now on the item's calls reach `object`. A name has three parts, of which the last is the item's window.
function items.bind(item, name, object)
    item:setBindLua(name)
    objects[name] = object
end

local function fill(object, index, id) object:show(lists[id].entries[index + 1], index) end

DorvoLuaHooks, LuaDataProxy = DorvoLuaHooks or {}, LuaDataProxy or {}

function DorvoLuaHooks.registerItemRendererBehaviour(item, class, index, window, id)
    local object = setmetatable({ item = item, list = id }, classes[class])
    items.bind(item, class .. "_" .. newId() .. "_ui", object)
    if object.start then object:start() end
    fill(object, index, id)
end

function LuaDataProxy.callBindLua(name, operation, a, b)
    local object = objects[name]
    if not object then return end
    if operation == "setValueByIndex" then return fill(object, a, b) end
    if operation == "reflash" then return fill(object, object.item.dataID, object.list) end
    if object[operation] then object[operation](object, a, b) end
end

-- A container has ended.
function LuaDataProxy.removeByIdFromCS(id)
    if not lists[id] then return end
    classes[lists[id].class], lists[id] = nil, nil
    for name, object in pairs(objects) do
        if object.list == id then objects[name] = nil end
    end
end

return items
