-- The photo studio: takes a picture of the doll, which is then painted on, cropped or set in motion. The picture covers
-- the screen as that was when it was taken. Tools are told where the finger is on the picture, in pixels of that.
--
-- A table of tools (painting.lua, magic.lua) has `start(photo)`, which answers the texture to show, and `buttons`.
-- A button either has `click`, or is a tool with a `hint` and any of `press(at)`, `move(from, to)`, `lift()`.

local assets = require "assets"
local studio = {}

studio.needs = {
    templates = { "samples/studio/studio", "samples/studio/button", "gui/photo/tailor" },
    pictures = { "samples/studio/pen", "samples/studio/glow", "samples/studio/heart", "samples/studio/star",
                 "samples/studio/eraser" },
}

local plain, chosen = Color(1, 1, 1), Color(1, 0.76, 0.85)

function studio.picture(name) return assets.get("samples/studio/" .. name) end
function studio.get(path, class) return studio.screen:Find(path):GetComponent(class) end
-- Pixels of the screen to a unit of the design. `studio.scale` has those of the picture.
local function screenScale() return studio.get("picture", "RawImage").canvas.scaleFactor end

local function make(name, parent) return assets.copy("samples/studio/" .. name, parent) end

function studio.say(words) studio.get("bar/hint", "Text").text = words end

local function choose(tool)
    if studio.finger then return end
    studio.tool = tool
    studio.say(tool.hint)
    for button, object in pairs(studio.buttons) do
        object:GetComponent("Image").color = button == tool and chosen or plain
    end
end

local function addButton(button)
    local object = make("button", studio.screen:Find("bar/buttons"))
    object.sceneObject.name = button.name
    object:Find("label"):GetComponent("Text").text = button.name
    object:GetComponent("Button").onClick:AddListener(function()
        if not button.click then return choose(button) end
        if not studio.finger then button.click() end
    end)
    studio.buttons[button] = object
end

--- Puts a table of tools in the place of the last one.
function studio.use(tools, photo)
    studio.get("picture", "RawImage").texture = tools.start(photo)
    for _, object in pairs(studio.buttons) do SceneObject.Destroy(object.sceneObject) end
    studio.buttons = {}
    for _, button in ipairs(tools.buttons) do addButton(button) end
    choose(tools.buttons[1])
end

-- Their middles lie on each other, whatever size the window has by now.
local function onPicture(point)
    local fromMiddle = point - Vector2(Screen.width, Screen.height) / 2
    return fromMiddle * (studio.scale / screenScale()) + studio.size / 2
end

-- One finger at a time works the tool.
local function listen(trigger)
    local last
    local function tell(what, ...)
        if studio.tool[what] then studio.tool[what](...) end
    end
    trigger:AddListener(EventTriggerType.PointerDown, function(event)
        if studio.finger then return end
        studio.finger, last = event.pointerId, onPicture(event.position)
        tell("press", last)
    end)
    trigger:AddListener(EventTriggerType.Drag, function(event)
        if event.pointerId ~= studio.finger then return end
        local at = onPicture(event.position)
        tell("move", last, at)
        last = at
    end)
    trigger:AddListener(EventTriggerType.PointerUp, function(event)
        if event.pointerId ~= studio.finger then return end
        studio.finger = nil
        tell("lift")
    end)
end

-- What belongs to the game and not onto a photo.
local function showControls(shown)
    for i = 0, studio.room.childCount - 1 do
        local part = studio.room:GetChild(i)
        if part.name == "wardrobe" or part:GetComponent("Button") or part:GetComponent("Text") then
            part.sceneObject:SetActive(shown)
        end
    end
end

-- Not while she dissolves. Her new clothes are waited for too, but they may never come.
local function shoot(tries)
    local doll = require "doll"
    if doll.isGone or (doll.isChanging and tries > 0) then
        studio.main:setTimeout(function() shoot(tries - 1) end, 0.1, "studio")
    else
        studio.main:genFullScreenTex()
    end
end

local function onPhoto()
    if not studio.posing then return end
    studio.posing = false
    showControls(true)
    studio.room.sceneObject:SetActive(false)
    studio.usualRate, Application.targetFrameRate = Application.targetFrameRate, 60 -- paint keeps up with the finger
    studio.screen, studio.buttons = make("studio", studio.room.parent), {}
    studio.editor = studio.screen:GetComponent("PhotographManager")
    studio.size, studio.scale = Vector2(Screen.width, Screen.height), screenScale()
    studio.screen:Find("picture").sizeDelta = studio.size / studio.scale
    listen(studio.get("picture", "EventTrigger"))
    studio.use(require("studio.painting"), studio.main:getSpecialScreenTex())
end

function studio.close()
    Application.targetFrameRate = studio.usualRate
    studio.main:destoryScreenTex()
    SceneObject.Destroy(studio.screen.sceneObject)
    studio.screen, studio.editor = nil, nil
    studio.room.sceneObject:SetActive(true)
end

function studio.start(room, main)
    studio.room, studio.main = room, main
    main:addEventListener("getScreenShotBackEvent", onPhoto, "studio")
    room:Find("photo"):GetComponent("Button").onClick:AddListener(function()
        studio.posing = true
        showControls(false)
        shoot(50)
    end)
end

return studio
