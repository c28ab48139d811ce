/*
 * Draws a character's shadow in two steps: the baked poses of its skinned meshes are recorded in a
 * command list, which a camera at the light draws into a depth texture, and the material of a
 * plane below the character reads that texture. init has to come first, as it makes the parts that
 * the other methods share. From then on renderShadowPass replaces the recorded poses with those of
 * the moment. The switch and the render level together decide whether plane and camera are active.
 */
#include "scene/roles/DorvoRoleShadow.h"

#include <glm/gtc/quaternion.hpp>

#include "engine/drawing/CommandList.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "resources/ShaderManager.h"
#include "scene/RenderLevel.h"
#include "scene/roles/SkinnedMeshManifest.h"

namespace dorvo {
namespace {

constexpr int shadowSize = 128;
// Also sets the far plane of the camera, so the two change together.
constexpr float lightDistance = 50;
constexpr const char* planeShader = "dorvo/DorvoReceiveShadow";

Ref<Material> materialOf(const std::string& shader, const std::string& name) {
    Ref<Material> material = create<Material>(ShaderManager::Find(shader));
    material->setName(name);
    return material;
}

/// On what a shadow puts below the holder. With a copy of the holder come parts that no shadow knows: that of the
/// copied character makes its own.
class ShadowPart : public Component {
public:
    static void describe(ClassOf<ShadowPart>& it) { it.extends<Component>(); }
    void onCreated() override {
        // makePart sets the flag on its own parts. A part that arrives without it came with a
        // copied character and removes itself.
        if (isKnown) return;
        sceneObject().setActive(false);
        sceneObject().destroy();
    }

    // It is not registered in describe. A copy has to begin with false, or onCreated could not
    // tell it from a part made here.
    bool isKnown = false;
};

Ref<SceneObject> makePart(const char* name, const Ref<Transform>& parent) {
    // It has to stay open until isKnown is set below, or onCreated would take the new part for a
    // copy and destroy it.
    SceneObject::Assembly assembly;
    Ref<SceneObject> part = SceneObject::make(name);
    part->add<ShadowPart>()->isKnown = true;
    part->transform().setParent(parent);
    return part;
}

}  // namespace

void DorvoRoleShadow::init(const Ref<Transform>& parent) {
    m_parentTF = parent;
    if (!m_mesh) m_mesh = dorvo::create<Mesh>();
    // If the object has no skinned renderer, m_skin stays empty and isComplete keeps
    // renderShadowPass from doing anything.
    if (!m_skin) {
        m_skin = sceneObject().get<SkinnedMeshRenderer>();
        m_materialShadowRole = materialOf("dorvo/DorvoRoleDepthShader", "DorvoRoleShadowMaterial");
    }
    if (!m_shadowPlane) makePlane();
    // The texture and the command list come before the camera, because makeCamera hands both to
    // it.
    if (!m_texShadowMap) makeTarget();
    if (!m_CommandBuffer) (m_CommandBuffer = dorvo::create<CommandList>())->setName("DorvoRoleShadowCB");
    if (!m_Camera) makeCamera();
    // Parts from an earlier call are kept, so they have to be moved below the new parent here.
    for (Transform* part : {&m_shadowPlane->transform(), &m_Camera->transform()}) part->setParent(parent);
    // The light has to be in place before the matrix is read from the camera in the next line.
    setShadowLightDir(45, 45, 0);
    m_materialShadowPanel->setMatrix("_MatrixShadow", m_Camera->worldToClip());
    m_materialShadowPanel->set("_ShadowSize", shadowSize);
    m_materialShadowPanel->set("_DepthTex", m_texShadowMap);
}

void DorvoRoleShadow::makePlane() {
    m_shadowPlane = makePart("Plane", m_parentTF);
    m_shadowPlane->setLayer(sceneObject().layer());
    Transform& place = m_shadowPlane->transform();
    // Slightly raised, so that the plane does not lie in the same place as a floor at the height
    // of the holder.
    place.setLocalPosition({0, 0.025f, 0});
    place.setLocalScale(Vector3(0.4f));
    m_materialShadowPanel = materialOf(planeShader, "DorvoPanelShadowMaterial");
    Ref<MeshRenderer> renderer = m_shadowPlane->add<MeshRenderer>();
    renderer->setMesh(Mesh::plane());
    renderer->setSharedMaterial(m_materialShadowPanel);
}

void DorvoRoleShadow::makeTarget() {
    constexpr auto format = RenderTexture::Format::depth;
    // Only a texture from the pool is also noted in borrowed_, which tells dropListeners what to
    // give back.
    if (flag2)
        m_texShadowMap = dorvo::create<RenderTexture>(shadowSize, shadowSize, 24, format);
    else
        m_texShadowMap = borrowed_ = RenderTexture::temporary(shadowSize, shadowSize, 24, format);
    m_texShadowMap->setName("rt");
    // A camera that is already there would otherwise go on drawing into its former target.
    if (m_Camera) m_Camera->setTarget(m_texShadowMap);
}

void DorvoRoleShadow::makeCamera() {
    m_Camera = makePart("camera", m_parentTF)->add<Camera>();
    // The camera draws no objects of the scene by itself, only what is in the command list.
    m_Camera->cullingMask = 0;
    m_Camera->orthographic = true;
    m_Camera->orthographicSize = 1.5f;
    m_Camera->clear = Camera::Clear::depth;
    m_Camera->nearPlane = 0.3f;
    // The holder is 50 away from the camera, so the depth reaches 2 beyond it.
    m_Camera->farPlane = lightDistance + 2;
    m_Camera->occlusionCulling = false;
    m_Camera->setTarget(m_texShadowMap);
    m_Camera->addCommands(m_CommandBuffer);
}

void DorvoRoleShadow::setShadowLightDir(float x, float y, float z) {
    Transform& light = m_Camera->transform();
    light.setLocalEulerAngles({x, y, z});
    // The camera backs off from the holder along its own view direction, so it faces the holder at
    // any angle. With angles of 0 it stands at (0, 0, -50).
    light.setLocalPosition(light.localRotation() * Vector3(0, 0, -lightDistance));
}

bool DorvoRoleShadow::isComplete() const {
    return m_CommandBuffer && m_Camera && m_skin && m_mesh && m_materialShadowPanel && m_materialShadowRole;
}

bool DorvoRoleShadow::isShown() const { return enableShadow_ && !RenderLevel::isLow(); }

void DorvoRoleShadow::forgetPose() {
    if (m_CommandBuffer) m_CommandBuffer->clear();
}

void DorvoRoleShadow::renderShadowPass() {
    if (!isShown() || !isComplete()) return;
    // Drawing adds to the list, so without this the poses of earlier passes would be drawn as
    // well.
    forgetPose();
    // The camera moves with the holder and can be turned by setShadowLightDir, so the matrix from
    // init does not stay right.
    m_materialShadowPanel->setMatrix("_MatrixShadow", m_Camera->worldToClip());
    cast(*m_skin, m_mesh);
    castOtherParts();
}

void DorvoRoleShadow::cast(SkinnedMeshRenderer& skin, const Ref<Mesh>& pose) {
    skin.bake(*pose);
    m_CommandBuffer->drawMesh(pose, skin.transform().localToWorld(), m_materialShadowRole);
}

void DorvoRoleShadow::castOtherParts() {
    std::vector<Ref<SkinnedMeshRenderer>> parts;
    if (const auto* manifest = m_skin->sceneObject().getAbove<SkinnedMeshManifest>()) parts = manifest->MeshRenderers;
    // The erase does two things: it takes out the mesh that is already cast, and its count tells
    // whether that mesh belongs to the character. Of A, B and C with B as m_skin, A and C are
    // left.
    if (std::erase(parts, m_skin) == 0) parts.clear();  // it is something that the character only carries
    std::erase_if(parts, [](const Ref<SkinnedMeshRenderer>& part) { return !part || !part->isRunning(); });
    // Meshes from the last pass are used again by their place. Each part needs its own, because
    // the list still refers to it when the next part is baked.
    otherPoses_.resize(parts.size());
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (!otherPoses_[i]) otherPoses_[i] = dorvo::create<Mesh>();
        cast(*parts[i], otherPoses_[i]);
    }
}

