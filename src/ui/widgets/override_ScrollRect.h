#pragma once
#include "ui/widgets/PinchScrollRect.h"

namespace dorvo {

/// A scroll view whose content is zoomed by a pinch, about the point between the fingers: for cropping a photo.
class override_ScrollRect : public PinchScrollRect {
public:
    static void describe(ClassOf<override_ScrollRect>& it);

    /// For content that begins at this scale: it may grow to three times that.
    void setScaleParameter(float scale) { MaxScale = scale * 3; }
    /// Zooms its content about a point of the screen.
    void ZoomAtPositon1(Vector2 point, float factor);
    /// Zooms any rectangle about a point among those of its anchored position.
    static void ZoomAtPositon(RectTransform& rectangle, Vector2 point, float factor);

    void onUpdate() override;

    // A step is taken while the scale is between them, so the last one may pass them.
    float MinScale = 0.3f, MaxScale = 3;
    float ScaleSpeed = 0.01f;  // for the scripts

private:
    bool mayGrow() const;
    bool mayShrink() const;
    void setPiovt(Vector2 point);
};

}  // namespace dorvo
