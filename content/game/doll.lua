-- The doll: a model on a stage of her own, whose camera draws her into a picture in the room. She breathes and blinks,
-- turns under the finger, and waves when she is touched.

local assets, wardrobe = require "assets", require "wardrobe"
local doll = {}

doll.needs = {
    templates = { "dressup/girl/stage" },
    pictures = { "dressup/girl/awake", "dressup/girl/blinking", "dressup/girl/laughing",
                 "dressup/makeup/heart", "dressup/makeup/star", "dressup/makeup/dot" },
}

local words = { "你好！\nHello!", "好看吗？\nDo you like it?", "真漂亮！\nSo pretty!", "嘻嘻 ♪\nHee hee" }

function doll.start(room, main)
    doll.stage = SceneObject.Instantiate(assets.get("dressup/girl/stage"))
    DorvoUITools.setAllChildLayer(doll.stage, 1) -- what windows show: the battle camera doesn't see it
    local stage = doll.stage.transform
    local girl = stage:Find("holder/girl")
    doll.body = girl:Find("body")
    doll.look = girl:Find("body/CombinedMesh"):GetComponent("DorvoRoleMaterial")
    doll.bubble = room:Find("bubble")
    doll.main = main

    -- Twice as fine as it is shown, which makes her outline smooth.
    local picture = room:Find("doll")
    local film = RenderTexture.New(picture.sizeDelta.x * 2, picture.sizeDelta.y * 2, 24)
    stage:Find("camera"):GetComponent("Camera").targetTexture = film
    picture:GetComponent("RawImage").texture = film

    doll.dress()
    doll.info = girl:GetComponent("ModelInfoEditor")
    doll.info.LightTransform = stage:Find("light")
    doll.info.bEnableRoleShadow = true
    picture:GetComponent("DorvoModelRotation"):setRotObj(girl.sceneObject)

    DorvoLuaIO.listenerAppEvent("clothesChanged", doll.dress, "doll")
    DorvoLuaIO.listenerAppEvent("ModelClientEvent", doll.greet, "doll")

    -- Timers say who they belong to, so that a screen can end all of its own at once.
    main:setInterval(doll.blink, 3.5, "doll")
    main:addFrameListener(function() doll.stage:SetActive(room.sceneObject.activeSelf) end, "doll") -- unseen, she rests
    main:setTimeout(doll.makeUp, 0.05, "doll") -- stickers hold only from her first frame on
end

--- All that she wears becomes one mesh. The face comes first: make-up goes onto the first material.
function doll.dress()
    local parts = { wardrobe.model("girl", "face", doll.dress), wardrobe.model("girl", "limbs", doll.dress) }
    for _, kind in ipairs { "dress", "hair", "hat", "shoes" } do
        local id = wardrobe.worn(kind)
        if id ~= "none" then parts[#parts + 1] = wardrobe.model(kind, id, doll.dress) end
    end
    doll.isChanging = true
    for _, part in ipairs(parts) do
        if not part then return end -- she stays as she is until all are there
    end
    doll.isChanging = false
    SkinnedMeshCombiner.Combine(doll.body.sceneObject, parts)
    doll.look:resetEffect(true) -- now she has materials of her own
    doll.makeUp()
end

function doll.makeUp()
    for _, style in ipairs(wardrobe.pieces.makeup) do
        if style.id == wardrobe.worn("makeup") and style.lips then
            local paint = doll.body:Find("makeup"):GetComponent("TextureDiyManager")
            paint.material = nil -- it has to collect them anew
            paint:initMaterial()
            for region, color in ipairs { style.lips, style.cheeks, style.lids } do
                paint:setBaseDiyColor(region, color)
            end
            paint:setDecalTex(2, assets.get("dressup/makeup/" .. style.id))
            paint:setDecalColor(2, style.sticker)
            paint:setDecalUVScale(2, 6)
        end
    end
end

--- Shows another picture of her face for a while.
local function makeFace(mood, seconds, after)
    local function show(name)
        local face = doll.look:GetComponent("Renderer").sharedMaterial
        if face then face.mainTexture = assets.get("dressup/girl/" .. name) end
    end
    show(mood)
    doll.main:clearSetTimeout(doll.mood or 0)
    doll.mood = doll.main:setTimeout(function()
        doll.mood = nil
        show("awake")
        if after then after() end
    end, seconds, "doll")
end

function doll.blink()
    if not doll.mood then makeFace("blinking", 0.12) end
end

function doll.greet()
    local animator = doll.body:GetComponent("Animator")
    animator:CrossFade("show", 0.2)
    doll.bubble:Find("text"):GetComponent("Text").text = words[Random.Whole(1, #words + 1)]
    doll.bubble.sceneObject:SetActive(true)
    makeFace("laughing", 1.8, function()
        animator:CrossFade("idle", 0.3)
        doll.bubble.sceneObject:SetActive(false)
    end)
end

--- She dissolves, and is back after `meanwhile`.
function doll.vanish(meanwhile)
    if doll.isGone then return end
    doll.isGone, doll.info.bEnableRoleShadow = true, false
    doll.look:playDissolved()
    doll.main:setTimeout(function()
        doll.isGone, doll.info.bEnableRoleShadow = false, true
        meanwhile()
        doll.look.effectID = 0
        doll.look:resetEffect(false)
    end, 1.2, "doll")
end

return doll
