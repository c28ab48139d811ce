#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Gives its canvas design units: however large the screen is, the design's width or its height fills it.
class CanvasScaler : public Component {
public:
    static void describe(ClassOf<CanvasScaler>& it);

    /// The size that the interface was designed for.
    Vector2 referenceResolution() const { return reference_; }
    void setReferenceResolution(Vector2 resolution);
    /// 0 fits the design's width to the screen, 1 its height; something between weighs both.
    float match() const { return match_; }
    void setMatch(float match);

    void onEnabled() override { scale(); }
    /// The screen may have another size.
    void onUpdate() override { scale(); }

private:
    void scale();

    Vector2 reference_{640, 1136};
    float match_ = 0;
};

}  // namespace dorvo
