#pragma once
#include "engine/drawing/CameraHooks.h"
#include "engine/scene/Component.h"

namespace dorvo {

class Material;

/// Smears what its camera has drawn along the rays from its middle, the more the farther out: the look of speed.
class RadialBlur : public Component, public ImageEffect {
public:
    static void describe(ClassOf<RadialBlur>& it);
    void onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

    // Lengths are shares of the picture.
    float cutOff = 0;          // so far from the middle it stays sharp
    float sampleDistance = 1;  // a streak is a fifth of this long
    float sampleStrength = 2;  // how fast the streaks take over beyond the cut-off

private:
    Ref<Material> material_;
};

}  // namespace dorvo
