-- What there is to wear, and what is worn. Everybody may change that with `wear`; who wants to know listens to the app's
-- event "clothesChanged". So the doll needn't know the cards, nor the cards the doll.

local assets = require "assets"

local wardrobe = {
    -- The resource "dressup/KIND/ID" is the picture of a piece, and "…/ID_model" its model.
    -- tools/make_girl writes both.
    pieces = {
        dress = {
            { id = "sailor", name = "水手服\nSailor" },
            { id = "qipao", name = "旗袍\nQipao" },
            { id = "sun", name = "太阳裙\nSundress" },
            { id = "gown", name = "公主裙\nGown" },
        },
        hair = {
            { id = "tails", name = "双马尾\nTwin tails" },
            { id = "long", name = "长发\nLong" },
            { id = "bob", name = "短发\nBob" },
        },
        hat = {
            { id = "none", name = "不戴\nNone" },
            { id = "bow", name = "蝴蝶结\nBow" },
            { id = "straw", name = "草帽\nStraw hat" },
            { id = "beret", name = "贝雷帽\nBeret" },
            { id = "crown", name = "皇冠\nCrown" },
        },
        shoes = {
            { id = "trainers", name = "运动鞋\nTrainers" },
            { id = "flats", name = "红鞋\nFlats" },
            { id = "boots", name = "靴子\nBoots" },
        },
        -- The picture of a make-up is the sticker on her cheeks.
        makeup = {
            { id = "none", name = "素颜\nNatural" },
            { id = "heart", name = "甜心\nSweetheart", sticker = Color(1, 0.4, 0.55),
              lips = Color(1, 0.5, 0.62), cheeks = Color(1, 0.86, 0.94), lids = Color(1, 0.68, 0.85) },
            { id = "star", name = "星光\nStarlight", sticker = Color(1, 0.8, 0.25),
              lips = Color(0.8, 0.6, 1), cheeks = Color(0.98, 0.9, 1), lids = Color(0.7, 0.66, 1) },
            { id = "dot", name = "娃娃\nDolly", sticker = Color(1, 0.52, 0.48),
              lips = Color(1, 0.36, 0.34), cheeks = Color(1, 0.92, 0.86), lids = Color(1, 0.74, 0.6) },
        },
    },
}

--- What is worn of a kind. Preferences are still there the next time; the first time there are none, and the first piece
--- is worn.
function wardrobe.worn(kind)
    return Preferences.GetString("dressup." .. kind, wardrobe.pieces[kind][1].id)
end

function wardrobe.wear(kind, id)
    if id == wardrobe.worn(kind) then return end
    Preferences.SetString("dressup." .. kind, id)
    DorvoLuaIO.sendAppEvent(DorvoEvent.New("clothesChanged", kind))
end

--- Of every kind what chance gives.
function wardrobe.surprise()
    for _, kind in ipairs { "dress", "hair", "hat", "shoes", "makeup" } do
        local pieces = wardrobe.pieces[kind]
        wardrobe.wear(kind, pieces[Random.Whole(1, #pieces + 1)].id)
    end
end

--- Shows a piece at a place that has a RawImage and a DorvoImage. The widget finds the newest picture, also one that
--- has come with a patch; `Resources.Load` knows only what was installed with the app.
function wardrobe.show(place, kind, id)
    local image, picture = place:GetComponent("DorvoImage"), place:GetComponent("RawImage")
    if not image:haveEventListener("onCompleteEvent") then
        image:addEventListener("onCompleteEvent", function() picture.enabled = picture.texture ~= nil end)
    end
    image.source = id == "none" and "" or "dressup/" .. kind .. "/" .. id
    picture.enabled = picture.texture ~= nil  -- without a picture it would be a white rectangle
end

local models = {} -- by their paths; false while one is on its way

--- The model of a piece, also the newest. While it isn't there yet the answer is false, and `arrived` is called later.
function wardrobe.model(kind, id, arrived)
    local path = "dressup/" .. kind .. "/" .. id .. "_model"
    if models[path] == nil then
        models[path] = false
        assets.fetch({ { templates = { path } } }, function()
            models[path] = nil -- if it has failed, it is asked for again the next time
            models[path] = assets.get(path):GetComponent("ModelInfoEditor").meshData
            arrived()
        end)
    end
    return models[path] or false
end

return wardrobe
