#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class ChatMarkup;
class Text;

/// One message of rich text with faces such as "[12_3]" in it, laid out within `maxWidth`: the text as labels of one
/// line each, the faces as little films. It keeps both for its next message. `ChatMarkup` says what counts as a tag.
///
/// The first row is `cellHeight` high, unless it would run into the second, and the others `lineHeight`. Lines break
/// between any two characters.
class DorvoTextImgItemBase : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoTextImgItemBase>& it);
    void onStart() override;

    /// Afterwards it is as wide as the message, or `maxWidth` when that has wrapped.
    virtual void setMsg(const std::string& message);
    /// Shows nothing.
    void resetUI();
    /// Until it is set, labels have the colour of their template.
    Color32 textColor() const { return _textColor.value_or(Color32(0, 0, 0, 0)); }
    void setTextColor(Color32 color) { _textColor = color; }

    // What shows the message, in its order.
    const std::vector<Ref<Text>>& labels() const { return labelCur; }
    const std::vector<Ref<SceneObject>>& faces() const { return templateCur; }

    std::int32_t maxLine = 2;  // the rest is left out; 0 for no limit
    std::int32_t maxWidth = 10;
    std::int32_t cellHeight = 30, lineHeight = 30;
    std::int32_t offPositionX = 10, offPositionY = 10;  // the left and top margins
    std::int32_t faceWidth = 40, faceHeight = 40;       // a width of -1 takes both from the template
    std::string chatLabel = "component/chat/chatLabel", chatFace = "component/chat/chatFace";  // templates
    std::string space = "`";       // messages carry it in place of a space
    bool bLineFeed = false;        // a line break ends the line; otherwise it is a space
    bool enabledTextLink = false;  // labels that are made from now on let it send "onTextLinkEvent"

protected:
    std::int32_t lineCount() const { return currLine + 1; }

private:
    bool isFull() const { return maxLine != 0 && currLine >= maxLine; }
    float rowHeight() const { return static_cast<float>(currLine > 0 ? lineHeight : cellHeight); }
    void wrap(std::int32_t down, std::int32_t growth);
    void makeRoomForSecondRow();
    void createTextLabel(std::string_view piece, ChatMarkup& markup);
    std::string_view fillLine(std::string_view rest, const Text& label, ChatMarkup& markup);
    Ref<Text> idleLabel();
    void placeLabel(const std::string& text);
    void createFace(const std::string& token);
    Ref<SceneObject> takeFace();
    Ref<SceneObject> instantiate(const std::string& path);
    void _textItemTextLinkHandle(DorvoEvent& event);

    std::vector<Ref<Text>> labelCur, labelCaches;
    std::vector<Ref<SceneObject>> templateCur, templateCeches;
    std::optional<Color32> _textColor;
    std::int32_t positionX = 0, positionY = 0;  // of the next piece, and of the top of its row
    std::int32_t currLine = 0;
    std::int32_t droppedGlyphs_ = 0;  // of this message
};

}  // namespace dorvo
