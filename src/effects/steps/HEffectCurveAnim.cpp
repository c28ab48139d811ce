/*
 * Turns curves into small changes of position, rotation and scale. For each info `_beforeValues`
 * keeps the total already applied, and `_Run` adds only the difference to the new total. That
 * record and the transform belong together: `undo` resets both, since clearing one alone would
 * leave the object displaced.
 */
#include "effects/steps/HEffectCurveAnim.h"

#include <utility>

#include "effects/EffectInfoEditor.h"
#include "engine/scene/Transform.h"

namespace dorvo {

void HEffectCurveAnim::onCreated() { noteOrigin(); }

void HEffectCurveAnim::prepare() {
    startScale_ = transform().localScale();
    // While `flag2` is set, the origin noted in `onCreated` stands, and `undo` goes back to that
    // one. `startScale_` is taken here in either case.
    if (!EffectInfoEditor::flag2) noteOrigin();
}

void HEffectCurveAnim::noteOrigin() {
    _originPosition = transform().localPosition();
    _originRotation = transform().localRotation();
    _originScale = transform().localScale();
}

void HEffectCurveAnim::_Run(float runTime, float) {
    // Infos without an entry yet begin at zero, so their first change is the whole value of the
    // curve.
    _beforeValues.resize(infos.size(), Vector3(0));
    for (std::size_t i = 0; i < infos.size(); ++i) {
        // With a `valueScale` of 4 and a curve that goes from 0.25 to 0.5, the total goes from 1
        // to 2 and this frame adds 1. `period` must not be 0.
        Vector3 wanted = infos[i]->valueScale * infos[i]->curve->at(runTime / period);
        add(*infos[i], wanted - std::exchange(_beforeValues[i], wanted));
    }
}

void HEffectCurveAnim::add(const Info& info, Vector3 change) {
    Transform& own = transform();
    switch (info.type) {
        case Info::PROPERTY_TYPE::POSITION:
            if (info.worldSpace)
                own.setPosition(own.position() + change);
            else
                own.setLocalPosition(own.localPosition() + change);
            break;
        // Multiplied from the right, it is the same turn in the world and in the parent.
        case Info::PROPERTY_TYPE::ROTATION: return own.setLocalRotation(own.localRotation() * fromEulerAngles(change));
        // Relative to the starting scale: a change of 0.5 on an object that began at 2 adds 1.
        case Info::PROPERTY_TYPE::SCALE: return own.setLocalScale(own.localScale() + change * startScale_);
    }
}

void HEffectCurveAnim::undo() {
    // The next run then adds its full value to the restored origin.
    _beforeValues.clear();
    transform().setLocalPosition(_originPosition);
    transform().setLocalRotation(_originRotation);
    transform().setLocalScale(_originScale);
}

void HEffectCurveInfo::describe(ClassOf<HEffectCurveInfo>& it) {
    it.extends<Object>();
    it.field("type", &HEffectCurveInfo::type);
    it.field("worldSpace", &HEffectCurveInfo::worldSpace);
    it.field("valueScale", &HEffectCurveInfo::valueScale);
    it.field("curve", &HEffectCurveInfo::curve);
}
DORVO_CLASS(HEffectCurveInfo);

void HEffectCurveAnim::describe(ClassOf<HEffectCurveAnim>& it) {
    it.extends<HEffectBase>();
    it.field("infos", &HEffectCurveAnim::infos);
    it.field("period", &HEffectCurveAnim::period);
}
DORVO_CLASS(HEffectCurveAnim);

}  // namespace dorvo
