-- A scene in 3D, in which the girl walks to where one taps:  ./run --scripts content/samples/town
--
-- The town is resources/samples/town/town.template. Whoever changes it makes the ground that she walks on anew, in that
-- folder:  make_graph town.template ground.bytes 0.35

-- For the developers' overlay: how many megabytes the scripts take.
LuaToolUtils = {getMem = function() return math.ceil(collectgarbage("count") / 1024) end}

local assets = require "assets" -- the same file as in content/game
local town = {}

local battleCamera = 1 -- the type of camera that rays come from
local girlsLayer = 1
local clothes = {
    "dressup/girl/face_model", "dressup/girl/limbs_model", "dressup/dress/sun_model",
    "dressup/hair/tails_model", "dressup/hat/straw_model", "dressup/shoes/flats_model",
}
local needs = {{templates = {"samples/town/town"}, texts = {"samples/town/ground"}}, {templates = clothes}}

local function dress(girl)
    local parts = {}
    for i, path in ipairs(clothes) do
        parts[i] = assets.get(path):GetComponent("ModelInfoEditor").meshData
    end
    SkinnedMeshCombiner.Combine(girl:Find("body").sceneObject, parts)
    girl:Find("body/CombinedMesh"):GetComponent("DorvoRoleMaterial"):resetEffect(true)
    girl:GetComponent("ModelInfoEditor").bEnableRoleShadow = true
end

-- The battle camera is the one for 3D scenes. It is switched off until a scene wants it, and clears nothing: where the
-- town ends, its sky goes on.
local function watch(target)
    local camera = DorvoCore.battleMiddleCam
    camera.enabled, camera.fieldOfView = true, 50
    local follow = camera:GetComponent("SmoothCamera") or camera.sceneObject:AddComponent("SmoothCamera")
    follow.distance, follow.height, follow.targetLookAtOffset = 9, 7.5, Vector3(0, 1, 0)
    camera.transform.position = target.position + Vector3(0, follow.height, -follow.distance)
    follow:setTarget(target)
end

function town.enter(main)
    town.root = SceneObject.Instantiate(assets.get("samples/town/town"))
    local role = town.root.transform:Find("role")
    local holder, girl = role:Find("holder"), role:Find("holder/girl")
    town.control = role:GetComponent("DorvoPathFollowControl")
    town.animator = girl:Find("body"):GetComponent("Animator")
    dress(girl)
    watch(holder)

    -- The role turns where it goes, and she with it. Her holder doesn't: her shadow and the camera go by it.
    role.eulerAngles = Vector3(0, 180, 0)
    town.turning = main:addFrameListener(function()
        holder.eulerAngles = Vector3.zero
        girl.eulerAngles = role.eulerAngles + Vector3(0, 180, 0) -- her model looks along -z
    end, "town")

    -- The proxy and the control take orders only after their start, which is in the next frame.
    town.starting = main:setTimeout(function()
        town.root:GetComponent("DorvoPathProxy"):addRraphData(assets.get("samples/town/ground").bytes)
        town.control:setMaxSpeed(2.5)
    end, 0.01, "town")
    town.control:addEventListener("onCompleteEvent", function() town.move("idle") end)
end

function town.leave(main)
    main:removeFrameListener(town.turning)
    main:clearSetTimeout(town.starting)
    SceneObject.Destroy(town.root)
    DorvoCore.battleMiddleCam.enabled = false
end

function town.move(state)
    if town.animator:GetCurrentStateName(0) ~= state then town.animator:CrossFade(state, 0.2) end
end

-- To a point that she can't reach, such as a roof, she walks as near as she can.
function town.walkTo(point)
    town.control:moveToPos(point)
    town.move("walk")
end

function GameMain.Start(main)
    assets.fetch(needs, function()
        main:unloadSelectServerScene()
        main:hideUILoadingLogin()
        main.gameuiPanel:hide()
        town.enter(main)
        DorvoLuaIO.listenerAppEvent("stageLeftMouseDownEvent", function()
            local hit = main:cameraRaycastHit2(battleCamera, girlsLayer) -- all layers but hers
            if hit.transform then town.walkTo(hit.point) end
        end, "town")
    end)
end

GameMain.town = town -- for the scripts that come after
