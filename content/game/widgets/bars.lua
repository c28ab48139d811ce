-- Bars for values, and one for pages.

return function(page)
    local progress, percent = page.get("progress", "DorvoProgressBar"), page.get("percent", "DorvoText")
    progress:addEventListener("onChangeEvent", function(event) percent.text = math.floor(event.data) .. " %" end)
    progress:addEventListener("onCompleteEvent", function() page.say("Loaded") end)
    progress.value = 35
    page.onClick("load", function()
        progress.value = 0
        progress:tweenToVal(100, 1.5)
    end)

    local volume = page.get("volume", "DorvoProgressBar")
    volume.value = 60
    volume:addEventListener("onChangeEvent", function(event) page.say("Volume " .. math.floor(event.data + 0.5)) end)

    -- Each page comes as a list, which counts from 0.
    local pages = page.get("pages", "DorvoPageBar")
    pages:addEventListener("onChangeEvent", function(event)
        local names = {}
        for i = 0, event.data.Count - 1 do names[i + 1] = event.data[i] end
        page.get("items", "DorvoText").text = table.concat(names, " · ")
    end)
    pages:setDataProviderLua { "Beret", "Bow", "Crown", "Gown", "Qipao", "Sailor", "Boots", "Flats" }
end
