/*
 * Scales each item by its share and sets its height by its distance in cells.
 */
#include "ui/widgets/lists/scrolling/DorvoHBoxExtendScroll.h"

#include <algorithm>
#include <cmath>

#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

void DorvoHBoxExtendScroll::style(DorvoItemRender& item, float cells, float share) {
    item.setScale(Vector3(std::max(scaleVuale, 1 - share * std::abs(scaleVuale - 1))));
    float level = -0.5f * static_cast<float>(itemHeight());
    // With a posY of 20 the middle item lies 20 lower, one half a cell away 10, and one a cell or
    // more away 0.
    item.moveTo({item.place().x, level + std::min((cells - 1) * posY, 0.0f)});
}

void DorvoHBoxExtendScroll::describe(ClassOf<DorvoHBoxExtendScroll>& it) {
    it.extends<Carousel>();
    it.field("posY", &DorvoHBoxExtendScroll::posY);
}
DORVO_CLASS(DorvoHBoxExtendScroll);

}  // namespace dorvo
