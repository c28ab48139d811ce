-- Each tween, motion and effect beside its name:  ./run --scripts content/samples/effects
-- The tweens are made here. The effects of the middle rows need no script: see resources/samples/effects.template.
-- The last rows look at one stage, resources/samples/effects/stage.template, each cell through a camera of its own.

local sheet, stage

local function target(cell)
    return sheet.transform:Find(cell .. "/it").sceneObject
end

-- A tween of two seconds on the object in a cell.
local function tween(class, cell, settings)
    local made = class.New(target(cell), settings.duration or 2)
    for name, value in pairs(settings) do
        made[name] = value
    end
    return made
end

local function makeTweens()
    local path = target("AnimPath").transform.parent
    local queue = DorvoAnimTweenQueue.New(target("AnimQueue"), 0)
    queue:Append(tween(DorvoAnimTweenMove, "AnimQueue", {duration = 0.6, fromPoss = "-40,0,0", toPoss = "40,0,0"}))
    queue:AppendInterval(0.2)
    queue:Append(tween(DorvoAnimTweenScale, "AnimQueue", {duration = 0.6, fromPoss = "1,1,1", toPoss = "0.4,0.4,1"}))

    local bow = target("AnimBezier2D").transform.parent
    return {
        tween(DorvoTweenMove, "Move", {fromPoss = "-40,0,0", toPoss = "40,0,0", methodType = 3}),
        tween(DorvoTweenMove, "Entrance", {fromAnchor = true, offsetY = 40}),
        tween(DorvoTweenRectTransform, "RectTransform", {fromPoss = "40,30,0", toPoss = "-40,0,0", methodType = 2}),
        tween(DorvoTweenBezier2D, "Bezier2D", {fromPoss = "-40,0,0", toPoss = "40,0,0", ctrlPos = Vector3(0, 80, 0)}),
        tween(DorvoTweenScale, "Scale", {fromPoss = "0.2,0.2,1", toPoss = "1.3,1.3,1", methodType = 4}),
        tween(DorvoTweenRotation, "Rotation", {toPoss = "0,0,-360"}),
        tween(DorvoTweenAlpha, "Alpha", {fromPoss = "1,0,0", toPoss = "0,0,0"}),
        tween(DorvoTweenWidth, "Width", {fromPoss = "56,0,0", toPoss = "136,0,0"}),
        tween(DorvoTweenHeight, "Height", {fromPoss = "56,0,0", toPoss = "10,0,0"}),
        tween(DorvoTweenFillAmount, "FillAmount", {toPoss = "1,0,0"}),
        tween(DorvoTweenTextNumber, "TextNumber", {toPoss = "100,0,0", endStr = " %"}),
        tween(DorvoTweenNumber, "Number", {toPoss = "6000,0,0"}),
        tween(DorvoAnimTweenMove, "AnimMove", {fromPoss = "0,40,0", easeType = Ease.OutBounce}),
        tween(DorvoAnimTweenScale, "AnimScale", {toPoss = "1.2,1.2,1", easeType = Ease.OutElastic}),
        tween(DorvoAnimTweenRotation, "AnimRotation", {toPoss = "0,0,720"}),
        tween(DorvoAnimTweenShake, "AnimShake", {toPoss = "20,20,0", vibrato = 10, randomness = 90, fadeOut = true}),
        tween(DorvoAnimTweenText, "AnimText", {textStr = "Hello, <color=#e0508c>you</color>!", richText = true}),
        tween(DorvoAnimTweenPath, "AnimPath", {isClosedPath = true, waypoints = {
            path:TransformPoint(Vector3(40, 30, 0)), path:TransformPoint(Vector3(-40, 30, 0))}}),
        queue,
        tween(DorvoAnimTweenBezier2D, "AnimBezier2D", {p0 = bow:TransformPoint(Vector3(-40, 0, 0)),
            p1 = bow:TransformPoint(Vector3(0, 30, 0)), p2 = bow:TransformPoint(Vector3(40, 0, 0))}),
        tween(DorvoTweenProp, "Prop", {}),
        tween(DorvoTweenRotation, "Trail", {toPoss = "0,0,720", duration = 3}),
    }
