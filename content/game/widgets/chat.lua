-- A chat of 2,000 messages, and a barrage above it. The messages stay here: the chat knows only how many there are, and
-- has ten lines to show them in. It calls the functions of `chatScrollManager` to have those filled.

local items = require("items")

local names = { "Ann", "小美", "Bea", "阿花", "Cleo" }
local sayings = {
    "Good morning! [1_1]",
    "今天的<color=#e35987>新裙子</color>太好看了[1_4][1_4]",
    "Have you seen the <a href=crown>golden crown</a> yet? It goes so well with the <b>gown</b> [2_1]",
    "我还差三颗宝石[1_5]有没有人一起去<a href=ball>周末舞会</a>？赢了可以拿到限定的帽子哦",
    "I <3 this game [2_6]",
    "<i>So</i> sleepy [2_2] see you <color=#3a9d6a>tomorrow</color>",
    "哈哈哈[1_2][2_3][1_3][2_5]",
}
for row = 1, 2 do -- a face plays all sprites whose names have its own in them: "f1-1" would play those of "f1-10" too
    for i = 1, 6 do DorvoLuaIO.setFace(("[%d_%d]"):format(row, i), ("atlas2/face/faceatlas.f%d-%d_"):format(row, i)) end
end

-- One of the ten lines. `chat` is what it belongs to.
local Line = {}

function Line:get(path, class) return self.item.transform:Find(path):GetComponent(class) end

function Line:setChatValueByIndex(id)
    local message = self.chat.messages[id]
    self.chat.lines[id] = self
    self:get("name", "Text").text = message.name .. "  #" .. id
    self:get("portrait", "DorvoImage").source = "atlas2/face/faceatlas." .. message.portrait
    self:get("line", "DorvoChatTextItemScroll"):addMsg(self.chat.area.voTableID, id)
end

local function manage(chat, page)
    local area, manager, lineCount = chat.area, {}, 0

    function manager.registerChatItemRendererBehaviour(item, _, id)
        local line = setmetatable({ item = item, chat = chat }, { __index = Line })
        lineCount = lineCount + 1
        items.bind(item, "Chat_" .. lineCount .. "_ui", line)
        line:get("line", "DorvoChatTextItemScroll"):addEventListener("onTextLinkEvent", function(event)
            page.say("The link leads to: " .. event.data)
        end)
        line:setChatValueByIndex(id)
    end
    function manager.vo_parser(_, id) return chat.messages[id].text end
    -- The text is laid out, and the line is about to be measured.
    function manager.vo_refreshPoint(_, id, width, height)
        local padding = height > area.cellHeight and 16 or 8
        chat.lines[id]:get("bubble", "RectTransform").sizeDelta = Vector2(width + 14, height + padding)
        chat.lines[id] = nil
    end

    -- `free` lines have left the view, and can show the messages beyond the outermost one.
    function manager.scrollUp(_, first, free)
        for id = first - 1, math.max(first - free, 1), -1 do area:addMsgFront(id, id) end
    end
    function manager.scrollDown(_, last, free)
        for id = last + 1, math.min(last + free, #chat.messages) do area:addMsgBack(id, id) end
    end
    function manager.itemLoadOK(table) manager.scrollUp(table, #chat.messages + 1, area.maxTotal) end
    return manager
end

return function(page)
    local chat = { area = page.get("history", "DorvoChatTextAreaScroll"), messages = {}, lines = {} }
    local portraits = { "f1-1_0", "f1-3_0", "f2-1_0", "f1-2_0", "f2-3_0" }
    for id = 1, 2000 do
        local who = id % #names + 1
        chat.messages[id] = { name = names[who], portrait = portraits[who], text = sayings[id % #sayings + 1] }
    end
    page.chat, chatScrollManager = chat, manage(chat, page)
    chat.area.voTableID = 1
    chat.area:initDataList(#chat.messages)

    local panel = require("assets").copy("component/chat/barragePanel", page.root:Find("sky"))
    local barrage = panel:GetComponent("DorvoBarrageTextArea")
    for _, saying in ipairs { 1, 2, 5 } do barrage:addMsg(sayings[saying]) end

    local input = page.get("input", "DorvoInput")
    page.onClick("send", function()
        local text = input.text ~= "" and input.text or sayings[1]
        input.text = ""
        barrage:addMsg(text)
        table.insert(chat.messages, { name = "You", portrait = "f1-4_0", text = text })
        chat.area:initDataList(#chat.messages) -- back to the newest, from wherever the player was
    end)
end
