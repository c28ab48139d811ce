#pragma once
#include "engine/scene/RectTransform.h"
#include "engine/ui/events/HitFilter.h"

namespace dorvo {

/// Clips what lies below its object to the object's rectangle.
class RectMask : public Component, public HitFilter {
public:
    static void describe(ClassOf<RectMask>& it);

    /// The next mask upwards that clips this one; none when there is none on the same canvas, or on one whose sorting
    /// it shares.
    const RectMask* above() const;
    /// Whether it leaves nothing of an area, given in the coordinates of something below it.
    bool hides(Rect area, const Transform& below) const;
    bool isHit(Vector2 screenPoint, const Camera* camera) const override;
};

}  // namespace dorvo
