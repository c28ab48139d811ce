#pragma once
#include <memory>
#include <vector>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Frustum.h"

namespace dorvo {

/// Tells which of some spheres a camera sees. Their owner moves them in the list that both share.
class CullingGroup {
public:
    using Spheres = std::vector<BoundingSphere>;

    void setCamera(const Ref<Camera>& camera) { camera_ = camera; }
    void setSpheres(std::shared_ptr<const Spheres> spheres) { spheres_ = std::move(spheres); }
    /// Where the camera and the sphere are now. Without either, nothing is seen.
    bool isVisible(std::size_t index) const {
        return camera_ && spheres_ && index < spheres_->size() &&
               Frustum(camera_->worldToClip()).touches((*spheres_)[index]);
    }
    void dispose() { *this = {}; }

private:
    Ref<Camera> camera_;
    std::shared_ptr<const Spheres> spheres_;
};

}  // namespace dorvo
