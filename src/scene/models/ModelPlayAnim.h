#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace dorvo {

class Animator;

/// At its start, plays one state on one layer of the animator of its child "body".
class ModelPlayAnim : public Component {
public:
    static void describe(ClassOf<ModelPlayAnim>& it);
    void onStart() override;

    /// The other layers lose their weight. A name that no layer has means the first.
    void play();

    std::string state = "idle";
    std::string layerName;  // without one nothing plays at the start
    float time = 0;         // seconds to wait
    Ref<Animator> anim;
};

}  // namespace dorvo
