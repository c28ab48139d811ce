/*
 * Moves through a gradient by a fixed step each frame, once the start delay has passed, and writes
 * the colour to the component's own material. Enabling it again restarts both the delay and the
 * gradient.
 */
#include "effects/steps/AniColor.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Gradient.h"
#include "engine/drawing/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {

void AniColor::onEnabled() {
    m_DangQianTime = gTime = 0;
    showColor();
}

void AniColor::onStart() { m_Mat = OwnMaterial(sceneObject(), m_ID); }

void AniColor::onUpdate() {
    m_DangQianTime += static_cast<float>(Clock::delta());
    if (m_DangQianTime < m_StartTime || m_AniSpeed == 0) return;
    // A speed of 20 adds 0.05 a frame, however long the frame took. With `Loop` 1.03 wraps to
    // 0.03, without it the value stays at 1.
    gTime += 1 / m_AniSpeed;
    gTime = Loop ? std::fmod(gTime, 1.0f) : std::min(gTime, 1.0f);
    showColor();
}

void AniColor::showColor() {
    if (m_Mat && GColor) m_Mat->set(ColorName, GColor->at(gTime));
}

void AniColor::describe(ClassOf<AniColor>& it) {
    it.extends<Component>();
    it.field("m_ID", &AniColor::m_ID);
    it.field("GColor", &AniColor::GColor);
    it.field("m_StartTime", &AniColor::m_StartTime);
    it.field("m_AniSpeed", &AniColor::m_AniSpeed);
    it.field("ColorName", &AniColor::ColorName);
    it.field("Loop", &AniColor::Loop);
    it.holds(&AniColor::m_Mat);
}
DORVO_CLASS(AniColor);

}  // namespace dorvo