void DorvoRoleShadow::setEnableShadow(bool enable) {
    enableShadow_ = enable;
    resetShadow();
}

void DorvoRoleShadow::resetShadow() {
    if (m_shadowPlane) m_shadowPlane->setActive(isShown());
    if (m_Camera) m_Camera->sceneObject().setActive(isShown());
    // While the shadow is hidden renderShadowPass returns early, so an old pose would otherwise
    // stay in the list.
    forgetPose();
}

void DorvoRoleShadow::resetShader() {
    if (!enableShadow_ || !isComplete()) return;
    RenderLevel::setShader(*m_materialShadowPanel, planeShader);
    resetShadow();
}

void DorvoRoleShadow::dropListeners() {
    setEnableShadow(false);  // they must not use the texture once more, when the next character has it
    // Plane and camera hang below the holder and not below this object, so they have to be
    // destroyed separately.
    if (m_shadowPlane) m_shadowPlane->destroy();
    if (m_Camera) m_Camera->sceneObject().destroy();
    RenderTexture::giveBack(borrowed_);
    releaseHeld();
}

void DorvoRoleShadow::describe(ClassOf<DorvoRoleShadow>& it) {
    using Self = DorvoRoleShadow;
    it.extends<Component>();
    for (const char* name : {"renderShadowPass", "OnWillRenderObject"}) it.operation(name, &Self::renderShadowPass);
    it.operation("init", &Self::init);
    it.operation("resetShadow", &Self::resetShadow);
    it.operation("setShadowLightDir", &Self::setShadowLightDir);
    it.operation("resetShader", &Self::resetShader);
    it.property("m_parentTF", &Self::m_parentTF);
    it.property("m_texShadowMap", &Self::m_texShadowMap);
    it.property("m_CommandBuffer", &Self::m_CommandBuffer);
    it.property("m_Camera", &Self::m_Camera);
    for (const char* name : {"m_shadowPlane", "m_shadowGO"}) it.property(name, &Self::m_shadowPlane);
    it.property("m_materialShadowPanel", &Self::m_materialShadowPanel);
    it.property("m_materialShadowRole", &Self::m_materialShadowRole);
    it.property("m_skin", &Self::m_skin);
    it.property("m_mesh", &Self::m_mesh);
    it.variable("flag2", &Self::flag2);
    // The field writes the member directly, while the property below goes through setEnableShadow
    // and shows or hides the shadow at once.
    it.field("_enableShadow", &Self::enableShadow_);
    it.property("enableShadow", &Self::enableShadow, &Self::setEnableShadow);
    it.holds(&Self::borrowed_, &Self::otherPoses_);
}
DORVO_CLASS(DorvoRoleShadow);

}  // namespace dorvo
