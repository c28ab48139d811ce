-- A stick tells the whole app of its drags. The dial beside it needs no script at all.

local reach, speed = 56, 6 -- of the knob, and of the cat in a frame

return function(page)
    local stick = page.get("stick", "FixedJoystickHandler")
    local knob, cat = page.root:Find("stick/knob"), page.root:Find("lawn/cat")
    local direction = Vector2(0, 0)
    local function lean(way)
        direction = way / math.max(way.magnitude, reach)
        knob.anchoredPosition = direction * reach
    end

    -- Placed through the stick, these listeners end with it.
    stick:listenerAppEvent("Joystick_OnDrag", function(event)
        local finger = event.data
        lean((finger.position - finger.pressPosition) / knob:GetComponent("Image").canvas.scaleFactor)
    end)
    stick:listenerAppEvent("Joystick_OnEndDrag", function() lean(Vector2(0, 0)) end)

    -- A script's timer doesn't: it has to be removed.
    local timer
    timer = page.main:addFrameListener(function()
        if stick.destroyFromSys then return page.main:removeFrameListener(timer) end
        local place = cat.anchoredPosition + direction * speed
        cat.anchoredPosition = Vector2(math.max(-195, math.min(195, place.x)), math.max(-60, math.min(60, place.y)))
    end, "joysticks")
end
