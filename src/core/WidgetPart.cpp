/*
 * Links each part into its widget's list, and finds the scene object that a part stands for.
 */
#include "core/WidgetPart.h"

#include "core/DorvoBehaviour.h"

namespace dorvo {

// Only the pointer to path is kept, so its text must outlive the part.
WidgetPartBase::WidgetPartBase(DorvoBehaviour* widget, const char* path)
    : widget_(*widget), path_(path), next_(std::exchange(widget->firstPart_, this)) {}

void WidgetPartBase::setUpWidget() const { widget_.forceInit(); }

Ref<SceneObject> WidgetPartBase::place() const {
    Ref<SceneObject> own = widget_.owner();
    if (!own || !*path_) return own;
    Ref<Transform> child = own->transform().find(path_);
    return child ? child->owner() : nullptr;
}

}  // namespace dorvo
