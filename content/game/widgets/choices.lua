-- Check boxes tell only what the player does: `box.selected = true` sends nothing.

return function(page)
    for _, name in ipairs { "hat", "gloves" } do
        local box = page.get(name, "DorvoCheckBox")
        box:addEventListener("onChangeEvent", function(event)
            page.say(box.label .. (event.data and " on" or " off"))
        end)
    end

    -- The target of a group's event is the chosen box.
    page.get("size", "DorvoCheckGroup"):addEventListener("onChangeEvent", function(event)
        page.say("Size: " .. event.target.label)
    end)

    -- It counts from 1.
    local season = page.get("season", "DorvoComboBox")
    season:setDataProviderLua("Spring|Summer|Autumn|Winter")
    season.selectedIndex = 2
    season:addEventListener("onChangeEvent", function(event)
        page.say("Season " .. event.data .. ": " .. season.value)
    end)
end
