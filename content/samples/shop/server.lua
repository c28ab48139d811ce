-- The talk with the game server. `server.py` is the other side, and shows the bytes.

local server = {}
local ids = { login = 1000, buy = 2000 }
local troubles = {
    connNetRetryEvent = "No answer yet…",
    connNetFaultEvent = "No answer. Is server.py running?",
    connNetDisEvent = "The connection is lost",
}
local listener, address, account

-- A message that comes is first read by the parser of its name, then given to the handler "socketTo" and its name.
-- The framework finds both tables by their names, so they are global. A message without a parser is dropped unheard.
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
    message:addStringData(account.userId)
    message:addStringData(account.token) -- a real server asks the account service whether it is true
    DorvoLuaIO.sendMainSocketDataProxy(message)
end

-- False without a connection.
function server.buy(id)
    local message = DorvoLuaIO.getSocketSendDataProxy(ids.buy, 0)
    message:addIntData(id)
    return DorvoLuaIO.sendMainSocketDataProxy(message)
end

local function connect(event)
    account = event.data
    DorvoLuaIO.connectGameSocket(address.host, address.port)
    -- Until it has a key, the connection drops every message but 1000, and says nothing. A server that scrambles sends
    -- the key in its answer to that, for `setGameSocketKey`. This one doesn't, so the wait is switched off.
    DorvoLuaIO.setGameIsSocketKey(0)
end

-- First the player logs in with the phone's account service, which shows a screen of its own for that. Here a stand-in
-- answers at once. `heard` has the functions `welcome(stars)`, `bought(id, stars)` and `trouble(text)`.
function server.connect(host, port, heard)
    listener, address = heard, { host = host, port = port }
    SDK.instance:ProxyLogin()
end

-- All of this is registered once, however often the game connects, and after the handlers are written.
DorvoLuaIO.addServerInterfaceLua(ids, "ShopIds")
DorvoLuaIO.addParserServerCodeLua(ShopParsers, "ShopParsers")
DorvoLuaIO.getReceiveSocketDataCommand():registerCommandLua(ShopHandlers, "ShopHandlers")
DorvoLuaIO.listenerAppEvent("OnLoginSuccessEvent", connect, "shop")
DorvoLuaIO.listenerAppEvent("OnLoginFailedEvent", function(event)
    listener.trouble("Not logged in: " .. event.data)
end, "shop")
DorvoLuaIO.listenerAppEvent("connNetSucEvent", login, "shop")
for event, text in pairs(troubles) do
    DorvoLuaIO.listenerAppEvent(event, function() listener.trouble(text) end, "shop")
end

return server
