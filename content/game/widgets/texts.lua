-- Labels. A new text shows with the next frame, so many changes cost one layout.

return function(page)
    page.get("plain", "DorvoText").text = "Good morning! 早上好！"
    page.get("rich", "DorvoText").text = "A <color=#e3598a>rose</color> gown, <b>new</b> and <size=40>rare</size>"

    local link = page.get("link", "DorvoText")
    link:setLinkColor(50, 130, 210)
    link.text = "<a href=player_7>Mei</a> has found the <a href=item_12>Crown of Dawn</a>."
    link:addEventListener("onTextLinkEvent", function(event) page.say("The link leads to " .. event.data) end)

    -- The typewriter has its own markup, in brackets, and takes the seconds for each character.
    local story = page.get("story", "DorvoText")
    local function tell() story:playDirect("Once upon a time a [e3598a]little cat[-] lived in a wardrobe.", 0.05) end
    page.onClick("again", tell)
    page.onClick("skip", function() story:stop() end)
    tell()
end
