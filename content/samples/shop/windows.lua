-- Windows and dialogs are requests to the pop-up manager, which loads them, stacks them and shades what lies below.

local windows = {}

-- The template has a `DorvoPopupwin` on its root. `fill(window, close)` runs when it has been loaded.
function windows.open(main, template, fill)
    local request = DorvoPopupwinData.New()
    request.popSign = template -- also the key by which it is closed
    request.popCls = template:match("[^/]+$") -- owns what the window loads; without it nothing is loaded
    request.dataCallback = function(window)
        fill(window, function() main:closePopupwin(template) end)
    end
    main:openPopupwin(request)
end

function windows.ask(main, title, text, onYes)
    local question = DorvoConfirmWinData.New()
    question.title_label, question.info = title, text
    question.okBtn_label, question.noBtn_label = "Yes", "No"
    question.okBtnClickCall = function()
        onYes()
        return true -- closes the dialog
    end
    main:openPopupwin(question)
end

return windows
