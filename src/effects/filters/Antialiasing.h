#pragma once
#include "effects/filters/ImageEffectBase.h"

namespace dorvo {

class Material;

/// Beside a camera: smooths the steps of slanting edges in what it has drawn.
class Antialiasing : public ImageEffectBase {
public:
    static void describe(ClassOf<Antialiasing>& it);

    float edgeThreshold = 0.08f;  ///< the difference in brightness, from 0 to 1, that makes an edge

protected:
    void switchTo(bool on) override;
    bool isOn() const override { return bool(material_); }
    void draw(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

private:
    Ref<Material> material_;  // held while it is on
};

}  // namespace dorvo
