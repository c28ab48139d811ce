#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

class SceneObject;

/// Scene objects by key, to be destroyed together when their window or the scene goes.
class DorvoContainerCompItem {
public:
    static void add(const std::string& key, const Ref<SceneObject>& object);
    static void removeAll(const std::string& key);
    static void removeAllByScene();
};

}  // namespace dorvo
