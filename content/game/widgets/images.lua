-- A DorvoImage beside an Image shows sprites of atlases; beside a RawImage it shows textures.

return function(page)
    for _, name in ipairs { "star", "heart", "gem" } do
        page.get(name, "DorvoImage").source = "samples/widgets/iconsatlas." .. name
    end
    -- A new sprite brings back the colours, so gray is for after the load. This one has its sprite from the template.
    page.get("gray", "DorvoImage"):toGray(true)

    -- A path or a web address. `downloadImg(address, file)` would keep a copy on the phone.
    local cat = page.get("cat", "DorvoImage")
    cat:addEventListener("onCompleteEvent", function() cat:setNativeSize() end)
    cat.source = "dressup/cat"

    page.get("code", "DorvoImage"):createQRcode("https://example.com/invite/7", 200, 200)

    local ring = page.get("ring", "DorvoImage")
    ring:addEventListener("onClickEvent", function() ring:playFillAmount(0, 1, 1) end)
    ring:addEventListener("onFillAmountEndEvent", function() page.say("The ring is full") end)

    -- spinner0 to spinner11, one in each frame.
    page.get("spinner", "DorvoImageFrame").source = "samples/widgets/spinner"

    local liked = page.get("liked", "DorvoToggleAssImage")
    liked:addEventListener("onClickEvent", function() liked:setToggle(not liked.toggle) end)
end
