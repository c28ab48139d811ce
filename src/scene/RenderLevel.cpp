/*
 * Turns the shared render level into shader names and particle budgets. The shader side reads
 * `DorvoCore::renderLevel`, while `trim` goes by the level it is handed.
 */
#include "scene/RenderLevel.h"

#include <cmath>

#include "config/DorvoCore.h"
#include "engine/drawing/renderers/ParticleSystem.h"
#include "resources/ShaderManager.h"
#include "scene/DorvoRoleEffectEnum.h"

namespace dorvo {
namespace {

constexpr int low = DorvoRoleEffectEnum::RenderLevel_L, medium = DorvoRoleEffectEnum::RenderLevel_M,
              high = DorvoRoleEffectEnum::RenderLevel_H;

}  // namespace

bool RenderLevel::isLow() { return DorvoCore::renderLevel == low; }
bool RenderLevel::isHigh() { return DorvoCore::renderLevel == high; }
// Relies on low, medium and high being consecutive in the enum; level D lies below them.
bool RenderLevel::isChosen() { return DorvoCore::renderLevel >= low && DorvoCore::renderLevel <= high; }

void RenderLevel::setShader(Material& material, const std::string& family) {
    if (!isChosen()) return;
    // When no shader of that name is found, the material keeps the one it has.
    if (Ref<Shader> shader = ShaderManager::Find(family + (isHigh() ? "" : isLow() ? "_l" : "_m")))
        material.setShader(shader);
}

void RenderLevel::trim(ParticleSystem& system, int most, int level) {
    int countTenths = level == low ? 1 : level == medium ? 5 : 10;
    // With 200 particles, `most` 100 and the medium level, this gives 100 * 5 / 10 = 50. Systems
    // of 9 or fewer stay as they are.
    if (system.maxParticles > 9) system.maxParticles = std::min(system.maxParticles, most) * countTenths / 10;
    if (level != low && level != medium) return;
    // Medium keeps six tenths here, not five: a rate of 25 becomes 15, or 2 at low. Rates above 10
    // never drop to zero.
    if (system.emissionRate > 10) system.emissionRate = std::floor(system.emissionRate * (level == low ? 1 : 6) / 10);
    for (ParticleSystem::Burst& burst : system.bursts)
        if (burst.count >= 10) burst.count = static_cast<std::int16_t>(burst.count * countTenths / 10);
}

}  // namespace dorvo
