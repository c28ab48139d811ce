#pragma once
#include <cstdint>

#include "engine/scene/SceneObject.h"

namespace dorvo {

class Camera;

/// What the main scene holds ready for every 3D scene: the camera of the shadows, the one that clears the screen, and
/// the target of plot cameras; and how much detail the scenes show. The main scene may lack any of the three.
class SceneStage {
public:
    SceneStage();
    ~SceneStage();

    /// At the main scene's start.
    void setUp();

    /// There are no shadows without their camera, whatever is asked for.
    void setShadow(bool wanted);
    /// Takes effect on all below `root`, hidden or not. The low level has no shadows.
    void setRenderLevel(const Ref<SceneObject>& root, std::int32_t level);
    /// What receives shadows below a transform reads their settings again.
    static void refreshShadowComp(const Ref<Transform>& below);

    Ref<Transform> getPlotCameraTarget() { return plotCameraTarget_; }
    Ref<SceneObject> getLightCamera() { return lightCamera_; }
    Ref<SceneObject> getGameClearColorCameraGO();
    Ref<Camera> getGameClearColorCamera();

    bool bShadow = true;
    bool bRealTimeShadowCamera = false;

private:
    Ref<Transform> plotCameraTarget_;
    Ref<SceneObject> lightCamera_, clearColorCamera_;
};

}  // namespace dorvo
