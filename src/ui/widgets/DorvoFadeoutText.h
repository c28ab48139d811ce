#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class Text;

/// A label for waiting: it shows one more character of its text at each tick, then nothing, and begins again.
class DorvoFadeoutText : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoFadeoutText>& it);

    /// What shows now.
    std::string text() const;
    /// Shows all of it until the next tick.
    void setText(const std::string& text);
    /// Seconds from tick to tick. More than ten don't take effect before the next text.
    float offsetTimer() const { return period_; }
    void setOffsetTimer(float seconds);
    /// Stops; the next text begins with its first character.
    void clearAllInterval();

    bool isFadeout = true;  // for the scripts

private:
    void readyDraw();
    void clearIntervalFunc();
    void draw(const Arguments&);

    WidgetPart<Text> label{this};
    std::string whole_;
    std::size_t shown_ = 0;  // characters
    float period_ = 1;
    std::int32_t interval_ = 0;
};

}  // namespace dorvo
