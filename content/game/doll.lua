-- The doll: pictures of one size that lie on top of each other. She blinks, and says something when she is touched.

local wardrobe = require "wardrobe"
local doll = {}

local words = { "你好！\nHello!", "好看吗？\nDo you like it?", "真漂亮！\nSo pretty!", "嘻嘻 ♪\nHee hee" }

function doll.start(room, main)
    doll.layers = room:Find("doll")
    doll.eyes = room:Find("doll/eyes"):GetComponent("Image")
    doll.bubble = room:Find("bubble")
    doll.main = main

    for kind in pairs(wardrobe.pieces) do doll.dress(kind) end
    DorvoLuaIO.listenerAppEvent("clothesChanged", function(event) doll.dress(event.data) end, "doll")

    -- Timers say who they belong to, so that a screen can end all of its own at once.
    main:setInterval(doll.blink, 3.5, "doll")

    -- Buttons have `onClick`. Any other object tells of its touches through a trigger.
    local trigger = doll.layers.sceneObject:AddComponent("EventTrigger")
    trigger:AddListener(EventTriggerType.PointerClick, doll.speak)
end

function doll.dress(kind)
    wardrobe.show(doll.layers:Find(kind), kind, wardrobe.worn(kind))
end

function doll.blink()
    doll.eyes.sprite = Resources.Load("dressup/doll/eyes_shut", "Sprite")
    doll.main:setTimeout(function() doll.eyes.sprite = Resources.Load("dressup/doll/eyes_open", "Sprite") end, 0.12, "doll")
end

function doll.speak()
    doll.bubble:Find("text"):GetComponent("Text").text = words[Random.Whole(1, #words + 1)]
    doll.bubble.sceneObject:SetActive(true)
    doll.main:clearSetTimeout(doll.silence or 0)
    doll.silence = doll.main:setTimeout(function() doll.bubble.sceneObject:SetActive(false) end, 2, "doll")
end

return doll
