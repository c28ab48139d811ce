/*
 * Collects the moving parts below an object once, and then freezes or resumes them together.
 */
#include "effects/steps/EffectParts.h"

#include <limits>

#include "effects/steps/HEffectBase.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/renderers/ParticleSystem.h"
#include "engine/drawing/renderers/TrailRenderer.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

EffectParts::EffectParts(const SceneObject& root)
    : steps(root.getBelow<HEffectBase>(true)),
      particles(root.getBelow<ParticleSystem>(true)),
      animators(root.getBelow<Animator>(true)) {
    // Pausing overwrites the trail's time, so it is noted here, and this must be built before the
    // trails are paused.
    for (const Ref<TrailRenderer>& trail : root.getBelow<TrailRenderer>(true)) trails.emplace_back(trail, trail->time);
}

void EffectParts::setPaused(bool paused) const {
    // Steps go before trails: an `HAttachTemplate` among them gathers its own `EffectParts` when
    // paused, and would note the maximum as a trail's time if that were already set.
    for (const Ref<HEffectBase>& step : steps)
        if (step) paused ? step->Pause() : step->Resume();
    for (const auto& [trail, time] : trails)
        if (trail) trail->time = paused ? std::numeric_limits<float>::max() : time;
    for (const Ref<ParticleSystem>& system : particles)
        if (system) paused ? system->pause() : system->play();
    for (const Ref<Animator>& animator : animators)
        if (animator) animator->speed = paused ? 0 : 1;
}

}  // namespace dorvo
