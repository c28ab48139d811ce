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

--- The picture of a piece; none for "none".
function wardrobe.picture(kind, id, class)
    if id == "none" then return nil end
    return Resources.Load("dressup/" .. kind .. "/" .. id, class)
end

return wardrobe
