#pragma once
#include "engine/scene/RectTransform.h"
#include "engine/ui/HitFilter.h"

namespace dorvo {

/// Clips what lies below its object to the object's rectangle.
class RectMask : public Component, public HitFilter {
public:
    static void describe(ClassOf<RectMask>& it);

    /// The next mask upwards that clips this one; none when there is none on the same canvas, or on one whose sorting
    /// it shares.
    const RectMask* above() const;
    bool isHit(Vector2 screenPoint, const Camera* camera) const override;
};

}  // namespace dorvo