end

local function onStage(cell, class)
    return stage.transform:Find(cell).sceneObject:GetComponent(class)
end

local function setUpCameras()
    for i = 0, stage.transform.childCount - 1 do
        local object = stage.transform:GetChild(i).sceneObject
        local camera = object:GetComponent("Camera")
        if camera then
            camera.cullingMask, camera.backgroundColor = 2 ^ 23, Color(0.2, 0.13, 0.3, 1)
            camera.targetTexture = RenderTexture.New(104, 64, 24)
            target(object.name):GetComponent("RawImage").texture = camera.targetTexture
        end
    end
    local bloom = onStage("Bloom", "Bloom").filter
    bloom.luminanceThreshold, bloom.bloomTint = 0.55, Color(1, 1, 1)
    local lens = onStage("DepthOfField", "DepthOfField").filter
    lens.Depth, lens.Range = 6, 2.5
    local grading = onStage("ColorGrading", "PostProcessingEffect"):GetColorGradingFilter()
    grading.Shadows, grading.Hilights = Color(0, 0.8, 1, 0.55), Color(1, 0.7, 0, 0.55)
end

-- A curve player shows the moment that it is told.
local function makeCurvePlayers()
    local model, camera = target("ModelCurve"):GetComponent("ModelCurve"), onStage("CameraCurve", "CameraCurve")
    model:setModelClipData(0, 3)
    model:setModelCurveData(0, "0,-40,0,0,0;1.5,40,0,0,0;3,-40,0,0,0")
    camera:setVYClipData(0, 1.5) -- it pans,
    camera:setVYCurveData(4, "0,-20,0,0,0;1.5,20,0,0,0")
    camera:setVYClipData(1.5, 3) -- and after a cut it moves in
    camera:setVYCurveData(2, "1.5,-3,0,0,0;3,3,0,0,0")
    return model, camera
end

local function playMotion()
    local motion, request = target("Motion"):GetComponent("DorvoMotion"), ResTempData.New()
    request.url, request.atlas, request.scene = "samples/effects/bloomatlas", "bloomatlas", "ui"
    motion:loadFromChat(request)
    motion:play()
end

function GameMain.Start(main)
    main:unloadSelectServerScene()
    main:hideUILoadingLogin()
    main.gameuiPanel:hide()
    DorvoLuaIO.enabledDebug(false) -- the overlay would cover the first cell
    local template = Resources.Load("samples/effects", "SceneObject")
    sheet = SceneObject.Instantiate(template, main.uiroot.sceneContainer.transform)
    stage = SceneObject.Instantiate(Resources.Load("samples/effects/stage", "SceneObject"))
    setUpCameras()
    playMotion()
    target("ShaderScroll"):GetComponent("SpriteRenderer").sharedMaterial:GetTexture("_MainTex2").wrapMode =
        TextureWrapMode.Repeat
    target("UVAnim"):GetComponent("SpriteRenderer").sprite.texture.wrapMode = TextureWrapMode.Repeat
    target("Billboard"):GetComponent("HEffectBillboard").lookedCamera = DorvoCore.uiCamera
    local shake = target("Shake"):AddComponent("DorvoTweenShake")
    local bar = target("BarValue"):GetComponent("DorvoProgressBar")
    local model, camera = makeCurvePlayers()
    local tweens, began = nil, Time.time
    main:addFrameListener(function()
        model:play(Time.time - began)
        camera:play(Time.time - began)
    end, "effects")

    local function playAll()
        tweens, began = tweens or makeTweens(), Time.time
        sheet:SetActive(false) -- the effects begin again when they are shown again
        sheet:SetActive(true)
        for _, one in ipairs(tweens) do
            one:play()
        end
        bar.value = 0
        bar:tweenToVal(1, 2)
        shake:play(8 * sheet.transform.lossyScale.x, 2)
    end
    main:setTimeout(playAll, 0.1) -- once the cells are laid out
    main:setInterval(playAll, 3)
end
