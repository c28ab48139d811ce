#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class SceneObject;

/// For artists: two buttons that pause and play all particles of an effect.
class EffectPlayEditor : public Component {
public:
    static void describe(ClassOf<EffectPlayEditor>& it);

    void pause();
    void play();

    void onUpdate() override;

    Ref<SceneObject> effect;
};

/// For templates that name it; it holds nothing.
struct EffectData {};

}  // namespace dorvo
