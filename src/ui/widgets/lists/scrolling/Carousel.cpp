/*
 * Measures how far each item that isn't lifted stands sideways from the container's origin and has
 * style() dress it by that distance, after the base has placed the items or followed a scroll.
 */
#include "ui/widgets/lists/scrolling/Carousel.h"

#include <algorithm>
#include <cmath>

#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

void Carousel::initChildRect() {
    DorvoHBoxScroll::initChildRect();
    if (cellsToEachSide() < 1 && entryCount() > 0) LogError("a carousel needs three columns or more", viewportCol());
    styleItems();
}

void Carousel::onScroll(bool bNeedSendQueryEvent) {
    DorvoHBoxScroll::onScroll(bNeedSendQueryEvent);
    styleItems();
}

void Carousel::styleItems() {
    if (cellsToEachSide() < 1 || !content()) return;
    dropEndedItems();
    Matrix toOwn = content()->matrixTo(transform());
    std::vector<std::pair<float, Item>> byDistance;
    for (const Item& item : items())
        if (!item->isLifted()) byDistance.emplace_back(std::abs((toOwn * Vector4(item->place(), 1)).x), item);
    std::ranges::stable_sort(byDistance, {}, &std::pair<float, Item>::first);
    for (const auto& [distance, item] : byDistance) {
        // With five columns two cells lie to each side, so an item 150 away at a width of 100 gets
        // 1.5 cells and a share of 0.75.
        float cells = distance / static_cast<float>(itemWidth());
        style(*item, cells, cells / static_cast<float>(cellsToEachSide()));
    }
}

void Carousel::describe(ClassOf<Carousel>& it) {
    it.extends<DorvoHBoxScroll>();
    it.field("scaleVuale", &Carousel::scaleVuale);
}
DORVO_CLASS(Carousel);

}  // namespace dorvo
