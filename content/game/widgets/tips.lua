-- Tips are plain widgets: what they say, and when, is the script's.

local treasures = { star = "Buys dresses", heart = "Wins friends", gem = "Buys anything" }

return function(page)
    local tooltip = page.get("tooltip", "DorvoToolTip")
    for name, tip in pairs(treasures) do
        local treasure = page.get(name, "DorvoImage")
        treasure:addEventListener("onMouseDownEvent", function()
            page.get("tooltip/text", "DorvoText").text = tip
            tooltip:setAnchoredPosition(treasure:getAnchoredPosition() + Vector2(60, 100))
            tooltip:show(false)
        end)
        treasure:addEventListener("onMouseUpEvent", function() tooltip:hide() end)
    end

    local float = page.get("float", "DorvoFloatTip")
    local rise = DorvoTweenMove.New(float.sceneObject, 0.8)
    rise:addEventListener("onCompleteEvent", function() float:hide() end)
    page.onClick("earn", function()
        float:forceShow()
        rise.fromPoss, rise.toPoss = "135,-70,0", "135,0,0"
        rise:play()
    end)

    local cell = page.get("cell", "DorvoPopupCell")
    page.onClick("peek", function()
        if cell:isShow() then cell:hide() else cell:show(false) end
    end)
end
