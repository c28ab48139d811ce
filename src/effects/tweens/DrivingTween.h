#pragma once
#include "effects/tweens/DorvoTweenBase.h"
#include "engine/scene/GetOrAdd.h"

namespace dorvo {

/// A tween that has a tweener on its target do the work. A subclass only says what the tweener is set to.
template <class Tweener>
class DrivingTween : public DorvoTweenBase {
public:
    void play() override {
        if (!beginRun() || (kind_ == Kind::move && !target)) return;
        readTexts();  // a wrong one fails here, before there is a tweener that would run without its ends
        takeTweener();
        resetTweenMethod(*posTween);
        setUp(*posTween);
        startTweener();
    }
    void stop() override {
        DorvoTweenBase::stop();
        if (posTween) posTween->setEnabled(false);
        if (kind_ == Kind::plain) delFinish(posTween);
    }
    void pause() override {
        if (kind_ != Kind::move || !posTween) return;
        stopWaiting();
        posTween->setEnabled(false);
    }
    void resume() override {
        if (kind_ == Kind::move && posTween) posTween->setEnabled(true);
    }

    Ref<Tweener> posTween;

protected:
    enum class Kind {
        plain,
        showing,  // makes its target active
        move      // that too; it can pause, keeps to its first tweener, and lets a missing target pass
    };
    DrivingTween(const Ref<SceneObject>& target, float duration, Kind kind = Kind::plain)
        : DorvoTweenBase(target, duration), kind_(kind) {}
    template <class Self>
    static void describeDriving(ClassOf<Self>& it) {
        it.template constructor<const Ref<SceneObject>&, float>();
        it.holds(&Self::posTween);
    }
    void onEnd() override {
        if (posTween) posTween->RemoveOnFinished({this, &DorvoTweenBase::onFinishHandle});
        DorvoTweenBase::onEnd();
    }

    /// Hands over its ends and its delay.
    virtual void setUp(Tweener& tweener) = 0;

    void takeTweener() {
        delFinish(posTween);
        if (kind_ == Kind::move && posTween) return;
        posTween = getOrAdd<Tweener>(*target);
    }
    void startTweener() {
        addFinish(posTween);
        posTween->duration = duration;
        playFromStart(posTween);
        if (kind_ != Kind::plain && target) target->setActive(true);
    }

private:
    Kind kind_;
};

}  // namespace dorvo
