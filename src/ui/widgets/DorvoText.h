#pragma once
#include "ui/DorvoComponent.h"
#include "ui/widgets/Typewriter.h"

namespace dorvo {

class DorvoTextLink;
class Text;

/// The label: the text component on its object, with a typewriter. Where that is a `DorvoTextLink`, a click on a link
/// sends "onTextLinkEvent" with its target.
///
/// Text, colour, font size and line mode go through the render queue, so that many changes cost one layout: until
/// then `text` and `textColor` read as before. Measuring applies them at once.
class DorvoText : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoText>& it);

    std::string text() const;
    void setText(const std::string& text);
    /// Shows a number at once. With `bTime` those from 0 to 59 get two digits, and the others go through the queue.
    void setTextByIndex(std::int32_t id, bool bTime);
    /// Applies what waits.
    void setTextFromQueue();
    /// From now on lines don't break at spaces.
    void checkSpace();
    void OnTextChange();

    // Looks.
    Color textColor() const;
    /// White instead, when it is applied together with a text that has colours of its own.
    void setTextColor(Color color);
    float textAlpha() const;
    void setTextAlpha(float alpha);
    std::int32_t fontSize() const { return fontSize_; }
    void setFontSize(std::int32_t size);
    /// The system font, where it has none.
    void setTextFont();
    void setLinkColor(std::uint8_t r, std::uint8_t g, std::uint8_t b) { setLinkColorAlpha(r, g, b, 255); }
    void setLinkColorAlpha(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a);
    /// Back to the material that it began with.
    void resetShader();

    // Layout. A number without a meaning is only kept.
    bool multiLine() const { return _multiLine; }
    void setMultiLine(bool multiLine);
    /// 0 wraps, 1 runs over.
    std::int32_t horizontalOverflow() const { return horizontalOverflow_; }
    void setHorizontalOverflow(std::int32_t overflow);
    /// 0 cuts off, 1 runs over.
    std::int32_t verticalOverflow() const { return verticalOverflow_; }
    void setVerticalOverflow(std::int32_t overflow);
    /// 1 is the upper left corner, 2 the middle, 3 the lower left corner.
    std::int32_t alignment() const { return alignment_; }
    void setAlignment(std::int32_t alignment);
    float lineSpacing() const;
    void setLineSpacing(float spacing);
    bool resizeTextForBestFit() const;
    void setResizeTextForBestFit(bool fit);
    std::int32_t resizeTextMaxSize() const;
    void setResizeTextMaxSize(std::int32_t size);
    std::int32_t resizeTextMinSize() const;
    void setResizeTextMinSize(std::int32_t size);

    // Measures.
    /// What it would like to have; 0 without a text component.
    std::int32_t getTextWidth();
    std::int32_t getTextHeight();
    /// Of the text that was set last, on one line, tags included.
    std::int32_t getTextStrWidth();
    std::int32_t getFontHeight();
    float calcTextWidth(char32_t character) const;

    // The typewriter.
    /// Reveals a text in bracket markup, a character every `speed` seconds.
    void playDirect(const std::string& markup, float speed);
    /// Shows all of it.
    void stop();
    void pause() { typewriter_.paused = true; }
    void resume() { typewriter_.paused = false; }

    bool customerLayout = false;  // `multiLine` is never applied
    static constexpr const char* no_breaking_space = "\u00a0";

protected:
    void myAwake() override;

private:
    void queue(bool& pending);
    void OnHrefClick(const Value& hrefName);
    void _playframe(const Arguments&);

    WidgetPart<Text> label{this};
    WidgetPart<DorvoTextLink> link{this};
    Ref<Material> firstMaterial_;
    Typewriter typewriter_;

    std::string text_;
    Color textColor_;
    std::int32_t fontSize_ = 0;
    bool _multiLine = true;
    bool textPending_ = false, colorPending_ = false, fontSizePending_ = false, lineModePending_ = false;
    bool checksSpace_ = false;
    std::int32_t horizontalOverflow_ = 0, verticalOverflow_ = 0, alignment_ = 0;
    // These answer while there is no text component.
    float lineSpacing_ = 1;
    bool bestFit_ = false;
    std::int32_t maxSize_ = 0, minSize_ = 0;
};

}  // namespace dorvo
