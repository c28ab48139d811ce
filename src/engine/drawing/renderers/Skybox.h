#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Material;

/// Holds the material of a camera's sky. It draws nothing: a camera that clears with the sky shows its background.
class Skybox : public Component {
public:
    static void describe(ClassOf<Skybox>& it);

    Ref<Material> material;
};

}  // namespace dorvo
