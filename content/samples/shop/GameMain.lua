-- A shop with a server:  python3 content/samples/shop/server.py &  ./run --scripts content/samples/shop
-- Its screens are the templates in content/resources/samples/shop. SHOP_PORT gives both another port.

local assets = require "assets"
local server = require "server"
local windows = require "windows"
local main, screen, sound

local goods = {}
for id = 1, 200 do
    local kind = ({ "star", "heart", "gem" })[id % 3 + 1]
    goods[id] = { id = id, name = "Lucky " .. kind .. " " .. id, picture = "samples/widgets/" .. kind, price = 10 + id }
end

local function get(root, path, class) return root.transform:Find(path):GetComponent(class) end
local function onClick(widget, listener) widget:addEventListener("onClickEvent", listener) end
local function say(text) get(screen, "status", "Text").text = text end

local function isSoundOn() return Preferences.GetInt("shop.sound", 1) == 1 end
local function showSound() get(screen, "sound", "DorvoButton").label = isSoundOn() and "Sound on" or "Sound off" end

local function play(path)
    if not isSoundOn() then return end
    local request = ResTempData.New()
    request.url, request.scene = path, "shop"
    request.soundLoop, request.forcePlayFromStart = false, true
    sound:load(request)
end

local function showStars(stars)
    get(screen, "stars", "Text").text = stars .. " ★"
    get(screen, "purse", "DorvoProgressBar"):tweenToVal(stars, 0.4)
end

local function offer(good)
    windows.open(main, "samples/shop/offer", function(window, close)
        get(window, "name", "Text").text = good.name
        get(window, "picture", "DorvoImage").source = good.picture
        onClick(get(window, "close", "DorvoButton"), close)
        onClick(get(window, "buy", "DorvoButton"), function()
            windows.ask(main, good.name, "Buy it for " .. good.price .. " stars?", function()
                if not server.buy(good.id) then say("There is no connection") end
                close()
            end)
        end)
    end)
end

local Row = {}
function Row:start() onClick(self.item, function() offer(self.good) end) end
function Row:show(good)
    self.good = good
    get(self.item, "name", "Text").text = good.name
    get(self.item, "price", "Text").text = good.price .. " ★"
    get(self.item, "picture", "DorvoImage").source = good.picture
end

local function showGoods(word)
    local found = {}
    for _, good in ipairs(goods) do
        if good.name:lower():find(word:lower(), 1, true) then found[#found + 1] = good end
    end
    require("items").show(get(screen, "list", "DorvoVBoxScroll"), Row, found)
end

local function open()
    screen = assets.copy("samples/shop/shop", main.uiroot.sceneContainer.transform).sceneObject
    DorvoLuaIO.registerScene("shop", false) -- each load names a registered scene, which holds on to what was loaded
    sound = DorvoLuaIO.addAudioSource()
    main:unloadSelectServerScene()
    main:hideUILoadingLogin()
    main.gameuiPanel:hide()

    showGoods("")
    local search = get(screen, "search", "DorvoInput")
    search:addEventListener("onChangeEvent", function() showGoods(search.text) end)

    showSound()
    onClick(get(screen, "sound", "DorvoButton"), function()
        Preferences.SetInt("shop.sound", isSoundOn() and 0 or 1)
        showSound()
    end)

    local bounce = DorvoTweenScale.New(screen.transform:Find("stars").sceneObject, 0.4)
    bounce.fromPoss, bounce.toPoss = "1.4,1.4,1", "1,1,1"
    server.connect("127.0.0.1", tonumber(os.getenv("SHOP_PORT")) or 9300, {
        trouble = say,
        welcome = function(stars)
            say("Welcome!")
            showStars(stars)
        end,
        bought = function(id, stars)
            say("Bought: " .. goods[id].name)
            showStars(stars)
            bounce:play()
            play("samples/shop/coin")
        end,
    })
end

function GameMain.Start(started)
    main = started
    assets.fetch({{ templates = { "samples/shop/shop" } }}, open)
end
