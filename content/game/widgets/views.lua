-- Views that scroll, zoom or turn over, and two things that move by themselves.

local function scrolling(page)
    local map = page.get("map", "DorvoScrollView")
    map:addEventListener("onChangeEvent", function()
        page.say(("The room is at %.1f, %.1f"):format(map:getScrollPosX(), map:getScrollPosY()))
    end)
    -- Two fingers zoom the photo, up to three times the scale that it begins with.
    page.get("photo", "override_ScrollRect"):setScaleParameter(1)
end

local function texts(page)
    local letter = page.get("letter", "DorvoTextArea")
    letter:playDirect("Dear Mei, the [e3598a]spring ball[-] is tomorrow and I have nothing to wear. " ..
        "Bring the rose gown, the crown and the cat, and come early. The carriage leaves at eight!", 0.02)

    local diary = page.get("diary", "DorvoTextList")
    for day = 1, 12 do diary:appendText("Day " .. day .. ": a new dress") end

    local waiting = page.get("waiting", "DorvoFadeoutText")
    waiting.offsetTimer, waiting.text = 0.3, "Sewing..."
end

return function(page)
    scrolling(page)
    texts(page)

    -- The album counts slides anywhere on the screen. Showing the picture of its number is left to the script.
    local album, picture = page.get("album", "DorvoImgPages"), page.get("album", "RawImage")

    -- A Joystick moves its animator's object in world units, which are not those of the canvas.
    local mover, cat = page.get("lawn", "Joystick"), page.root:Find("lawn/cat")
    local heading, isWalking = 1, false
    mover.speed = 120 * cat.lossyScale.x
    page.onClick("walk", function()
        isWalking = not isWalking
        if isWalking then mover:BeginMove() else mover:EndMove() end
        page.say(isWalking and "The cat walks" or "The cat rests")
    end)

    local timer
    timer = page.main:addFrameListener(function()
        DorvoLuaIO.setTouchEnabled(not album.destroyFromSys) -- slides are reported only on request
        if album.destroyFromSys then return page.main:removeFrameListener(timer) end
        picture.texture = album.textures[album.currSelIndex]
        if cat.anchoredPosition.x * heading > 90 then heading = -heading end
        mover:UpdateDirection(Vector3(heading, 0, 0))
    end, "views")
end
