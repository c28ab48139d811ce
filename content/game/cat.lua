-- A cat that can be dragged through the room, and is found where it was left.

local cat = {}

function cat.start(room)
    cat.place = room:Find("cat")
    cat.place.anchoredPosition = Vector2(Preferences.GetInt("dressup.catX", -200), Preferences.GetInt("dressup.catY", -190))

    local trigger = cat.place.sceneObject:AddComponent("EventTrigger")
    trigger:AddListener(EventTriggerType.BeginDrag, cat.lift)
    trigger:AddListener(EventTriggerType.Drag, cat.follow)
    trigger:AddListener(EventTriggerType.EndDrag, cat.stay)
end

function cat.lift()
    cat.liftedAt = cat.place.anchoredPosition
end

function cat.follow(event)
    -- The finger moves in pixels of the screen, the cat in those of the design, which the canvas scales.
    local scale = cat.place:GetComponent("Image").canvas.scaleFactor
    -- Its whole way counts, not its last step: so she is under it again when it comes back from beyond the wall.
    local position = cat.liftedAt + (event.position - event.pressPosition) / scale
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
