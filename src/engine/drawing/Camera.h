#pragma once
#include <vector>

#include "engine/scene/Ray.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

class CommandList;
class RenderTexture;

/// Looks along its object's forward axis. What it sees is drawn over what cameras of lower depth have drawn.
///
/// Screen points are pixels from the bottom left of its target, viewport points go from 0 to 1; their z is the distance
/// in front of the camera. Components hook into its drawing through `CameraHooks.h`.
class Camera : public Component {
public:
    static void describe(ClassOf<Camera>& it);

    /// The first running camera whose object has the tag "MainCamera"; none when there is none.
    static Ref<Camera> main();
    /// The running ones, by depth.
    static std::vector<Ref<Camera>> all();

    enum class Clear { sky = 1, color = 2, depth = 3, nothing = 4 };
    Clear clear = Clear::color;
    Color background{0.19f, 0.3f, 0.47f, 0};
    bool orthographic = false;
    /// Half the height of what it sees.
    float orthographicSize = 5;
    /// From bottom to top, in degrees, unless it is orthographic.
    float fieldOfView = 60;
    float nearPlane = 0.3f, farPlane = 1000;
    /// The layers that it sees, one bit each.
    std::int32_t cullingMask = -1;
    bool occlusionCulling = true;

    float depth() const { return depth_; }
    void setDepth(float depth);
    /// What it draws into; none is the screen. While that is a destroyed texture it draws nothing.
    const Ref<RenderTexture>& target() const { return target_; }
    void setTarget(const Ref<RenderTexture>& target) { target_ = target; }
    /// Its part of that, from 0 to 1.
    const Rect& viewport() const { return viewport_; }
    void setViewport(Rect viewport);
    /// The same in pixels.
    Rect pixelRect() const;
    float aspect() const;

    bool sees(const SceneObject& object) const { return cullingMask >> (object.layer() & 31) & 1; }

    /// From the world to the camera, which looks along its negative z-axis.
    Matrix worldToCamera() const;
    /// From the camera to the cube from -1 to 1 that is drawn.
    Matrix projection() const;
    /// Both in one. They are the same for a texture as for the screen.
    Matrix worldToClip() const;

    Vector3 worldToScreen(Vector3 point) const;
    Vector3 screenToWorld(Vector3 point) const;
    Vector3 worldToViewport(Vector3 point) const;
    Vector3 viewportToWorld(Vector3 point) const;
    Ray screenToRay(Vector2 point) const;

    const std::vector<Ref<CommandList>>& commandLists() const { return commandLists_; }
    void addCommands(const Ref<CommandList>& list);
    void removeCommands(const Ref<CommandList>& list);

    /// For its image effects, while `offersDepth` is on: what it has drawn in this frame, for a `DepthSampler`.
    Ref<RenderTexture> depthTexture() const { return offersDepth ? image_ : nullptr; }
    bool offersDepth = false;

    void dropListeners() override { commandLists_.clear(), image_ = nullptr; }

private:
    friend class Rendering;

    Ref<RenderTexture> target_;
    Ref<RenderTexture> image_;  // what it draws into while it has image effects
    std::vector<Ref<CommandList>> commandLists_;
    float depth_ = 0;
    Rect viewport_{0, 0, 1, 1};
};

}  // namespace dorvo
