#include "ui/popups/DorvoPopwinSort.h"

#include <algorithm>

#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {

std::int32_t DorvoPopwinSort::aboveOpenWindows() {
    return DorvoPopupwinManager::Instance()->getMaxOrderOpenPopwin() + sortingOrderStep;
}

void DorvoPopwinSort::sort(DorvoPopupwin& window) {
    window.panel()->sortingOrder = window.isTop ? topsortingOrder : aboveOpenWindows();
    (window.isTop ? topsortingOrder : sortingOrder) += sortingOrderStep;
}

void DorvoPopwinSort::sortConfirm(DorvoPopupwin& dialog) {
    Ref<DorvoPopupwin> newest = DorvoPopupwinManager::Instance()->getMaxConfirmPopId();
    std::int32_t below = newest ? newest->panel()->sortingOrder : dialog.popData->sortOrder();
    dialog.panel()->sortingOrder = below + sortingOrderStep;
}

void DorvoPopwinSort::sortModelContianer(const Ref<DorvoPanel>& mask, const Ref<DorvoPanel>& window) {
    if (window)
        sortModelContianer(mask, window->sortingOrder);
    else
        DorvoDebug::LogWarning("sortModelContianer error");
}

void DorvoPopwinSort::sortModelContianer(const Ref<DorvoPanel>& mask, std::int32_t order) {
    if (mask)
        mask->sortingOrder = std::max(order, 1) - 1;
    else
        DorvoDebug::LogWarning("sortModelContianer error");
}

void DorvoPopwinSort::sort2(DorvoPopupwin& window) { window.bringToTop(); }

void DorvoPopwinSort::sortDragDropContainer(const SceneObject& object) {
    if (DorvoPanel* panel = object.get<DorvoPanel>()) panel->sortingOrder = aboveOpenWindows();
}

}  // namespace dorvo
