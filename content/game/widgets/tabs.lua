-- Containers of a few things: tabs, a menu, an accordion, a carousel and pages.

local items = require "items"

-- Tabs and menu items are children in the template. The script names them, and says what a click does.
local function label(container, labels, onClick)
    for i, text in ipairs(labels) do
        local item = container:findItemByDataID(i - 1)
        item:setValue(text)
        item:addEventListener("onClickEvent", function() onClick(i - 1, text) end)
    end
end

local Card = {}
function Card:show(entry) self.item.transform:Find("Label"):GetComponent("Text").text = entry end

return function(page)
    local bar, pager = page.get("bar", "DorvoHTabbar"), page.get("pager", "PageView")
    bar.selectColor = Color(1, 1, 1)
    label(bar, { "Spring", "Summer", "Winter" }, function(index) pager:pageTo(index) end)
    pager.OnPageChanged = function(index) bar.selectedIndex = index end
    pager:pageTo(0)

    label(page.get("menu", "DorvoMenu"), { "Wear", "Give away", "Dye", "Sell" }, function(_, text) page.say(text) end)

    local accordion = page.get("accordion", "DorvoAccordion")
    accordion:setLabels("Hats,Dresses,Shoes")
    accordion:addEventListener("accordionEvent", function(event) page.say("Cell " .. event.data .. " is open") end)

    local carousel = page.get("carousel", "DorvoHBoxScaleScroll")
    local cards = { "Beret", "Bow", "Crown", "Gown", "Qipao", "Sailor", "Boots", "Flats", "Straw", "Bob" }
    items.show(carousel, Card, cards)
    carousel:addDragView()  -- its cards take no clicks, so it hears the drags that turn its pages itself
    carousel:addEventListener("onGridPageMoveEndEvent", function(event) page.say(cards[event.data + 3]) end)
end
