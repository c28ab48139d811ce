-- The talk with the game server. `server.py` is the other side, and shows the bytes.

local server = {}
local ids = { login = 1000, buy = 2000 } -- until it has its key, the connection sends nothing but the login's id
local listener

-- A message that comes is first read by the parser of its name, then given to the handler "socketTo" and its name.
-- The framework finds both tables by their names, so they are global.
ShopParsers, ShopHandlers = {}, {}

function ShopParsers.login(buffer)
    local record = DorvoLuaIO.createSocketReceiveDataProxy(buffer) -- items 0 to 2: id, back code, error code
    record:addIntData()
    return record
end

function ShopHandlers.socketTologin(record) listener.welcome(record:getItemData(3)) end

function ShopParsers.buy(buffer)
    local record = DorvoLuaIO.createSocketReceiveDataProxy(buffer)
    record:addIntData()
    record:addIntData()
    return record
end

function ShopHandlers.socketTobuy(record)
    if record:isErrorCode() then return listener.trouble("Not enough stars") end
    listener.bought(record:getItemData(3), record:getItemData(4))
end

local function login()
    local message = DorvoLuaIO.getSocketSendDataProxy(ids.login, 0)
    message:addStringData("Mei")
    DorvoLuaIO.sendMainSocketDataProxy(message)
end

-- False without a connection.
function server.buy(id)
    local message = DorvoLuaIO.getSocketSendDataProxy(ids.buy, 0)
    message:addIntData(id)
    return DorvoLuaIO.sendMainSocketDataProxy(message)
end

-- `heard` has the functions `welcome(stars)`, `bought(id, stars)` and `trouble(text)`.
function server.connect(host, port, heard)
    listener = heard
    DorvoLuaIO.addServerInterfaceLua(ids, "ShopIds")
    DorvoLuaIO.addParserServerCodeLua(ShopParsers, "ShopParsers")
    DorvoLuaIO.getReceiveSocketDataCommand():registerCommandLua(ShopHandlers, "ShopHandlers")

    DorvoLuaIO.listenerAppEvent("connNetSucEvent", login, "shop")
    DorvoLuaIO.listenerAppEvent("connNetRetryEvent", function() heard.trouble("No answer. Is server.py running?") end, "shop")
    DorvoLuaIO.listenerAppEvent("connNetDisEvent", function() heard.trouble("The connection is lost") end, "shop")
    DorvoLuaIO.connectGameSocket(host, port)
    -- This server doesn't scramble. One that does sends a key with its login's answer, for `setGameSocketKey`.
    DorvoLuaIO.setGameIsSocketKey(0)
end

return server
