#pragma once
#include "engine/ui/layout/LayoutController.h"

namespace dorvo {

/// Makes its object as large as its content asks for.
class ContentSizeFitter : public LayoutController {
public:
    static void describe(ClassOf<ContentSizeFitter>& it);

    enum class Fit { unconstrained, minimum, preferred };
    /// Axis 0 is the width.
    Fit fit(int axis) const { return fits_[axis]; }
    void setFit(int axis, Fit fit);

    void layOut(int axis) override;

private:
    Fit fits_[2] = {Fit::unconstrained, Fit::unconstrained};
};

}  // namespace dorvo
