#pragma once
#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

class Camera;
class DorvoUIRoot;
class SceneObject;

/// Where the mouse and the things of the 3D scenes show in the UI. Those places are points of the UI camera's world.
class DorvoCameraUtils {
public:
    static const Ref<DorvoUIRoot>& getRoot();

    /// A screen of exactly 4:3 shows a picture of 3:2 between two bars.
    static bool isLetterboxed();
    static constexpr float pictureAspect = 1.5f;
    /// The height of both bars together, in pixels.
    static float posY();

    /// Under the mouse, within the picture.
    static Vector3 getMousePosInUI();
    /// The same for the top left corner of a widget, which is to stay on the screen.
    static Vector3 getMousePosInUI2(const Ref<SceneObject>& object);
    /// Where a camera, or else the battle camera, shows a point; within the picture.
    static Vector3 worldToScreen(Vector3 point, const Ref<Camera>& camera = nullptr);
    /// Where the pop-up scene camera shows it.
    static Vector3 worldToScreen2(Vector3 point);
    /// Where the battle camera shows it, as far away as it is from that.
    static Vector3 bxWorldToScreen(Vector3 point);
    /// Whether the battle camera shows it.
    static bool inCamView(Vector3 point);

    /// Whether the player drags beside the UI, so that a camera may follow.
    static bool checkActivate();
    /// One turn nearer to 0 when it is more than one away.
    static float ClampAngle(float angle) { return angle < -360 ? angle + 360 : angle > 360 ? angle - 360 : angle; }
};

}  // namespace dorvo
