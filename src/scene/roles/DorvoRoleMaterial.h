#pragma once
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class Material;
class Texture;

/// The look of the mesh on its object: the shader for the render level, and one of three effects.
///
/// Each operation gives the renderer new copies of its materials, with all that was set in them. Whoever holds the old
/// ones has to ask again. After changing a field, call `resetEffect`.
class DorvoRoleMaterial : public Component {
public:
    static void describe(ClassOf<DorvoRoleMaterial>& it);
    void onStart() override;
    void onUpdate() override;

    void resetEffect(bool shaderToo);
    void resetShader();
    /// It is gone after 1.2 seconds, and back with the next `resetEffect`.
    void playDissolved();
    /// Only noted: no shader flashes.
    void playBright();

    /// For materials without a main texture: 0 is `mainTex`, the others count through `diffuseTexs`.
    void setUseDiffuseIndex(std::int32_t index);
    std::int32_t getDiffuseTexNum() const { return static_cast<std::int32_t>(diffuseTexs.size()) + 1; }

    /// In the scene where characters are created. It takes effect at once.
    bool isCreateRoleState() const { return isCreateRoleState_; }
    void setCreateRoleState(bool on);

    std::int32_t effectID = 0;  // of `DorvoRoleEffectEnum`
    bool isAlphaBlend = false;
    bool isCreateRoleAlphaBlend = false;  // the same, but only while it is created, at the high level
    bool isNewShader = false;             // the materials keep their own shaders
    bool bEdge = false;
    bool bOutLine = false, inBattle = false;  // for the scripts
    Ref<Texture> mainTex, specTex, dissTex, reflTex;
    std::vector<Ref<Texture>> diffuseTexs;

private:
    /// Gives the renderer copies of its materials.
    void myAwake();
    void resetShaderOne(Material& material) const;
    void resetEffectOne(Material& material) const;
    Vector4 functionVector() const { return {effectID, bEdge, 0, 0}; }
    Ref<Texture> diffuseFor(const Material& material) const;

    std::vector<Ref<Material>> materials_;  // its copies, without the empty slots
    std::int32_t useDiffuseTexIndex_ = 0;
    float dissolvedTime_ = -1;  // below 0 while nothing dissolves
    bool isCreateRoleState_ = false;
    bool isPlayingBright_ = false;
};

}  // namespace dorvo
