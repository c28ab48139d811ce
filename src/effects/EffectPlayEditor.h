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

/// The record of an effect. It has no fields.
struct EffectData {};

}  // namespace dorvo
