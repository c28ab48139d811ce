#pragma once
#include <cstddef>
#include <map>
#include <vector>

#include "engine/drawing/RenderTexture.h"

namespace dorvo::Tolvane {

enum class MagicPhotoOperateType { Travel, Protect, Speed, Clear };

/// One gesture on a magic photo, as its log keeps it. Each kind uses its own members only. What is erased stays,
/// marked.
class MagicPhotoOperation {
public:
    struct TravelPoint {
        Vector2 position, direction;
    };

    /// A stroke takes a flow map from the pool of `MagicPhotoManager`.
    MagicPhotoOperation(MagicPhotoOperateType type, float speed);
    /// Gives that back, and forgets its points and what it has erased.
    void Clear();

    /// Also paints its direction into the flow map.
    void AddTravelPoint(const TravelPoint& point, float rot);
    void AddProtectPoint(Vector2 point);

    // For an eraser: marks what lies closer than `r` in an older operation, and answers whether there was any.
    /// A stroke goes as a whole.
    bool ClearTravel(Vector2 point, float r, MagicPhotoOperation& stroke);
    bool ClearProtect(Vector2 point, float r, MagicPhotoOperation& points);
    // Only an eraser has anything to do here: it takes its marks away, and sets them again.
    void Undo() { UndoClearData(); }
    void Redo() { RedoClearData(); }

    /// Those that aren't erased.
    std::vector<Vector2> protectPointsInEffect() const;

    const MagicPhotoOperateType type;
    float speed;  // in effect with it

    std::vector<TravelPoint> travelPointDirList;
    Ref<RenderTexture> travelRT;  // the stroke's own flow, painted once
    bool traveRemove = false;

private:
    void UndoClearData() { mark(false); }
    void RedoClearData() { mark(true); }
    void mark(bool removed);

    std::vector<Vector2> protectPointList;
    std::vector<bool> protectedRemoveList;  // one for each

    // What it has erased. Those operations are older, so they stay in the log as long as this one.
    std::vector<MagicPhotoOperation*> clearTravelList;
    std::map<MagicPhotoOperation*, std::vector<std::size_t>> clearProtectDictionary;
};

}  // namespace dorvo::Tolvane
