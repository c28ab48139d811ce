-- What there is to wear, and what is worn. Everybody may change that with `wear`; who wants to know listens to the app's
-- event "clothesChanged". So the doll needn't know the cards, nor the cards the doll.

local wardrobe = {
    -- The picture of a piece is the resource "dressup/KIND/ID".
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
    for kind, pieces in pairs(wardrobe.pieces) do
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

return wardrobe
