-- A dialog is a request to the pop-up manager. A button's function closes it by returning true.

return function(page)
    local function saying(text)
        return function()
            page.say(text)
            return true
        end
    end

    page.onClick("ask", function()
        local question = DorvoConfirmWinData.New()
        question.title_label, question.info = "Evening gown", "Buy it for 120 stars?"
        question.okBtn_label, question.okBtnClickCall = "Buy", saying("Bought")
        question.noBtn_label, question.noBtnClickCall = "Not now", saying("Perhaps later")
        page.main:openPopupwin(question)
    end)

    page.onClick("tell", function()
        local notice = DorvoConfirmWinData.New()
        notice.btnType = 1 -- only one button
        notice.info = "A straw hat is now in your wardrobe."
        notice.okBtn_label, notice.okBtnClickCall = "Lovely", saying("Collected")
        page.main:openPopupwin(notice)
    end)
end
