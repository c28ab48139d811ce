/*
 * Merges what an object's running layout items answer into one wanted size for an axis. Minimum,
 * preferred and flexible size are each decided separately.
 */
#include "engine/ui/LayoutItem.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

namespace dorvo {

WantedSize WantedSize::of(const SceneObject& object, int axis) {
    float answers[3] = {0, 0, 0};
    int priorities[3] = {INT_MIN, INT_MIN, INT_MIN};
    for (const Ref<Component>& component : object.components()) {
        auto* item = dynamic_cast<const LayoutItem*>(component.get());
        if (!item || !component->isRunning()) continue;
        int priority = item->layoutPriority();
        float wanted[] = {item->minimumSize(axis), item->preferredSize(axis), item->flexibleSize(axis)};
        for (int i = 0; i < 3; ++i) {
            if (wanted[i] < 0 || priority < priorities[i]) continue;
            // If priority 0 answers 80 and priority 1 answers 50, 50 wins; at equal priority 80
            // stays.
            answers[i] = priority > priorities[i] ? wanted[i] : std::max(answers[i], wanted[i]);
            priorities[i] = priority;
        }
    }
    // Never prefers less than its minimum.
    return {answers[0], std::max(answers[0], answers[1]), answers[2]};
}

}  // namespace dorvo
