#pragma once
#include <functional>

#include "engine/object/Object.h"

namespace dorvo {

class SceneObject;

/// All templates that were loaded. Their parts refer to each other, so that one would live on without anybody: it has
/// to be ended.
class Templates {
public:
    Templates() = delete;

    static void add(SceneObject& root);
    /// Ends those of which no object and no component is held from outside, and says whether there were any.
    /// `isRemembered` tells of a root that a source has a reference to it, which doesn't count.
    static bool endUnused(const std::function<bool(const SceneObject& root)>& isRemembered);
};

}  // namespace dorvo
