/*
 * Registers the particle settings by name and converts bursts between their stored form and plain
 * vectors. Play and Pause only switch a flag, and the renderer beside the system adds no fields of
 * its own.
 */
#include "engine/drawing/renderers/ParticleSystem.h"

#include <algorithm>

namespace dorvo {

void ParticleRenderer::describe(ClassOf<ParticleRenderer>& it) { it.extends<Renderer>(); }
DORVO_CLASS(ParticleRenderer);

void ParticleSystem::describe(ClassOf<ParticleSystem>& it) {
    it.extends<Component>();
    it.needs<ParticleRenderer>();
    it.field("maxParticles", &ParticleSystem::maxParticles);
    it.field("emissionRate", &ParticleSystem::emissionRate);
    // Each as its time and its count.
    it.field(
        "bursts",
        +[](ParticleSystem& self) {
            std::vector<Vector2> pairs;
            for (const Burst& burst : self.bursts) pairs.emplace_back(burst.time, burst.count);
            return pairs;
        },
        +[](ParticleSystem& self, std::vector<Vector2> pairs) {
            self.bursts.clear();
            // The list is replaced as a whole. Counts are limited to what 16 bits hold: 40000 is
            // stored as 32767 and -3 as 0.
            for (Vector2 pair : pairs)
                self.bursts.push_back(
                    {pair.x, static_cast<std::int16_t>(std::clamp(Value(pair.y).int32(), 0, INT16_MAX))});
        });
    // Has no setter, so the flag changes through Play and Pause.
    it.property("isPaused", &ParticleSystem::isPaused);
    it.operation("Play", &ParticleSystem::play);
    it.operation("Pause", &ParticleSystem::pause);
}
DORVO_CLASS(ParticleSystem);

}  // namespace dorvo
