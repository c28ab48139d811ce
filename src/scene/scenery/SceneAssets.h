#pragma once
#include "engine/drawing/CullingGroup.h"

namespace dorvo {

class DorvoSceneRenderManager;
class TextAsset;

/// On the root of a piece of scenery. It tells scripts how the scene wants to be looked at, fits it to the render
/// level, fades its light, and hides the particles that nobody sees.
class SceneAssets : public Component {
public:
    static void describe(ClassOf<SceneAssets>& it);
    void onStart() override;
    void onUpdate() override;
    void dropListeners() override;

    /// Shaders, and the groups of effects in "sc/ef" or "ef": "g" shows at the high level only, "z" not at the low one.
    void reflashRender();
    /// Takes away particles by the render level, each time anew.
    void meauseParticleSystem();

    /// The set of lightmaps that the next fade leads to.
    void setFuncTexLightMap(std::int32_t set);
    /// Fades in game time. Then the materials are as they were: by then the scripts show that set itself.
    void setFuncLerpValue(float start, float end, float seconds);

    bool bEnableParticleSystemCulling() const { return cullsParticles_; }
    void setParticleSystemCulling(bool on);
    /// Collects the particle systems below it anew. They are culled only while the switch is on.
    void enableParticleSystemCulling();
    /// They stay as they are.
    void disableParticleSystemCulling();

    Bytes getByte2Data() const;

    // For the scripts.
    Vector3 camPos{0}, camRot{0}, bossCamPos{0}, bossCamRot{0};
    float fieldOfView = 0, bossFieldOfView = 0, near = 0, far = 0;
    float distance = 9, height = 4;
    Rect rect;
    Color backgroundColor{0, 0, 0, 0};
    bool orthographic = false, lightEnabled = false;
    std::vector<std::string> bindcs;
    Ref<TextAsset> bytes;

    /// None is the main camera of 3D scenes.
    Ref<Camera> cullCamera;

private:
    DorvoSceneRenderManager& manager();
    void cullParticles();
    void fade();

    Ref<DorvoSceneRenderManager> manager_;
    float fadeSeconds_ = 0, faded_ = 0, fadeStart_ = 0, fadeEnd_ = 0;  // none runs while it has no seconds
    bool cullsParticles_ = false;
    CullingGroup culling_;
    std::vector<Ref<SceneObject>> particles_;
    std::shared_ptr<CullingGroup::Spheres> spheres_;  // one for each
};

}  // namespace dorvo
