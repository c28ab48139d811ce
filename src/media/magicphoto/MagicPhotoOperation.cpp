/*
 * Holds one gesture on a magic photo and lets an eraser gesture act on older ones. A stroke paints
 * each direction into its own flow map as the point is added, while protect points are only
 * stored, each beside a flag. An eraser sets marks in the operations it reaches and remembers
 * exactly which ones it set, so `mark` can lift and set them again. Protect points are only
 * appended until `Clear`, which keeps the remembered indices valid.
 */
#include "media/magicphoto/MagicPhotoOperation.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "effects/filters/FilterTools.h"
#include "engine/drawing/Drawing.h"
#include "media/magicphoto/MagicPhotoManager.h"

namespace dorvo::Tolvane {

using Magic = MagicPhotoManager;

MagicPhotoOperation::MagicPhotoOperation(MagicPhotoOperateType type, float speed) : type(type), speed(speed) {
    if (type != MagicPhotoOperateType::Travel) return;
    travelRT = Magic::GetMagicPhotoRTPool()->Get("FlowMap");
    Magic::ClearFlowRT(travelRT);
}

void MagicPhotoOperation::Clear() {
    if (travelRT) Magic::GetMagicPhotoRTPool()->Back(std::move(travelRT));
    travelPointDirList.clear();
    protectPointList.clear();
    protectedRemoveList.clear();
    clearTravelList.clear();
    clearProtectDictionary.clear();
}

void MagicPhotoOperation::AddTravelPoint(const TravelPoint& point, float rot) {
    travelPointDirList.push_back(point);
    // The pass reads the flow painted so far while it writes the new one, so it needs a copy to
    // read from.
    BorrowedTexture before("FlowCopy", *travelRT);
    Drawing::copy(travelRT, before.texture);
    Material& material = *Magic::GetMagicPhotoMaterial();
    material.set("_DirPos", Vector4(point.direction, Magic::ConvertShaderPos(point.position)));
    material.set("_WidthHeightRotR",
                 Vector4(Magic::GetFlowBrushWdith(), Magic::GetFlowBrushHeight(), rot, Magic::GetFlowR()));
    Drawing::pass(before.texture, travelRT, material, int(Magic::PassType::Flow));
}

void MagicPhotoOperation::AddProtectPoint(Vector2 point) {
    protectPointList.push_back(point);
    protectedRemoveList.push_back(false);
}

std::vector<Vector2> MagicPhotoOperation::protectPointsInEffect() const {
    std::vector<Vector2> points;
    for (std::size_t i = 0; i < protectPointList.size(); ++i)
        if (!protectedRemoveList[i]) points.push_back(protectPointList[i]);
    return points;
}

bool MagicPhotoOperation::ClearTravel(Vector2 point, float r, MagicPhotoOperation& stroke) {
    auto reached = [&](const TravelPoint& sample) { return glm::distance(sample.position, point) < r; };
    // A stroke that is already erased isn't recorded again, or undoing this eraser would bring
    // back what an earlier one removed.
    if (stroke.traveRemove || std::ranges::none_of(stroke.travelPointDirList, reached)) return false;
    stroke.traveRemove = true;
    clearTravelList.push_back(&stroke);
    return true;
}

bool MagicPhotoOperation::ClearProtect(Vector2 point, float r, MagicPhotoOperation& points) {
    bool erased = false;
    // The same holds here for each point. With `r` 5, a point at distance 5 stays and one at 4.9
    // is marked.
    for (std::size_t i = 0; i < points.protectPointList.size(); ++i)
        if (!points.protectedRemoveList[i] && glm::distance(points.protectPointList[i], point) < r) {
            points.protectedRemoveList[i] = erased = true;
            clearProtectDictionary[&points].push_back(i);
        }
    return erased;
}

// The lists themselves stay untouched, so undo and redo can alternate as often as needed.
void MagicPhotoOperation::mark(bool removed) {
    for (MagicPhotoOperation* stroke : clearTravelList) stroke->traveRemove = removed;
    for (const auto& [points, indices] : clearProtectDictionary)
        for (std::size_t i : indices) points->protectedRemoveList[i] = removed;
}

}  // namespace dorvo::Tolvane
