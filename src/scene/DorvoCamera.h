#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class Camera;
class RadialBlur;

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
    /// On a screen of 4:3, narrows a camera to a band of 3:2.
    static void setCameraAdjust(const Ref<Camera>& camera);

    /// Whether the screen is cleared after the UI camera has drawn, as the three statics below say.
    static bool enableDorvoCameraClear() { return m_enableDorvoCameraClear; }
    static void setEnableDorvoCameraClear(bool enabled);
    static void OnUICameraPostRender(const Ref<Camera>& camera);

    /// Begins a blur from nothing. Whoever asked for it lets it grow, with one `update_RadialBlue` a frame.
    void add_RadialBlur(float cutOff);
    void update_RadialBlue();
    void remove_RadialBlue();

    // Set in the scene.
    bool ui = false, battle = false, trail = false, popScene = false;
    bool renderCam1 = false, renderCam2 = false, renderCam3 = false;
    std::int32_t camIndex = 0;
    Ref<Camera> cam;

    static std::int32_t camTotal;
    static std::vector<Ref<Camera>> cams;  // in the order of their creation; some may be destroyed
    static inline bool bClearDepth = true, bClearColor = false;
    static inline Color clearColor{0, 0, 0, 1};
    // What the blur grows to, and in how many seconds.
    static inline float radBlue_maxDist = 0.35f, radBlue_strength = 3, radBlue_time = 1.8f;

private:
    void becomeBattleCamera();
    void becomeTrailCamera();

    Ref<RadialBlur> radBlue_;
    static inline bool m_enableDorvoCameraClear = false;
};

}  // namespace dorvo
