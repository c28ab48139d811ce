/*
 * Keeps a character model in order from frame to frame and offers scripts switches for its shadow,
 * bones and shaders. onUpdate() drops a model left without a parent, rests silent lips, hands the
 * light's direction to the materials and repairs a shadow that is missing or lies in the wrong
 * parent. The shadow goes through resetRoleShadow(), whether the switch, a script or the update
 * asks for it. The descriptions at the end publish the data and operations to scripts.
 */
#include "scene/models/ModelInfoEditor.h"

#include <algorithm>

#include "engine/animation/BonePhysics.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/drawing/renderers/ParticleSystem.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/object/Finite.h"
#include "resources/ShaderManager.h"
#include "scene/models/ILipPlayer.h"
#include "scene/roles/DorvoRoleShadow.h"

namespace dorvo {
namespace {

// The test comes before the count goes up and asks for more than this number, so a model without a
// parent goes in its 62nd update, when update_n is 61.
constexpr std::int32_t framesWithoutParent = 60;

// Looks at one shared material for each renderer. Because materials are shared, the change shows
// wherever the same material is used, and a later renderer with that material is skipped, as its
// shader no longer has the old name. When the wanted shader isn't found, the material keeps the
// one it has.
template <class Kind>
void replaceShader(const SceneObject& model, const std::string& old, const std::string& wanted) {
    for (const Ref<Kind>& renderer : model.getBelow<Kind>(true)) {
        Ref<Material> material = renderer->sharedMaterial();
        if (!material || !material->shader() || material->shader()->name() != old) continue;
        if (Ref<Shader> shader = ShaderManager::Find(wanted)) material->setShader(shader);
    }
}

}  // namespace

void ModelInfoEditor::onUpdate() {
    // update_n counts every update, not just those without a parent. A model that loses its parent
    // after this many frames therefore goes at its next update.
    if (update_n > framesWithoutParent && !transform().parent()) sceneObject().destroy();
    // The count stops at the largest value, since going past it would be signed overflow.
    if (update_n < INT32_MAX) ++update_n;
    restSilentLips();
    passLightOn();
    if (_bEnableRoleShadow && !isShadowInPlace()) resetRoleShadow();
}

// This only switches the lips off. Whoever starts a sound has to enable the component again.
void ModelInfoEditor::restSilentLips() {
    Ref<ILipPlayer> player = as<ILipPlayer>(lip);
    if (flag4 && player && !player->isSounding()) lip->setEnabled(false);
}

void ModelInfoEditor::passLightOn() {
    if (!LightTransform) return;
    // The vector points from the model to the light, hence the minus. Its w of 0 makes it a
    // direction, not a position.
    Value toLight(Vector4(-LightTransform->forward(), 0));
    for (const Ref<Renderer>& renderer : sceneObject().getBelow<Renderer>())
        for (const Ref<Material>& material : renderer->sharedMaterials())
            if (material && material->get("_WorldLightDir") != toLight) material->set("_WorldLightDir", toLight);
}

// The new value must be stored before resetRoleShadow() reads it. std::exchange does so and
// returns the old one, so setting the same value again costs nothing.
void ModelInfoEditor::setEnableRoleShadow(bool enabled) {
    if (std::exchange(_bEnableRoleShadow, enabled) != enabled) resetRoleShadow();
}

// Switching off never creates a shadow, it only disables one that exists. Switching on places it
// first if need be, then gives it the light's angles and its shader.
void ModelInfoEditor::resetRoleShadow() {
    if (_bEnableRoleShadow && !isShadowInPlace()) placeRoleShadow();
    if (!m_DorvoRoleShadow) return;
    m_DorvoRoleShadow->setEnableShadow(_bEnableRoleShadow);
    if (!_bEnableRoleShadow) return;
    // The angles may have been set while there was no shadow to take them, or come straight from
    // the template. This passes them on and brings them into range.
    setShadowLightDir(eulerAngleX, eulerAngleY, eulerAngleZ);
    m_DorvoRoleShadow->resetShader();
}

/// In a copy of a model the shadow isn't set up yet.
bool ModelInfoEditor::isShadowInPlace() const {
    // The last test fails when the model has moved to another parent, and the next update then
    // places the shadow there.
    return m_DorvoRoleShadow && m_DorvoRoleShadow->m_Camera && shadowHolder_ == transform().parent();
}

// Without a "body" or a skinned mesh below it no shadow is made. isShadowInPlace() then stays
// false, so onUpdate() tries again each frame until the body is there. A shadow that exists is
// kept and only set up anew for the current parent.
void ModelInfoEditor::placeRoleShadow() {
    if (!m_DorvoRoleShadow) {
        Ref<Transform> body = transform().find("body");
        if (!body) return;
        std::vector<Ref<SkinnedMeshRenderer>> skins = body->sceneObject().getBelow<SkinnedMeshRenderer>(true);
        if (skins.empty()) return;
        m_DorvoRoleShadow = skins.front()->sceneObject().add<DorvoRoleShadow>();
    }
    shadowHolder_ = transform().parent();
    m_DorvoRoleShadow->init(shadowHolder_);
}

// Angles out of range are cut off, not wrapped: a y of -30 becomes 0, not 330, and an x of 100
// becomes 90. The angles are kept even without a shadow, for resetRoleShadow() to use.
void ModelInfoEditor::setShadowLightDir(float x, float y, float z) {
    finite(Vector3(x, y, z), "the light's direction");
    eulerAngleX = std::clamp(x, 0.0f, 90.0f);
    eulerAngleY = std::clamp(y, 0.0f, 360.0f);
    eulerAngleZ = z;
    if (m_DorvoRoleShadow) m_DorvoRoleShadow->setShadowLightDir(eulerAngleX, eulerAngleY, eulerAngleZ);
}

bool ModelInfoEditor::setBonePhysicsEnable(bool enabled) {
    // The list is made on the first call and kept, so bone components added later aren't reached.
    // Entries that have become empty are skipped below.
    if (!m_BonePhysics) m_BonePhysics = sceneObject().getAll<BonePhysics>();
    for (const Ref<BonePhysics>& bones : *m_BonePhysics)
        if (bones) bones->setEnabled(enabled);
    return true;
}

void ModelInfoEditor::replaceShader_SkinnedMeshRenderer(const std::string& old, const std::string& wanted) {
    replaceShader<SkinnedMeshRenderer>(sceneObject(), old, wanted);
}
void ModelInfoEditor::replaceShader_MeshRenderer(const std::string& old, const std::string& wanted) {
    replaceShader<MeshRenderer>(sceneObject(), old, wanted);
}
void ModelInfoEditor::replaceShader_ParticleSystem(const std::string& old, const std::string& wanted) {
    replaceShader<ParticleRenderer>(sceneObject(), old, wanted);
}

void ModelInfo::describe(ClassOf<ModelInfo>& it) {
    it.extends<Object>();
    it.module("ModelInfoEditor");
    it.constructor<>();
    it.field("name", &ModelInfo::name);
    it.field("hitPoint", &ModelInfo::hitPoint);
}

void animInfo::describe(ClassOf<animInfo>& it) {
    it.extends<Object>();
    it.module("ModelInfoEditor");
    it.constructor<>();
    it.field("name", &animInfo::name);
    it.field("url", &animInfo::url);
}

void ModelInfoEditor::describe(ClassOf<ModelInfoEditor>& it) {
    it.extends<Component>();
    it.field("modelInfos", &ModelInfoEditor::modelInfos);
    it.field("animInfos", &ModelInfoEditor::animInfos);
    it.field("materials", &ModelInfoEditor::materials);
    it.field("visibleObject", &ModelInfoEditor::visibleObject);
    it.field("meshData", &ModelInfoEditor::meshData);
    it.field("headBone", &ModelInfoEditor::headBone);
    it.field("leftHandBone", &ModelInfoEditor::leftHandBone);
    it.field("rightHandBone", &ModelInfoEditor::rightHandBone);
    it.field("xiongBone", &ModelInfoEditor::xiongBone);
    it.field("weaponBone", &ModelInfoEditor::weaponBone);
    it.field("weaponBone2", &ModelInfoEditor::weaponBone2);
    it.field("leftFoot", &ModelInfoEditor::leftFoot);
    it.field("rightFoot", &ModelInfoEditor::rightFoot);
    it.field("LightTransform", &ModelInfoEditor::LightTransform);
    it.field("eulerAngleX", &ModelInfoEditor::eulerAngleX);
    it.field("eulerAngleY", &ModelInfoEditor::eulerAngleY);
    it.field("eulerAngleZ", &ModelInfoEditor::eulerAngleZ);
    // Writing this field changes the flag alone, and switching on takes effect in the next update.
    // The property below goes through the setter, which acts at once.
    it.field("_bEnableRoleShadow", &ModelInfoEditor::_bEnableRoleShadow);
    it.property("bEnableRoleShadow", &ModelInfoEditor::bEnableRoleShadow, &ModelInfoEditor::setEnableRoleShadow);
    it.field("m_DorvoRoleShadow", &ModelInfoEditor::m_DorvoRoleShadow);
    it.field("lip", &ModelInfoEditor::lip);
    it.property("update_n", &ModelInfoEditor::update_n);
    // One switch shared by all models, as the member is static.
    it.variable("flag4", &flag4);
    it.operation("onUpdate", &ModelInfoEditor::onUpdate);
    it.operation("resetRoleShadow", &ModelInfoEditor::resetRoleShadow);
    it.operation("setShadowLightDir", &ModelInfoEditor::setShadowLightDir);
    it.operation("setBonePhysicsEnable", &ModelInfoEditor::setBonePhysicsEnable);
    it.operation("replaceShader_SkinnedMeshRenderer", &ModelInfoEditor::replaceShader_SkinnedMeshRenderer);
    it.operation("replaceShader_MeshRenderer", &ModelInfoEditor::replaceShader_MeshRenderer);
    it.operation("replaceShader_ParticleSystem", &ModelInfoEditor::replaceShader_ParticleSystem);
    it.holds(&ModelInfoEditor::m_BonePhysics, &ModelInfoEditor::shadowHolder_);
}
DORVO_CLASS(ModelInfo);
DORVO_CLASS(animInfo);
DORVO_CLASS(ModelInfoEditor);

}  // namespace dorvo
