#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Marks the object that holds a loaded model, and beside it the model's shadow. The scripts fill it in.
class SceneObjectProxy : public DorvoBehaviour {
public:
    static void describe(ClassOf<SceneObjectProxy>& it);

    /// For an effect in the UI: gives `order` to all that is drawn below it.
    void reflashOrder();

    Ref<SceneObject> sceneObj;  // the model
    std::optional<std::string> gameName;
    std::int32_t game_index = 0;
    std::int32_t order = 0;
    bool isUIEffect = false;
};

}  // namespace dorvo
