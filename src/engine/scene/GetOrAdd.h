#pragma once
#include "engine/scene/SceneObject.h"

namespace dorvo {

/// The first component of a class on an object, which gets one if it has none.
template <class T>
Ref<T> getOrAdd(SceneObject& object) {
    T* found = object.get<T>();
    return found ? Ref<T>(found) : object.add<T>();
}

}  // namespace dorvo
