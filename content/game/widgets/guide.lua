-- A tutorial: the mask takes every tap but those on its target.

local steps = { "first", "second", "third" }

return function(page)
    local mask = page.get("mask", "HighlightMask")
    local function leadTo(step)
        mask.sceneObject:SetActive(step ~= nil)
        mask:SetTarget(step and page.root:Find(step))
        if not step then page.say("Well done!") end
    end

    page.onClick("start", function() leadTo(steps[1]) end)
    for i, step in ipairs(steps) do
        page.onClick(step, function()
            if mask.sceneObject.activeSelf then leadTo(steps[i + 1]) end
        end)
    end
end
