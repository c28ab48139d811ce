-- Templates and pictures, the way a real game must get them: through a loader, which finds the newest, also one that
-- has come with a patch. (`Resources.Load` answers at once, but knows only what was installed with the app.) A screen
-- fetches what it needs before it opens, and from then on has it at hand. Paths are those below content/resources.

local assets = {}

local types = { templates = 1, pictures = 2, texts = 5 } -- as requests name them; a text may be any file
local atHand = {} -- by their paths

local function load(path, type, ended)
    if atHand[path] then return ended() end
    local request, loader = ResTempData.New(), DorvoAssetLoader.New()
    request.url, request.assetId, request.type = path, path:match("[^/]*$"), type
    request.scene = "assets"
    request.userResourcesLoad = true -- the app's own, unless there is a newer one
    request.notInstantiate = true -- the template itself, not a copy of it
    loader:addEventListener("onCompleteEvent", function(event)
        atHand[path] = event.data
        ended()
    end)
    loader:addEventListener("onErrorEvent", ended)
    loader:load(request)
end

--- `needs` is a list of tables like { templates = {…}, pictures = {…}, texts = {…} }. Calls `arrived` when all has come
--- or failed.
function assets.fetch(needs, arrived)
    DorvoLuaIO.registerScene("assets", false) -- it owns what is loaded, here for as long as the game runs
    local open = 1
    local function ended()
        open = open - 1
        if open == 0 then arrived() end
    end
    for _, need in ipairs(needs) do
        for kind, paths in pairs(need) do
            open = open + #paths
            for _, path in ipairs(paths) do load(path, types[kind], ended) end
        end
    end
    ended()
end

function assets.get(path) return atHand[path] or error(path .. " has not been fetched", 2) end

--- What is on the screen is a copy of a template, so the same one can be shown many times. Answers its transform.
function assets.copy(path, parent) return SceneObject.Instantiate(assets.get(path), parent).transform end

return assets
