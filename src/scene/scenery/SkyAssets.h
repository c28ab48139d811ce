#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Material;

/// The sky and the two fogs of a scene, beside its `SceneAssets`. Only scripts read them.
class SkyAssets : public Component {
public:
    static void describe(ClassOf<SkyAssets>& it);

    Ref<Material> sky;
    bool fog = false, fog2 = false;
    Color fogColor{0, 0, 0, 0}, fogColor2{0, 0, 0, 0};
    std::int32_t fogMode = 0, fogMode2 = 0;
    float fogDensity = 0, fogStartDistance = 0, fogEndDistance = 0;
    float fogDensity2 = 0, fogStartDistance2 = 0, fogEndDistance2 = 0;
};

}  // namespace dorvo
