-- The list of cards at the bottom: one for each piece of the chosen kind.

local assets, wardrobe = require "assets", require "wardrobe"
local cards = { needs = { templates = { "dressup/card" } } }

local plain, chosen = Color(1, 1, 1), Color(1, 0.84, 0.9)

function cards.start(room)
    cards.list = room:Find("wardrobe/list/content")
    cards.kinds = room:Find("wardrobe/kinds")
    for kind in pairs(wardrobe.pieces) do
        cards.kinds:Find(kind):GetComponent("Button").onClick:AddListener(function() cards.show(kind) end)
    end
    cards.show("dress")
    DorvoLuaIO.listenerAppEvent("clothesChanged", cards.mark, "cards")
end

function cards.show(kind)
    for i = cards.list.childCount - 1, 0, -1 do SceneObject.Destroy(cards.list:GetChild(i).sceneObject) end
    cards.kind = kind
    for _, piece in ipairs(wardrobe.pieces[kind]) do
        local card = assets.copy("dressup/card", cards.list).sceneObject
        card.name = piece.id
        card.transform:Find("name"):GetComponent("Text").text = piece.name
        local picture = card.transform:Find("picture")
        picture:GetComponent("RawImage").color = piece.sticker or plain
        wardrobe.show(picture, kind, piece.id)
        card:GetComponent("Button").onClick:AddListener(function() wardrobe.wear(kind, piece.id) end)
    end
    cards.mark()
end

function cards.mark()
    for kind in pairs(wardrobe.pieces) do
        cards.kinds:Find(kind):GetComponent("Image").color = kind == cards.kind and chosen or plain
    end
    for _, piece in ipairs(wardrobe.pieces[cards.kind]) do
        local worn = piece.id == wardrobe.worn(cards.kind)
        cards.list:Find(piece.id):GetComponent("Image").color = worn and chosen or plain
    end
end

return cards
