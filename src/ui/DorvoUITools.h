#pragma once
#include <string>

#include "engine/scene/SceneObject.h"

namespace dorvo {

/// Small helpers for scene objects and the user interface.
class DorvoUITools : public Object {
public:
    static void describe(ClassOf<DorvoUITools>& it);

    /// Puts an object below another, where it keeps its local placement, or loses it with `inited`.
    static void addChild(const Ref<SceneObject>& child, const Ref<Transform>& parent, bool inited);
    /// A direct child by name, or one at a "/" path; none when absent.
    static Ref<Transform> findChild(const Ref<Transform>& current, const std::string& name) {
        return current->find(name);
    }
    /// Drawn last among its siblings.
    static void BringForward(const Ref<SceneObject>& object) { object->transform().moveToLast(); }
    /// The names from the root down, joined by "/".
    static std::string GetSceneObjectPath(const Ref<Transform>& node) { return node->sceneObject().path(); }
};

}  // namespace dorvo
