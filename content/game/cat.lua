-- A cat that can be dragged through the room, and is found where it was left.

local cat = {}

function cat.start(room)
    cat.place = room:Find("cat")
    cat.place.anchoredPosition = Vector2(Preferences.GetInt("dressup.catX", -200), Preferences.GetInt("dressup.catY", -190))

    local trigger = cat.place.sceneObject:AddComponent("EventTrigger")
    trigger:AddListener(EventTriggerType.Drag, cat.follow)
    trigger:AddListener(EventTriggerType.EndDrag, cat.stay)
end

function cat.follow(event)
    -- The finger moves in pixels of the screen, the cat in those of the design, which the canvas scales.
    local scale = cat.place:GetComponent("Image").canvas.scaleFactor
    local position = cat.place.anchoredPosition + event.delta / scale
    -- She stays in the room: behind the wardrobe nobody would find her again.
    position.x = math.max(-260, math.min(260, position.x))
    position.y = math.max(-210, math.min(480, position.y))
    cat.place.anchoredPosition = position
end

function cat.stay()
    local position = cat.place.anchoredPosition
    Preferences.SetInt("dressup.catX", math.floor(position.x))
    Preferences.SetInt("dressup.catY", math.floor(position.y))
end

return cat
