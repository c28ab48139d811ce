#pragma once
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

class Animator;
class HEffectBase;
class ParticleSystem;
class SceneObject;
class TrailRenderer;

/// All that moves in an effect, inactive parts included. What was destroyed since is passed over.
struct EffectParts {
    EffectParts() = default;
    explicit EffectParts(const SceneObject& root);

    void setPaused(bool paused) const;

    std::vector<Ref<HEffectBase>> steps;
    std::vector<std::pair<Ref<TrailRenderer>, float>> trails;  // each with its time
    std::vector<Ref<ParticleSystem>> particles;
    std::vector<Ref<Animator>> animators;
};

}  // namespace dorvo
