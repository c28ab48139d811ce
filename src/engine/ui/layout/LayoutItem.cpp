/*
 * Merges what the running layout items of one object want into a single size. Each part is decided
 * for itself, so the minimum may come from one component and the preferred size from another.
 */
#include "engine/ui/layout/LayoutItem.h"

#include <algorithm>
#include <climits>

#include "engine/scene/SceneObject.h"

namespace dorvo {

WantedSize LayoutItem::sizeOf(const SceneObject& object, int axis) {
    WantedSize heard{0, 0, 0};
    int priorities[3] = {INT_MIN, INT_MIN, INT_MIN};
    for (const Ref<Component>& component : object.components()) {
        auto* item = component->isRunning() ? dynamic_cast<const LayoutItem*>(component.get()) : nullptr;
        if (!item) continue;
        WantedSize wanted = item->wantedSize(axis);
        int priority = item->layoutPriority(), which = 0;
        for (float WantedSize::* part : {&WantedSize::minimum, &WantedSize::preferred, &WantedSize::flexible}) {
            int& before = priorities[which++];
            // A silent item leaves the priority alone too: with -1 at priority 1, an 80 at
            // priority 0 stands.
            if (wanted.*part < 0 || priority < before) continue;
            heard.*part = priority > before ? wanted.*part : std::max(heard.*part, wanted.*part);
            before = priority;
        }
    }
    // Keeps preferred minus minimum from being negative, which LineLayoutGroup relies on when it
    // shrinks children.
    heard.preferred = std::max(heard.minimum, heard.preferred);
    return heard;
}

}  // namespace dorvo
