#pragma once
#include "engine/drawing/CameraHooks.h"
#include "engine/scene/Component.h"

namespace dorvo {

class CommandList;
class Material;
class Mesh;
class SkinnedMeshRenderer;

/// The shadow of the skinned mesh on its object. A camera of its own looks at the character from the light and draws
/// its depth; a plane under its feet darkens where it lies behind that. There are none at the low render level.
///
/// Where the mesh is one of several that the `SkinnedMeshCombiner` has put on a character, the shadow is of them all.
/// Plane, camera and depth texture go with it.
class DorvoRoleShadow : public Component, public WillRenderListener {
public:
    static void describe(ClassOf<DorvoRoleShadow>& it);
    void onWillRender(Camera&) override { renderShadowPass(); }
    void onDisabled() override { forgetPose(); }
    void dropListeners() override;

    /// Makes what is still missing, below the character's holder, and puts the light at (45, 45, 0).
    void init(const Ref<Transform>& parent);
    /// In degrees, as a camera would be turned to look where the light goes. Only after `init`.
    void setShadowLightDir(float x, float y, float z);

    bool enableShadow() const { return enableShadow_; }
    void setEnableShadow(bool enable);
    /// Shows or hides it by the switch and the render level.
    void resetShadow();
    /// The same, with the plane's shader for that level.
    void resetShader();

    /// Hands the pose of this moment to the depth camera.
    void renderShadowPass();

    /// A depth texture of its own, not one from the pool.
    static inline bool flag2 = false;

    Ref<Transform> m_parentTF;
    Ref<RenderTexture> m_texShadowMap;
    Ref<CommandList> m_CommandBuffer;
    Ref<Camera> m_Camera;
    Ref<SceneObject> m_shadowPlane;
    Ref<Material> m_materialShadowPanel, m_materialShadowRole;
    Ref<SkinnedMeshRenderer> m_skin;
    Ref<Mesh> m_mesh;

private:
    void makePlane();
    void makeTarget();
    void makeCamera();
    bool isComplete() const;
    bool isShown() const;
    void forgetPose();
    void cast(SkinnedMeshRenderer& skin, const Ref<Mesh>& pose);
    void castOtherParts();

    Ref<RenderTexture> borrowed_;  // from the pool
    std::vector<Ref<Mesh>> otherPoses_;
    bool enableShadow_ = true;
};

}  // namespace dorvo
