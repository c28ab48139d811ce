#pragma once
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class Camera;
class LineRenderer;
class Shader;

/// Lets the player draw a trail with a finger, or with the right mouse button. When that is lifted, what the trail
/// camera has filmed goes to the scripts as a PNG file, and `TrailCamera` switches both off.
class DrawLine : public Component {
public:
    static void describe(ClassOf<DrawLine>& it);

    /// Frees the trail camera's texture. It gets it back with the next trail.
    void release();

    void onCreated() override { _Init(); }
    void onEnabled() override;
    void onUpdate() override;
    void onDisabled() override { abandon(); }

    Ref<Camera> cam;     // the trail lies in front of it, and moves with it
    Ref<Camera> camRaw;  // films it
    Ref<Shader> shader;

private:
    void _Init();
    /// False at the end of a tap, which is all for this frame.
    bool followFinger();
    void followMouse();
    void addPoint(Vector2 onScreen);
    void buildPng();
    void abandon();
    void erase();

    Ref<LineRenderer> line;
    std::vector<Vector3> pointsList;  // from the position of `cam`
    bool isTouchPressed = false;      // from the first movement on: a tap draws nothing
    bool isMousePressed = false;
};

}  // namespace dorvo
