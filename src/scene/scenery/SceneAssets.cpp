/*
 * Runs a piece of scenery. onStart fits shaders and effect groups to the render level, then
 * onUpdate drives two separate jobs: culling particles while cullsParticles_ is set, and fading
 * the light while fadeSeconds_ is above 0. Work on materials goes to one render manager, made on
 * first use. dropListeners stops both jobs' hold on shared things and lets the manager go.
 */
#include "scene/scenery/SceneAssets.h"

#include "config/DorvoCore.h"
#include "effects/EffectInfoEditor.h"
#include "engine/assets/TextAsset.h"
#include "engine/drawing/renderers/ParticleSystem.h"
#include "engine/object/Finite.h"
#include "engine/sound/SoundListener.h"
#include "engine/time/Clock.h"
#include "scene/RenderLevel.h"
#include "scene/scenery/DorvoSceneRenderManager.h"
#include "scene/scenery/TemplateLightmapData.h"

namespace dorvo {

// Made on demand, so scripts may call in before onStart. The manager refers back to this
// component, and that cycle lasts until dropListeners clears manager_; a later call would make a
// new manager and the cycle with it.
DorvoSceneRenderManager& SceneAssets::manager() {
    if (!manager_) manager_ = dorvo::create<DorvoSceneRenderManager>(this, sceneObject().get<TemplateLightmapData>());
    return *manager_;
}

void SceneAssets::onStart() {
    reflashRender();
    for (const Ref<SoundListener>& listener : sceneObject().getBelow<SoundListener>()) listener->setEnabled(false);
    // The flag can also be set through its field, which skips setParticleSystemCulling, so the
    // list has to be built here.
    if (cullsParticles_) enableParticleSystemCulling();
    EffectInfoEditor::shaderRecover(owner(), "dorvo/DorvoSceneShader");
}

void SceneAssets::onUpdate() {
    if (cullsParticles_) cullParticles();
    if (fadeSeconds_ > 0) fade();
}

void SceneAssets::dropListeners() {
    disableParticleSystemCulling();
    // Has to come before manager_ is cleared, since the manager keeps the normal maps that the
    // loan replaced.
    if (manager_ && fadeSeconds_ > 0) manager_->resetNormalMap();  // the materials may serve the next scene
    manager_ = nullptr;                                            // it holds its root
}

void SceneAssets::reflashRender() {
    manager().refreshRenderLevel();
    const Ref<Transform> scene = transform().find("sc");
    // Without a "sc" child the groups stay as they are, even where the root has an "ef" of its
    // own.
    if (!scene || !RenderLevel::isChosen()) return;
    const Ref<Transform> effects = scene->find("ef") ? scene->find("ef") : transform().find("ef");
    if (!effects) return;
    if (Ref<Transform> group = effects->find("g")) group->sceneObject().setActive(RenderLevel::isHigh());
    if (Ref<Transform> group = effects->find("z")) group->sceneObject().setActive(!RenderLevel::isLow());
}

void SceneAssets::meauseParticleSystem() {
    for (const Ref<ParticleSystem>& system : sceneObject().getBelow<ParticleSystem>())
        RenderLevel::trim(*system, 30, DorvoCore::renderLevel);
}

void SceneAssets::setFuncTexLightMap(std::int32_t set) { manager().setFuncTexLightMap(set); }

void SceneAssets::setFuncLerpValue(float start, float end, float seconds) {
    // The vector is just a way to check three numbers in one call, before any of them is stored.
    finite(Vector3(start, end, seconds), "a fade");
    // Replaces a fade that still runs and starts its time from 0. With 0 seconds or less the start
    // value is set and no steps follow.
    fadeStart_ = start, fadeEnd_ = end, fadeSeconds_ = seconds, faded_ = 0;
    manager().setFuncLerpValue(start);
}

void SceneAssets::fade() {
    faded_ += static_cast<float>(Clock::delta());
    // From 0 to 1 in 2 seconds, 0.5 seconds in: lerp(0, 1, 0.5 / 2) gives 0.25. The division needs
    // fadeSeconds_ above 0, which onUpdate has checked.
    if (faded_ <= fadeSeconds_)
        return manager().setFuncLerpValue(std::lerp(fadeStart_, fadeEnd_, faded_ / fadeSeconds_));
    // Setting the length to 0 stops onUpdate from coming here again. The time played becomes the
    // full length, so scripts read 2 after a fade of 2 seconds, not 2.01.
    faded_ = std::exchange(fadeSeconds_, 0.0f);
    manager().resetNormalMap();
}

void SceneAssets::setParticleSystemCulling(bool on) {
    cullsParticles_ = on;
    on ? enableParticleSystemCulling() : disableParticleSystemCulling();
}

void SceneAssets::enableParticleSystemCulling() {
    particles_.clear();
    for (const Ref<ParticleSystem>& system : sceneObject().getBelow<ParticleSystem>(true))
        particles_.push_back(system->owner());
    // Sphere i belongs to particles_[i], so both must keep the same size and order. The positions
    // are filled in by cullParticles.
    spheres_ = std::make_shared<CullingGroup::Spheres>(particles_.size());
    culling_.setSpheres(spheres_);
}

void SceneAssets::disableParticleSystemCulling() {
    culling_.dispose();
    particles_.clear();
}

void SceneAssets::cullParticles() {
    // Chosen again at every update, so a script may set or clear cullCamera at any time.
    culling_.setCamera(cullCamera ? cullCamera : DorvoCore::battleMiddleCam);
    for (std::size_t i = 0; i < particles_.size(); ++i) {
        const Ref<SceneObject> object = particles_[i];
        // An object that is gone keeps its place in the list, so that those after it still match
        // their spheres.
        if (!object) continue;
        (*spheres_)[i] = {object->transform().position(), 2};
        object->setActive(culling_.isVisible(i));
    }
}

Bytes SceneAssets::getByte2Data() const { return bytes ? bytes->bytes() : Bytes(); }

void SceneAssets::describe(ClassOf<SceneAssets>& it) {
    using Self = SceneAssets;
    it.extends<Component>();
    it.operation("enableParticleSystemCulling", &Self::enableParticleSystemCulling);
    it.operation("disableParticleSystemCulling", &Self::disableParticleSystemCulling);
    it.operation("reflashRender", &Self::reflashRender);
    it.operation("getByte2Data", &Self::getByte2Data);
    it.operation("setFuncTexLightMap", &Self::setFuncTexLightMap);
    it.operation("setFuncLerpValue", &Self::setFuncLerpValue);
    it.operation("meauseParticleSystem", &Self::meauseParticleSystem);
    it.field("camPos", &Self::camPos);
    it.field("camRot", &Self::camRot);
    it.field("fieldOfView", &Self::fieldOfView);
    it.field("rect", &Self::rect);
    it.field("orthographic", &Self::orthographic);
    it.field("lightEnabled", &Self::lightEnabled);
    it.field("bindcs", &Self::bindcs);
    it.field("near", &Self::near);
    it.field("far", &Self::far);
    it.field("backgroundColor", &Self::backgroundColor);
    it.field("bossCamPos", &Self::bossCamPos);
    it.field("bossCamRot", &Self::bossCamRot);
    it.field("bossFieldOfView", &Self::bossFieldOfView);
    it.field("distance", &Self::distance);
    it.field("height", &Self::height);
    it.field("bytes", &Self::bytes);
    it.field("cullCamera", &Self::cullCamera);
    it.property("m_playLerpValueTime", &Self::fadeSeconds_);
    it.property("m_curLerpValueTime", &Self::faded_);
    it.property("m_startValue", &Self::fadeStart_);
    it.property("m_endValue", &Self::fadeEnd_);
    // This field changes the flag alone; the property after it goes through the setter, which also
    // collects or drops the systems.
    it.field("_bEnableParticleSystemCulling", &Self::cullsParticles_);
    it.property("bEnableParticleSystemCulling", &Self::bEnableParticleSystemCulling, &Self::setParticleSystemCulling);
    it.property("m_DorvoSceneRenderManager", &Self::manager_);
}
DORVO_CLASS(SceneAssets);

}  // namespace dorvo
