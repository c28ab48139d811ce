-- Lists of any length: only the items in view exist, and they are filled again as they scroll.

local items = require "items"
local plain, chosen = Color(1, 1, 1), Color(1, 0.76, 0.85)

local function numbered(word, count)
    local entries = {}
    for i = 1, count do entries[i] = word .. i end
    return entries
end

-- Items that show a text. Each stands for many entries in turn, so it asks each time whether it is the chosen one.
local function itemsOf(container, onClick)
    local Item = {}
    function Item:start()
        self.label = self.item.transform:Find("Label"):GetComponent("Text")
        self.back = self.item.transform:Find("Back"):GetComponent("Image")
        self.item:addEventListener("onClickEvent", function() onClick(self.item.dataID) end)
    end
    function Item:show(entry, index)
        self.label.text = entry
        self:setSelected(index == container.selectedIndex)
    end
    function Item:setSelected(selected) self.back.color = selected and chosen or plain end
    return Item
end

return function(page)
    local function selectable(container, entries)
        items.show(container, itemsOf(container, function(index) container.selectedIndex = index end), entries)
        container:addEventListener("onChangeEvent", function(event) page.say(entries[event.data + 1]) end)
    end
    local list = page.get("list", "DorvoVBoxScroll")
    selectable(list, numbered("好友 Friend ", 10000))
    selectable(page.get("grid", "DorvoGridScroll"), numbered("", 5000))
    page.onClick("last", function() list.selectedIndex = 9999 end)

    -- A tap opens a row or closes it. The table asks for more letters when the player nears its end.
    local mail = page.get("table", "DorvoTableScroll")
    local words = page.get("table/letter/Label", "Text")
    local function toggle(row)
        words.text = "Letter " .. (row + 1) .. " says: see you at the ball!"
        mail:setInfo(row, mail.selectRow == row and mail.addHeight > 0 and 0 or 112, 1)
    end
    items.show(mail, itemsOf(mail, toggle), numbered("信 Letter ", 30))
    mail:addEventListener("boxQueryNewDataEvent", function() page.say("The table asks for more letters") end)
end
