#pragma once
#include "engine/object/Math.h"

namespace dorvo {

class Camera;

/// A component that says where its object, and what lies below that, can be touched.
class HitFilter {
public:
    virtual ~HitFilter() = default;
    /// The camera is that of the canvas; none when that covers the screen by itself.
    virtual bool isHit(Vector2 screenPoint, const Camera* camera) const = 0;
};

}  // namespace dorvo
