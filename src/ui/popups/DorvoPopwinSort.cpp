/*
 * Works out order numbers for windows, dialogs and masks and writes them to their panels. Ordinary
 * windows and dialogs are numbered from what the manager has open at that moment, windows that are
 * `isTop` from a shared counter that runs on until `reset`.
 */
#include "ui/popups/DorvoPopwinSort.h"

#include <algorithm>
#include <cstdint>

#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

/// Scripts give a window the greatest number to keep it on top: the next one mustn't wrap round.
std::int32_t above(std::int32_t order) {
    // Lowers the order before adding, so the sum can't overflow: 300 gives 400, and INT32_MAX
    // gives INT32_MAX again.
    return std::min(order, INT32_MAX - DorvoPopwinSort::sortingOrderStep) + DorvoPopwinSort::sortingOrderStep;
}

}  // namespace

std::int32_t DorvoPopwinSort::aboveOpenWindows() {
    return above(DorvoPopupwinManager::Instance()->getMaxOrderOpenPopwin());
}

void DorvoPopwinSort::sort(DorvoPopupwin& window) {
    // Two top windows in a row get 5000 and 5100. The other counter advances for ordinary windows
    // but doesn't set their number; `getTopSort` reads it.
    window.panel()->sortingOrder = window.isTop ? topsortingOrder : aboveOpenWindows();
    (window.isTop ? topsortingOrder : sortingOrder) += sortingOrderStep;
}

void DorvoPopwinSort::sortConfirm(DorvoPopupwin& dialog) {
    // A dialog that is already in the open list can be found here itself and would then be
    // numbered above itself.
    Ref<DorvoPopupwin> newest = DorvoPopupwinManager::Instance()->getMaxConfirmPopId();
    std::int32_t below = newest ? newest->panel()->sortingOrder : dialog.popData->sortOrder();
    dialog.panel()->sortingOrder = above(below);
}

void DorvoPopwinSort::sortModelContianer(const Ref<DorvoPanel>& mask, const Ref<DorvoPanel>& window) {
    if (window)
        sortModelContianer(mask, window->sortingOrder);
    else
        DorvoDebug::LogWarning("sortModelContianer error");
}

void DorvoPopwinSort::sortModelContianer(const Ref<DorvoPanel>& mask, std::int32_t order) {
    // Raising the order to 1 first keeps the result from going negative: 300 gives 299, while 0
    // and -5 give 0.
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
