#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Material;
class Texture2D;

/// Lights up the region of a face that is being shaped, and lets that fade.
class PinchFacePlayEffect : public Component {
public:
    static void describe(ClassOf<PinchFacePlayEffect>& it);
    void onUpdate() override;

    /// Takes the first material of the renderer on its object.
    void initMaterial();
    void setTexture(const Ref<Texture2D>& mask) { Mask1Tex2D = mask; }
    /// x, y and z choose among the mask's channels. Set `PlayTime` before each.
    void PlayEffect(Vector4 channels);

    Ref<Material> MergerMat;
    Ref<Texture2D> Mask1Tex2D;
    /// The seconds that are left. They run down whenever there is a material.
    float PlayTime = 2;

private:
    void show(const Ref<Texture2D>& mask, Vector4 channels);

    Vector4 maskChannel_{0};
};

}  // namespace dorvo
