#pragma once
#include "ui/widgets/lists/scrolling/Carousel.h"

namespace dorvo {

/// A carousel whose items grow to `scaleVuale` towards the middle, where they lie on top of their neighbours.
class DorvoHBoxScaleScroll : public Carousel {
public:
    static void describe(ClassOf<DorvoHBoxScaleScroll>& it);
    DorvoHBoxScaleScroll() : Carousel(1.5f) {}

protected:
    void style(DorvoItemRender& item, float cells, float share) override;
};

}  // namespace dorvo
