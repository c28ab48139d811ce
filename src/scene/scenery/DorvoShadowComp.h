#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Material;

/// Lets the mesh on its object show the shadows that the scene's light camera sees. It sets the renderer's shared
/// material, and with that all others who have it.
class DorvoShadowComp : public Component {
public:
    static void describe(ClassOf<DorvoShadowComp>& it);
    void onStart() override;
    /// In an editor it follows a light that moves, while the main component asks for that.
    void onUpdate() override;

    /// For the render level. A surface that shows nothing but shadows is hidden at the low one.
    void resetShader();
    /// From where the light camera is now. Without an active one there are no shadows.
    void resetShadowParam();

    bool isAlphaBlend = false;
    Ref<SceneObject> lightCamera;  // found by that name unless it is set
    Ref<Material> material;

private:
    /// False without a material.
    bool myAwake();

    std::string firstShader_;
};

}  // namespace dorvo
