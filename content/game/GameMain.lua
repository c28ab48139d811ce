-- The game begins here: the framework calls `GameMain.Start` once, when everything is in place. `main` is the main
-- component, which also has the timers and the app's events.

-- The developers' overlay, in the top left corner, asks how many megabytes the scripts take.
LuaToolUtils = {getMem = function() return math.ceil(collectgarbage("count") / 1024) end}

local function openRoom(main)
    -- A template is a piece of a screen: content/resources/dressup/dressingroom.template. Its root gives its own size,
    -- 640 by 1136: the container only marks the middle of the screen.
    local room = require("assets").copy("dressup/dressingroom", main.uiroot.sceneContainer.transform)

    -- Each file looks after one part of the room and knows nothing of the others.
    require("doll").start(room, main)
    require("cards").start(room)
    require("cat").start(room)
    require("studio.studio").start(room, main)
    room:Find("surprise"):GetComponent("Button").onClick:AddListener(function()
        require("doll").vanish(require("wardrobe").surprise)
    end)
    room:Find("widgets"):GetComponent("Button").onClick:AddListener(function()
        require("widgets.gallery").open(room, main)
    end)

    -- The login picture and the loading screen have been in front until now.
    main:unloadSelectServerScene()
    main:hideUILoadingLogin()
    main.gameuiPanel:hide() -- the floating repair button; `show(false)` brings it back
end

function GameMain.Start(main)
    local needs = {
        { templates = { "dressup/dressingroom" } },
        require("doll").needs, require("cards").needs, require("studio.studio").needs,
    }
    require("assets").fetch(needs, function() openRoom(main) end)
end
