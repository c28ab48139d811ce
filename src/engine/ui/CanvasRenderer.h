#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Stands on every object with a graphic and has an alpha of its own, apart from that of the graphic's colour.
class CanvasRenderer : public Component {
public:
    static void describe(ClassOf<CanvasRenderer>& it);

    float alpha() const { return alpha_; }
    void setAlpha(float alpha) { alpha_ = alpha; }

private:
    float alpha_ = 1;
};

}  // namespace dorvo
