/*
 * Hands each run over to a path object made anew from `p0`, `p1` and `p2`, and passes pause and
 * resume on to it. `InitAnimTween` makes the path and `play` starts it. When it completes,
 * `onFinish` leads back to `onFinishHandle`, which disposes of the path and then lets the base
 * finish.
 */
#include "effects/wrappers/DorvoAnimTweenBezier2D.h"

#include "effects/wrappers/DorvoAnimTweenPath.h"

namespace dorvo {

Ref<Tween> DorvoAnimTweenBezier2D::InitAnimTween() {
    // After the next line nothing here could reach the former path, so it is disposed of first.
    if (animTweenPath) animTweenPath->Dispose();
    animTweenPath = create<DorvoAnimTweenPath>(target, duration);
    animTweenPath->waypoints = {p0, p1, p2};
    animTweenPath->onFinish = {this, &DorvoAnimTweenBezier2D::onFinishHandle};
    // The kind is `none` because the path does the moving; `play` drops this tween.
    return build(TweenAnimation::Kind::none);
}

void DorvoAnimTweenBezier2D::play() {
    InitAnimTween();
    animTweenPath->play();
}

/// The path holds this object.
void DorvoAnimTweenBezier2D::stop() {
    if (animTweenPath) animTweenPath->Dispose();
    DorvoAnimTweenBase::stop();
}

void DorvoAnimTweenBezier2D::pause() {
    if (animTweenPath) animTweenPath->pause();
}

void DorvoAnimTweenBezier2D::resume() {
    // Not the path's own `resume`, which would run it backwards.
    if (animTweenPath) animTweenPath->playForward();
}

void DorvoAnimTweenBezier2D::onFinishHandle() {
    if (animTweenPath) animTweenPath->Dispose();
    DorvoAnimTweenBase::onFinishHandle();
}

void DorvoAnimTweenBezier2D::describe(ClassOf<DorvoAnimTweenBezier2D>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.property("p0", &DorvoAnimTweenBezier2D::p0);
    it.property("p1", &DorvoAnimTweenBezier2D::p1);
    it.property("p2", &DorvoAnimTweenBezier2D::p2);
    it.property("p3", &DorvoAnimTweenBezier2D::p3);
    it.property("pointNum", &DorvoAnimTweenBezier2D::pointNum);
    it.property("animTweenPath", &DorvoAnimTweenBezier2D::animTweenPath);
}
DORVO_CLASS(DorvoAnimTweenBezier2D);

}  // namespace dorvo
