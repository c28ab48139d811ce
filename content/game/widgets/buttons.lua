-- Buttons shrink under the finger, and are gray while they are disabled.

return function(page)
    local count, taps = page.get("count", "DorvoButton"), 0
    count:addEventListener("onClickEvent", function()
        taps = taps + 1
        count.label = "Taps: " .. taps
    end)
    page.onClick("lock", function(event)
        count:setEnabled(not count:isEnable())
        event.target.label = count:isEnable() and "Disable it" or "Enable it"
    end)

    -- A button notices presses only while somebody listens to its clicks or presses.
    local hold, frames = page.get("hold", "DorvoButton"), 0
    hold.continueMouseDownBool = true
    hold:addEventListener("onMouseDownEvent", function() page.say("Keep holding…") end)
    hold:addEventListener("continueMouseDownEvent", function()
        frames = frames + 1
        page.get("held", "DorvoText").text = tostring(frames)
    end)

    -- The path of an atlas, a dot, and the name of a sprite.
    local icon = page.get("icon", "DorvoButton")
    icon.source = "samples/widgets/iconsatlas.star"
    page.onClick("icon", function() icon.source = "samples/widgets/iconsatlas.gem" end)

    -- The pair swaps its two buttons by itself.
    page.onClick("music/btn1", function() page.say("The music is off") end)
    page.onClick("music/btn2", function() page.say("The music is on") end)
end
