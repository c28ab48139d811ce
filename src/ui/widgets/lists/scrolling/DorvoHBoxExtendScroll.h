#pragma once
#include "ui/widgets/lists/scrolling/Carousel.h"

namespace dorvo {

/// A carousel whose items shrink to `scaleVuale` towards the sides, and dip as they pass the middle.
class DorvoHBoxExtendScroll : public Carousel {
public:
    static void describe(ClassOf<DorvoHBoxExtendScroll>& it);
    DorvoHBoxExtendScroll() : Carousel(1) {}

    float posY = 0;  // how deep they dip

protected:
    void style(DorvoItemRender& item, float cells, float share) override;
};

}  // namespace dorvo
