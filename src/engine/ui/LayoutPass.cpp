#include "engine/ui/LayoutPass.h"

#include <algorithm>

#include "engine/scene/World.h"
#include "engine/ui/LayoutController.h"

namespace dorvo {
namespace {

std::vector<Ref<RectTransform>>& marked() {
    static std::vector<Ref<RectTransform>> rects;
    if (rects.capacity() == 0) {
        rects.reserve(16);
        Object::atEnd([] { rects = {}; });
    }
    return rects;
}

bool isLaidOut(const SceneObject& object) { return object.get<LayoutController>(); }

}  // namespace

/// The topmost rectangle that the change can reach.
void LayoutPass::mark(RectTransform& rect) {
    Transform* top = isLaidOut(rect.sceneObject()) ? &rect : nullptr;
    for (Ref<Transform> above = rect.parent(); above && isLaidOut(above->sceneObject()); above = above->parent())
        top = above.get();
    Ref<RectTransform> found(dynamic_cast<RectTransform*>(top));
    if (found && std::find(marked().begin(), marked().end(), found) == marked().end()) marked().push_back(found);
}

void LayoutPass::run() {
    for (const Ref<RectTransform>& rect : std::exchange(marked(), {}))
        if (rect) runNow(*rect);
}

void LayoutPass::runNow(RectTransform& rect) {
    for (int axis : {0, 1})
        rect.sceneObject().visit([&](const SceneObject& object) {
            if (!object.isActiveInHierarchy()) return false;
            for (const Ref<Component>& component : object.components())
                if (auto* controller = dynamic_cast<LayoutController*>(component.get()))
                    if (component->isRunning())
                        World::guard("layout", component.get(), [&] { controller->layOut(axis); });
            return true;
        });
}

}  // namespace dorvo
