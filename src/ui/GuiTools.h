#pragma once
#include <string>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// Helpers for hierarchy paths, the clipboard, colour codes and texts with pictures in them.
class GuiTools : public Object {
public:
    static void describe(ClassOf<GuiTools>& it) { it.extends<Object>(); }

    static bool containsEmoji(const std::string& text) {
        log::notBuiltYet("GuiTools::containsEmoji");
        return false;
    }
};

}  // namespace dorvo
