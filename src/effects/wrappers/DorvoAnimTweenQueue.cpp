/*
 * Keeps one sequence for the whole life of the object: `onMade` creates it, the adding methods
 * fill it, and `onEnd` kills it. The ways to start it go through `begin`, which has the target
 * hold this object and connects the completion before anything runs. Pausing needs neither.
 */
#include "effects/wrappers/DorvoAnimTweenQueue.h"

namespace dorvo {

void DorvoAnimTweenQueue::onMade() {
    DorvoAnimTweenBase::onMade();
    mySequence = create<TweenSequence>();
    // `Append` copies the setting again, so one that has changed by then still reaches the
    // sequence.
    mySequence->autoKill = autoKill();
}

void DorvoAnimTweenQueue::onEnd() {
    mySequence->kill();
    DorvoAnimTweenBase::onEnd();
}

/// What moves others ends its way, and then itself.
void DorvoAnimTweenQueue::onTargetGone() {
    DorvoAnimTweenBase::onTargetGone();
    // The sequence may outlast the interest in this object, so it must not report here any more.
    // With `autoKill` a running one ends itself on completion; one that isn't playing has no
    // completion to wait for and is killed at once.
    mySequence->onComplete = nullptr;
    mySequence->autoKill = true;
    if (!mySequence->isPlaying()) mySequence->kill();
}

bool DorvoAnimTweenQueue::begin() {
    if (!mySequence) return false;
    holdOn();
    // Set at every start, as `onTargetGone` clears it.
    mySequence->onComplete = {this, &DorvoAnimTweenQueue::onFinishHandle};
    return true;
}

void DorvoAnimTweenQueue::play() {
    if (begin()) mySequence->play();
}

void DorvoAnimTweenQueue::playForward() {
    if (begin()) mySequence->playForward();
}

void DorvoAnimTweenQueue::pause() {
    if (mySequence) mySequence->pause();
}

void DorvoAnimTweenQueue::resume() {
    if (begin()) mySequence->playBackwards();
}

void DorvoAnimTweenQueue::joinChildTween(DorvoAnimTweenBase& child) {
    // Marked before it is joined, because from then on the sequence can start the child's tween
    // too.
    child.isTweenShared_ = true;
    Join(child.animTween->tween());
}

void DorvoAnimTweenQueue::Append(const Ref<Tween>& tween) {
    if (!tween) return;
    // The sequence and the new tween both take this object's setting, whatever the tween had
    // before. A null tween changes nothing, not even that.
    mySequence->autoKill = tween->autoKill = autoKill();
    mySequence->append(tween);
}

void DorvoAnimTweenQueue::describe(ClassOf<DorvoAnimTweenQueue>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("playForward", &DorvoAnimTweenQueue::playForward);
    it.operation("addChildTween", &DorvoAnimTweenQueue::addChildTween);
    it.operation("Append", &DorvoAnimTweenQueue::Append);
    // The same name for scripts as the line before, but for a tween object instead of a bare
    // tween.
    it.operation("Append", &DorvoAnimTweenQueue::addChildTween);
    it.operation("Join", &DorvoAnimTweenQueue::Join);
    it.operation("Join", &DorvoAnimTweenQueue::joinChildTween);
    it.operation("Insert", &DorvoAnimTweenQueue::Insert);
    it.operation("Prepend", &DorvoAnimTweenQueue::Prepend);
    it.operation("AppendCallback", &DorvoAnimTweenQueue::AppendCallback);
    it.operation("InsertCallback", &DorvoAnimTweenQueue::InsertCallback);
    it.operation("PrependCallback", &DorvoAnimTweenQueue::PrependCallback);
    it.operation("AppendInterval", &DorvoAnimTweenQueue::AppendInterval);
    it.operation("PrependInterval", &DorvoAnimTweenQueue::PrependInterval);
    it.holds(&DorvoAnimTweenQueue::mySequence);
}
DORVO_CLASS(DorvoAnimTweenQueue);

}  // namespace dorvo
