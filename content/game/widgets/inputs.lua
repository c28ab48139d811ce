-- What players write is cleaned before a script hears of it.

return function(page)
    local name = page.get("name", "DorvoInput")
    name.defaultText, name.maxChar = "Your name", 12
    name:addEventListener("onChangeEvent", function() page.say("Hello, " .. name.text) end)

    local password = page.get("password", "DorvoInput")
    password.defaultText, password.isPassword = "Your password", true

    local age = page.get("age", "DorvoInput")
    age.defaultText = "Your age"
    age:isNumber()
    age:addEventListener("t_onEndEvent", function() page.say("Age: " .. age.text) end)

    local search = page.get("search", "DorvoSearch")
    search.defaultText, search.label = "A dress, a hat…", "Search"
    search:addEventListener("onClickEvent", function(event) page.say("Looking for " .. event.data) end)
end
