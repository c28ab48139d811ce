#pragma once
#include <string>

#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

/// Helpers for hierarchy paths, the clipboard, colour codes and texts with pictures in them.
class GuiTools : public Object {
public:
    static void describe(ClassOf<GuiTools>& it) { it.extends<Object>(); }

    /// The names from the root down, joined by "\\"; empty for none.
    static std::string GetHierarchy(const Ref<SceneObject>& object) {
        return object ? text::replace(object->path(), "/", "\\") : "";
    }
    static bool containsEmoji(const std::string& text) {
        log::notBuiltYet("GuiTools::containsEmoji");
        return false;
    }
};

}  // namespace dorvo
