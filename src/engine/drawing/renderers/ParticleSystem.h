#pragma once
#include <vector>

#include "engine/drawing/renderers/Renderer.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// The material and the sorting order of the particles on its object. It draws nothing.
class ParticleRenderer : public Renderer {
public:
    static void describe(ClassOf<ParticleRenderer>& it);

    std::vector<Part> parts(const Camera&) override { return {}; }
};

/// What an emitter of particles is set to, and whether it plays. No particles are simulated.
class ParticleSystem : public Component {
public:
    static void describe(ClassOf<ParticleSystem>& it);
    struct Burst {
        float time = 0;
        std::int16_t count = 0;
    };

    // Of this one alone, not of those below it.
    void play() { isPaused_ = false; }
    void pause() { isPaused_ = true; }
    bool isPaused() const { return isPaused_; }

    std::int32_t maxParticles = 1000;
    float emissionRate = 10;  // particles a second
    std::vector<Burst> bursts;

private:
    bool isPaused_ = false;
};

}  // namespace dorvo
