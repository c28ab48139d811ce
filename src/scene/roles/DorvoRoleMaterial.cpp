/*
 * Gives the renderer of its object private copies of its materials, then sets on them the shader,
 * the textures and the numbers that the chosen effect needs. The operations go through myAwake,
 * which refills materials_ before the other steps write to it, so they reach what the renderer
 * shows now. A dissolve lasts over several frames: playDissolved sets its clock to 0 and onUpdate
 * moves it on until it falls back to -1.
 */
#include "scene/roles/DorvoRoleMaterial.h"

#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/time/Clock.h"
#include "resources/ShaderManager.h"
#include "scene/DorvoRoleEffectEnum.h"
#include "scene/RenderLevel.h"

namespace dorvo {
namespace {

using Effect = DorvoRoleEffectEnum;
constexpr float dissolveSeconds = 1.2f;

}  // namespace

void DorvoRoleMaterial::onStart() {
    resetShader();
    effectID == Effect::Effect_Dissolved ? playDissolved() : resetEffect(false);
}

void DorvoRoleMaterial::onUpdate() {
    // A negative time means that nothing dissolves, so frames without a dissolve cost only this
    // test.
    if (dissolvedTime_ < 0) return;
    dissolvedTime_ += static_cast<float>(Clock::delta());
    for (const Ref<Material>& material : materials_)
        if (material) material->set("_DissolvedTime", dissolvedTime_);
    // The materials have already received a time of 1.2 or more and keep it, so the mesh stays
    // dissolved. Only the clock goes back to -1, which the next resetEffect then writes to them.
    if (dissolvedTime_ >= dissolveSeconds) dissolvedTime_ = -1;
}

void DorvoRoleMaterial::myAwake() {
    Renderer* renderer = sceneObject().get<SkinnedMeshRenderer>();
    if (!renderer) renderer = sceneObject().get<MeshRenderer>();
    // Without a renderer materials_ keeps what it had.
    if (!renderer) return;
    std::vector<Ref<Material>> slots = renderer->sharedMaterials();
    materials_.clear();
    // The loop works on references, so each copy takes the place of its original. An empty slot
    // stays in slots, which keeps the others at their sub-meshes, but is left out of materials_.
    for (Ref<Material>& slot : slots)
        if (slot) materials_.push_back(slot = dorvo::create<Material>(*slot));
    renderer->setSharedMaterials(slots);
}

void DorvoRoleMaterial::resetEffect(bool shaderToo) {
    // Both ways run myAwake once, since resetShader calls it itself.
    shaderToo ? resetShader() : myAwake();
    for (const Ref<Material>& material : materials_) resetEffectOne(*material);
}

void DorvoRoleMaterial::resetShader() {
    myAwake();
    for (const Ref<Material>& material : materials_) resetShaderOne(*material);
}

void DorvoRoleMaterial::resetShaderOne(Material& material) const {
    if (!isNewShader) {
        // The blend for character creation needs all three conditions. With isCreateRoleAlphaBlend
        // set but the level below high, the opaque shader is taken unless isAlphaBlend asks for
        // the other.
        const bool blends = isAlphaBlend || (isCreateRoleAlphaBlend && isCreateRoleState_ && RenderLevel::isHigh());
        RenderLevel::setShader(material, blends ? "dorvo/DorvoRoleShaderAlphaBlend" : "dorvo/DorvoRoleShader");
    } else if (Ref<Shader> shader = material.shader() ? ShaderManager::Find(material.shader()->name()) : nullptr) {
        material.setShader(shader);
    }
    material.set("_FunctionVector", functionVector());
}

Ref<Texture> DorvoRoleMaterial::diffuseFor(const Material& material) const {
    if (Ref<Texture> own = material.texture("_MainTex")) return own;
    // Index 0 stands for mainTex, so the list is read one place lower: with two entries
    // getDiffuseTexNum gives 3, index 2 reads diffuseTexs[1], and 3 falls back to mainTex. The
    // range is tested here too, because the index is also a registered field and the list can
    // change after it was set.
    const bool isAlternative = useDiffuseTexIndex_ >= 1 && useDiffuseTexIndex_ < getDiffuseTexNum();
    return isAlternative ? diffuseTexs[useDiffuseTexIndex_ - 1] : mainTex;
}

void DorvoRoleMaterial::resetEffectOne(Material& material) const {
    material.set("_FunctionVector", functionVector());
    // An effect outside the range gets the function vector but no textures.
    if (effectID < Effect::Effect_Default || effectID > Effect::Effect_Dissolved) return;
    material.set("_MainTex", diffuseFor(material));
    if (effectID == Effect::Effect_BlinnPhong) {
        material.set("_FuncTex", specTex);
        material.set("_ReflTex", reflTex);
    } else if (effectID == Effect::Effect_Dissolved) {
        material.set("_FuncTex", dissTex);
        material.set("_DissolvedTime", dissolvedTime_);
    }
}

void DorvoRoleMaterial::playDissolved() {
    // The clock and the effect come before resetEffect, which copies both into the materials.
    dissolvedTime_ = 0;
    effectID = Effect::Effect_Dissolved;
    resetEffect(false);
}

void DorvoRoleMaterial::playBright() {
    myAwake();
    isPlayingBright_ = true;
}

void DorvoRoleMaterial::setUseDiffuseIndex(std::int32_t index) {
    // An index out of range leaves the old choice as it is.
    if (diffuseTexs.empty())
        useDiffuseTexIndex_ = 0;
    else if (index >= 0 && index < getDiffuseTexNum())
        useDiffuseTexIndex_ = index;
    resetEffect(false);
}

void DorvoRoleMaterial::setCreateRoleState(bool on) {
    isCreateRoleState_ = on;
    // The shader has to be chosen again too, since this state is part of the choice between
    // blending and opaque.
    resetEffect(true);
}

void DorvoRoleMaterial::describe(ClassOf<DorvoRoleMaterial>& it) {
    using Self = DorvoRoleMaterial;
    it.extends<Component>();
    it.operation("getDiffuseTexNum", &Self::getDiffuseTexNum);
    it.operation("setUseDiffuseIndex", &Self::setUseDiffuseIndex);
    it.operation("resetEffect", &Self::resetEffect);
    it.operation("resetShader", &Self::resetShader);
    it.operation("playDissolved", &Self::playDissolved);
    it.operation("playBright", &Self::playBright);
    // Registers one member twice: "_effectID" becomes the field "effectID" and the property
    // "_effectID".
    auto underBothNames = [&](std::string_view name, auto member) {
        it.field(name.substr(1), member);
        it.property(name, member);
    };
    underBothNames("_effectID", &Self::effectID);
    underBothNames("_isAlphaBlend", &Self::isAlphaBlend);
    underBothNames("_bEdge", &Self::bEdge);
    underBothNames("_bOutLine", &Self::bOutLine);
    underBothNames("_inBattle", &Self::inBattle);
    it.field("isCreateRoleAlphaBlend", &Self::isCreateRoleAlphaBlend);
    it.field("isNewShader", &Self::isNewShader);
    it.field("mainTex", &Self::mainTex);
    it.field("specTex", &Self::specTex);
    it.field("dissTex", &Self::dissTex);
    it.field("reflTex", &Self::reflTex);
    it.field("diffuseTexs", &Self::diffuseTexs);
    it.field("useDiffuseTexIndex", &Self::useDiffuseTexIndex_);
    it.property("isCreateRoleState", &Self::isCreateRoleState, &Self::setCreateRoleState);
    it.holds(&Self::materials_);
}
DORVO_CLASS(DorvoRoleMaterial);

}  // namespace dorvo
