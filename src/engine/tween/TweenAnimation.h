#pragma once
#include <vector>

#include "engine/scene/Component.h"
#include "engine/tween/TransformTween.h"

namespace dorvo {

/// Builds tweens for its object from its settings, and ends them when it ends itself.
class TweenAnimation : public Component {
public:
    static void describe(ClassOf<TweenAnimation>& it);
    enum class Kind { none, move, localMove, localRotate, scale, shakePosition, shakeRotation, punchScale, typing };

    /// A new tween, which becomes the current one. None for the kind `none`.
    const Ref<Tween>& build();
    const Ref<Tween>& tween() const { return tween_; }
    // Of the current one.
    void play();
    void pause();
    void restart();
    /// All that it has built, also those in sequences.
    void kill();

    void dropListeners() override;

    Callback<void()> onGone;  // at its own end, after that of its tweens
    Kind kind = Kind::none;
    float duration = 1;
    bool autoPlay = true, autoKill = true;
    Vector3 endValue{0};  // of a shake or a punch: its strength
    Vector3 startAngles{0};
    RotateMode rotateMode = RotateMode::fast;
    std::int32_t vibrato = 0;
    float randomness = 0;  // of a punch: its elasticity
    bool fadeOut = false;
    std::string endText;
    bool richText = false;

private:
    Ref<Tween> make() const;

    Ref<Tween> tween_;
    std::vector<Ref<Tween>> built_;
};

}  // namespace dorvo
