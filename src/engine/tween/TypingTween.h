#pragma once
#include <vector>

#include "engine/tween/Tween.h"

namespace dorvo {

class Text;

/// Types a text, letter by letter.
class TypingTween : public Tween {
public:
    static void describe(ClassOf<TypingTween>& it);
    /// With `markup` tags take no time, and all of them are always there, so that each is closed.
    TypingTween(const Ref<Text>& target, const std::string& whole, bool markup, float duration);

protected:
    void show(float part) override;

private:
    struct Piece {
        std::string text;
        bool isTag;
    };
    std::vector<Piece> pieces_;
    std::int64_t letters_ = 0, shown_ = -1;
};

}  // namespace dorvo
