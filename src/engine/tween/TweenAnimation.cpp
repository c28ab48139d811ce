/*
 * Turns the settings of a component into tweens on its own object and keeps a list of them, so
 * that it can end them all. `build` asks `make` for a tween, applies the kill and play settings,
 * and makes it the current one, which `play`, `pause` and `restart` act on. Until `build` has run,
 * and after `kill`, there is no current one and those three do nothing.
 */
#include "engine/tween/TweenAnimation.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/tween/TypingTween.h"
#include "engine/ui/Text.h"

namespace dorvo {

Ref<Tween> TweenAnimation::make() const {
    using enum TransformTween::Property;
    Ref<Transform> own(&transform());
    TransformTween::Shaking shaking{endValue, vibrato, randomness, fadeOut};
    switch (kind) {
        case Kind::none: break;
        case Kind::move: return TransformTween::to(own, position, endValue, duration);
        case Kind::localMove: return TransformTween::to(own, localPosition, endValue, duration);
        case Kind::localRotate: return TransformTween::rotate(own, endValue, duration, rotateMode, startAngles);
        case Kind::scale: return TransformTween::to(own, scale, endValue, duration);
        case Kind::shakePosition: return TransformTween::shake(own, localPosition, shaking, duration);
        case Kind::shakeRotation: return TransformTween::shake(own, localAngles, shaking, duration);
        case Kind::punchScale: return TransformTween::punchScale(own, endValue, vibrato, randomness, duration);
        case Kind::typing:
            if (Ref<Text> label = sceneObject().get<Text>())
                return create<TypingTween>(label, endText, richText, duration);
            // Thrown before `build` has assigned anything, so the former tween stays the current
            // one.
            throw NullReference(sceneObject().name() + " has no text to type into");
    }
    return nullptr;
}

// The tween built before isn't ended: it goes on by itself and stays in `built_`, where `kill`
// still finds it.
const Ref<Tween>& TweenAnimation::build() {
    tween_ = make();
    if (!tween_) return tween_;
    // Killed ones are dropped at each build, or the list would grow for as long as tweens are
    // built.
    std::erase_if(built_, [](const Ref<Tween>& one) { return one->isKilled(); });
    built_.push_back(tween_);
    tween_->autoKill = autoKill;
    if (autoPlay) tween_->play();
    return tween_;
}

void TweenAnimation::play() {
    if (tween_) tween_->play();
}

void TweenAnimation::pause() {
    if (tween_) tween_->pause();
}

void TweenAnimation::restart() {
    if (tween_) tween_->restart();
}

void TweenAnimation::kill() {
    tween_ = nullptr;
    // The list is emptied first, so that a call back into this object during a kill can't change
    // what is being walked.
    for (const Ref<Tween>& one : std::exchange(built_, {})) one->kill();
}

void TweenAnimation::dropListeners() {
    kill();
    // Taken out before it is called, so that a second `dropListeners` doesn't call it again.
    if (Callback<void()> gone = std::exchange(onGone, nullptr)) gone();
}

void TweenAnimation::describe(ClassOf<TweenAnimation>& it) {
    it.extends<Component>();
    it.property("tween", &TweenAnimation::tween);
    it.property("kind", &TweenAnimation::kind);
    it.property("duration", &TweenAnimation::duration);
    it.property("autoPlay", &TweenAnimation::autoPlay);
    it.property("autoKill", &TweenAnimation::autoKill);
    it.property("endValue", &TweenAnimation::endValue);
    it.property("endText", &TweenAnimation::endText);
    it.operation("Play", &TweenAnimation::play);
    it.operation("Pause", &TweenAnimation::pause);
    it.operation("Restart", &TweenAnimation::restart);
    it.operation("Kill", &TweenAnimation::kill);
    it.holds(&TweenAnimation::tween_, &TweenAnimation::built_, &TweenAnimation::onGone);
}
DORVO_CLASS(TweenAnimation);

}  // namespace dorvo
