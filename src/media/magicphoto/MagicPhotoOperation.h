#pragma once
#include <vector>

#include "engine/drawing/RenderTexture.h"

namespace dorvo::Tolvane {

enum class MagicPhotoOperateType { Travel, Protect, Speed, Clear };

/// One gesture on a magic photo, as its log keeps it. Each kind uses its own members only. What is erased stays,
/// marked.
class MagicPhotoOperation {
public:
    MagicPhotoOperation(MagicPhotoOperateType type, float speed) : type(type), speed(speed) {}

    void AddProtectPoint(Vector2 point) { protectPointList.push_back({point}); }

    // For an eraser: marks what lies closer than `r` in an older operation, and answers whether there was any.
    /// A stroke goes as a whole.
    bool ClearTravel(Vector2 point, float r, MagicPhotoOperation& stroke);
    bool ClearProtect(Vector2 point, float r, MagicPhotoOperation& points);
    // Take an eraser's marks away and set them again.
    void Undo() { mark(false); }
    void Redo() { mark(true); }

    const MagicPhotoOperateType type;
    float speed;  // in effect with it

    struct TravelPoint {
        Vector2 position, direction;
    };
    std::vector<TravelPoint> travelPointDirList;
    Ref<RenderTexture> travelRT;  // the stroke's own flow, painted once
    bool traveRemove = false;

    struct ProtectPoint {
        Vector2 position;
        bool removed = false;
    };
    std::vector<ProtectPoint> protectPointList;

private:
    void mark(bool removed);

    // The marks that it has set. Their operations are finished, and older: they stay in the log as long as this one.
    std::vector<bool*> erased_;
};

}  // namespace dorvo::Tolvane
