/*
 * Holds the cells of pop-ups by class until the class is given up, then hides them, moves them
 * under a common parent and disposes of them one by one. The waiting time counts from
 * disposePopwin, and disposePopUpdate has to be called in each frame for them to go.
 */
#include "ui/popups/DorvoPopupwinCache.h"

#include <algorithm>

#include "config/DorvoEngConfig.h"
#include "core/DorvoTimeUtils.h"
#include "ui/DorvoComponent.h"
#include "ui/DorvoUIRoot.h"

namespace dorvo {

void DorvoPopupwinCache::add(const std::string& popCls, const Ref<DorvoComponent>& cell) {
    cells_[popCls].push_back(cell);
}

void DorvoPopupwinCache::disposePopwin(const std::string& popCls) {
    // extract also removes the class, so a second call finds nothing.
    auto entry = cells_.extract(popCls);
    if (!entry) return;
    for (const Ref<DorvoComponent>& cell : entry.mapped()) {
        if (!cell || cell->hasEnded()) continue;
        cell->hide();
        cell->setParent(DorvoUIRoot::delUIobj->rectTransform());
        cell->disposeTime = DorvoTimeUtils::getRealTime();
        idle_.push_back(cell);
    }
}

void DorvoPopupwinCache::disposePopUpdate() {
    // Counts calls, not time: at a rate of 30 the 30th call looks for one cell that has waited
    // over a second.
    if (++frames_ < DorvoEngConfig::targetFrameRate) return;
    frames_ = 0;
    float now = DorvoTimeUtils::getRealTime();
    auto due = std::ranges::find_if(idle_, [&](const auto& cell) { return now - cell->disposeTime > 1; });
    if (due == idle_.end()) return;
    Ref<DorvoComponent> cell = *due;
    idle_.erase(due);
    cell->Dispose();
}

}  // namespace dorvo
