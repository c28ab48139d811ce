#include "effects/wrappers/DorvoAnimTweenQueue.h"

namespace dorvo {

void DorvoAnimTweenQueue::onMade() {
    DorvoAnimTweenBase::onMade();
    mySequence = create<TweenSequence>();
    mySequence->autoKill = autoKill();
    mySequence->onComplete = {this, &DorvoAnimTweenQueue::onFinishHandle};
}

void DorvoAnimTweenQueue::onEnd() {
    mySequence->kill();
    DorvoAnimTweenBase::onEnd();
}

void DorvoAnimTweenQueue::play() {
    if (mySequence) mySequence->play();
}

void DorvoAnimTweenQueue::playForward() {
    if (mySequence) mySequence->playForward();
}

void DorvoAnimTweenQueue::pause() {
    if (mySequence) mySequence->pause();
}

void DorvoAnimTweenQueue::resume() {
    if (mySequence) mySequence->playBackwards();
}

void DorvoAnimTweenQueue::Append(const Ref<Tween>& tween) {
    if (!tween) return;
    mySequence->autoKill = tween->autoKill = autoKill();
    mySequence->append(tween);
}

void DorvoAnimTweenQueue::describe(ClassOf<DorvoAnimTweenQueue>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("playForward", &DorvoAnimTweenQueue::playForward);
    it.operation("addChildTween", &DorvoAnimTweenQueue::addChildTween);
    it.operation("Append", &DorvoAnimTweenQueue::Append);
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
