#include "ui/widgets/lists/scrolling/DorvoHBoxScaleScroll.h"

#include <algorithm>

#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

void DorvoHBoxScaleScroll::style(DorvoItemRender& item, float, float share) {
    float scale = std::max(scaleVuale - share * (scaleVuale - 1), 1.0f);
    item.setScale({scale, scale, 1});
    item.transform().moveToFront();  // drawn before, and so below, those that are nearer
}

void DorvoHBoxScaleScroll::describe(ClassOf<DorvoHBoxScaleScroll>& it) { it.extends<Carousel>(); }
DORVO_CLASS(DorvoHBoxScaleScroll);

}  // namespace dorvo
