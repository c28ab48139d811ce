#include "media/magicphoto/MagicPhotoOperation.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace dorvo::Tolvane {

bool MagicPhotoOperation::ClearTravel(Vector2 point, float r, MagicPhotoOperation& stroke) {
    auto reached = [&](const TravelPoint& sample) { return glm::distance(sample.position, point) < r; };
    if (stroke.traveRemove || std::ranges::none_of(stroke.travelPointDirList, reached)) return false;
    stroke.traveRemove = true;
    erased_.push_back(&stroke.traveRemove);
    return true;
}

bool MagicPhotoOperation::ClearProtect(Vector2 point, float r, MagicPhotoOperation& points) {
    std::size_t before = erased_.size();
    for (ProtectPoint& one : points.protectPointList)
        if (!one.removed && glm::distance(one.position, point) < r) one.removed = true, erased_.push_back(&one.removed);
    return erased_.size() > before;
}

void MagicPhotoOperation::mark(bool removed) {
    for (bool* mark : erased_) *mark = removed;
}

}  // namespace dorvo::Tolvane
