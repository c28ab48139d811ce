#pragma once
#include "engine/object/Object.h"

namespace dorvo {

class DorvoPanel;
class DorvoPopupwin;
class SceneObject;

/// Numbers the pop-ups and their masks, for the scripts and for the manager's queries. The numbers draw nothing: the
/// order of a container's children does.
class DorvoPopwinSort {
public:
    static constexpr std::int32_t sortingOrderInit = 100, topsortingOrderInit = 5000, sortingOrderStep = 100;

    /// A step above the open windows; one that `isTop` gets the next of its own numbers, which only grow.
    static void sort(DorvoPopupwin& window);
    /// A step above the newest dialog, or else above its request's order.
    static void sortConfirm(DorvoPopupwin& dialog);
    // Just below a window, and never below 0.
    static void sortModelContianer(const Ref<DorvoPanel>& mask, const Ref<DorvoPanel>& window);
    static void sortModelContianer(const Ref<DorvoPanel>& mask, std::int32_t order);
    /// Drawn last in its container.
    static void sort2(DorvoPopupwin& window);
    /// The panel of an object, where it has one, above the open windows.
    static void sortDragDropContainer(const SceneObject& object);
    static std::int32_t getTopSort() { return sortingOrder + sortingOrderStep; }
    static void reset() { sortingOrder = sortingOrderInit, topsortingOrder = topsortingOrderInit; }

private:
    static std::int32_t aboveOpenWindows();

    static inline std::int32_t sortingOrder = sortingOrderInit, topsortingOrder = topsortingOrderInit;
};

}  // namespace dorvo
