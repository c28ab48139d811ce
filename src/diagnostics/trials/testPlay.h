#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Animator;

/// For artists: some seconds after its start it plays an animator from its beginning and shows an effect.
class testPlay : public Component {
public:
    static void describe(ClassOf<testPlay>& it);
    void onStart() override;

    float time = 0;  ///< without one it does nothing
    Ref<Animator> animator;
    Ref<SceneObject> effectObj;

private:
    static Routine playLater(Ref<testPlay> self);
};

}  // namespace dorvo
