-- Every widget at work, a page for each family. A page is a script beside this one, and the template of the same name
-- in content/resources/samples/widgets, which gets a place of 580 by 760. The script returns a function, which is
-- given the `page` below each time that it is opened. Leaving a page ends its widgets, and their listeners with them.

local assets = require "assets"
local gallery = {}

local pages = {
    "texts", "buttons", "dialogs", "images", "inputs",
    "choices", "bars", "radar", "joysticks", "guide",
    "tips", "lists", "tabs", "chat", "views",
}
local plain, chosen = Color(1, 1, 1), Color(1, 0.76, 0.85)

local function make(name, parent)
    local made = assets.copy("samples/widgets/" .. name, parent)
    made.sceneObject.name = name
    return made
end

local function newPage(root)
    local page = { root = root, main = gallery.main }
    -- A component of the page, by the path of its object and its class.
    function page.get(path, class) return root:Find(path):GetComponent(class) end
    function page.onClick(path, listener) page.get(path, "DorvoButton"):addEventListener("onClickEvent", listener) end
    -- Writes the line at the bottom of the screen.
    function page.say(text) gallery.screen:Find("status"):GetComponent("DorvoText").text = text end
    return page
end

function gallery.show(name)
    if gallery.page then SceneObject.Destroy(gallery.page.root.sceneObject) end
    for _, other in ipairs(pages) do
        gallery.screen:Find("tabs/" .. other):GetComponent("Image").color = other == name and chosen or plain
    end
    gallery.page = newPage(make(name, gallery.screen:Find("place")))
    gallery.page.say("content/game/widgets/" .. name .. ".lua")
    require("widgets." .. name)(gallery.page)
end

local function replace(room, main)
    if gallery.screen then return end -- tapped twice while it was on its way
    gallery.main, gallery.screen = main, make("gallery", room.parent)
    room.sceneObject:SetActive(false)
    gallery.screen:Find("back"):GetComponent("DorvoButton"):addEventListener("onClickEvent", function()
        SceneObject.Destroy(gallery.screen.sceneObject)
        gallery.screen, gallery.page = nil, nil
        room.sceneObject:SetActive(true)
    end)
    for _, name in ipairs(pages) do
        local tab = make("tab", gallery.screen:Find("tabs")):GetComponent("DorvoButton")
        tab:setName(name)
        tab.label = name:sub(1, 1):upper() .. name:sub(2)
        tab:addEventListener("onClickEvent", function() gallery.show(name) end)
    end
    gallery.show(pages[1])
end

-- In place of the room, until "Back" is tapped.
function gallery.open(room, main)
    local templates = { "samples/widgets/gallery", "samples/widgets/tab", "component/chat/barragePanel" }
    for _, name in ipairs(pages) do templates[#templates + 1] = "samples/widgets/" .. name end
    assets.fetch({ { templates = templates } }, function() replace(room, main) end)
end

return gallery
