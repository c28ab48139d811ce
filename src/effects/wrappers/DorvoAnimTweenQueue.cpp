#include "effects/wrappers/DorvoAnimTweenQueue.h"

#include "engine/tween/TweenSequence.h"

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
    using Call = const Callback<void()>&;
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("playForward", &DorvoAnimTweenQueue::playForward);
    it.operation("addChildTween", &DorvoAnimTweenQueue::addChildTween);
    it.operation("Append", &DorvoAnimTweenQueue::Append);
    it.operation("Append", &DorvoAnimTweenQueue::addChildTween);
    it.operation(
        "Join", +[](DorvoAnimTweenQueue& self, const Ref<Tween>& tween) { self.mySequence->join(tween); });
    // The tween that it has built last, not a new one.
    it.operation(
        "Join",
        +[](DorvoAnimTweenQueue& self, DorvoAnimTweenBase& child) { self.mySequence->join(child.animTween->tween()); });
    it.operation(
        "Insert",
        +[](DorvoAnimTweenQueue& self, float at, const Ref<Tween>& tween) { self.mySequence->insert(at, tween); });
    it.operation(
        "Prepend", +[](DorvoAnimTweenQueue& self, const Ref<Tween>& tween) { self.mySequence->prepend(tween); });
    it.operation(
        "AppendCallback", +[](DorvoAnimTweenQueue& self, Call call) { self.mySequence->appendCallback(call); });
    it.operation(
        "InsertCallback",
        +[](DorvoAnimTweenQueue& self, float at, Call call) { self.mySequence->insertCallback(at, call); });
    it.operation(
        "PrependCallback", +[](DorvoAnimTweenQueue& self, Call call) { self.mySequence->prependCallback(call); });
    it.operation(
        "AppendInterval", +[](DorvoAnimTweenQueue& self, float seconds) { self.mySequence->appendInterval(seconds); });
    it.operation(
        "PrependInterval",
        +[](DorvoAnimTweenQueue& self, float seconds) { self.mySequence->prependInterval(seconds); });
    it.holds(&DorvoAnimTweenQueue::mySequence);
}
DORVO_CLASS(DorvoAnimTweenQueue);

}  // namespace dorvo
