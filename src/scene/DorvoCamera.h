#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class Camera;

/// Tells the switch board which part its camera plays. All cameras but the UI's begin switched off.
class DorvoCamera : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoCamera>& it);
    void onCreated() override;

    static void add(const Ref<Camera>& camera);
    /// Some camera other than the UI's draws: a 3D scene is on screen.
    static bool checkCamEnabled();
    static std::vector<std::string> logCache();
    /// Switches the render cameras; only those that have something below them come on.
    static void setAllRenderCam(bool on);

    // Set in the scene.
    bool ui = false, battle = false, trail = false, popScene = false;
    bool renderCam1 = false, renderCam2 = false, renderCam3 = false;
    std::int32_t camIndex = 0;
    Ref<Camera> cam;

    static std::int32_t camTotal;
    static std::vector<Ref<Camera>> cams;  // in the order of their creation, destroyed ones too
};

}  // namespace dorvo
