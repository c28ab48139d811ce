#pragma once
#include "engine/drawing/Material.h"
#include "media/magicphoto/MagicPhotoOperation.h"
#include "media/paint/PainterRTPool.h"

namespace dorvo::Tolvane {

/// The textures of a magic photo, and all that is drawn into them. What to draw, `MagicPhotoManager` decides.
///
/// The overlay shows the player the strokes and the protect points. Each stroke has a flow map of its own; merged,
/// smoothed and frozen where the photo is protected, they make the flow that moves the photo. Flows have a quarter of
/// the photo's width and height.
class MagicPhotoCanvas {
public:
    using TravelPoint = MagicPhotoOperation::TravelPoint;
    enum class Mark { TravelStart, Travel, TravelEnd, Protect };
    /// What a frame is drawn with.
    struct Look {
        float time, speed;
        Color travelColor, protectColor;
    };

    MagicPhotoCanvas(int w, int h, const Ref<Material>& material);
    MagicPhotoCanvas(const MagicPhotoCanvas&) = delete;
    /// Destroys its textures, and the flow maps that were given back.
    ~MagicPhotoCanvas();

    Vector2 size() const { return size_; }
    const Ref<RenderTexture>& output() const { return output_; }
    void PaintFinal(const Ref<Texture>& photo, const Look& look);
    /// No output, no marks, no motion.
    void reset();

    // The overlay.
    void PaintPoint(Mark mark, const TravelPoint& point);
    void clearMarks();
    /// Clockwise from the x-axis, in radians.
    static float CalcRot(Vector2 dir);

    // The flow of one stroke.
    Ref<RenderTexture> newFlowMap();
    void paintFlow(const Ref<RenderTexture>& map, const TravelPoint& point);
    void giveBack(Ref<RenderTexture>&& map) { pool_.Back(std::move(map)); }

    // The flow of all. Nothing of it shows before `finishFlow`.
    void clearFlow();
    void mergeFlow(const Ref<RenderTexture>& map);
    /// With the corners of the triangles that stand still, three each.
    void finishFlow(const std::vector<Vector2>& frozen);

private:
    /// Of the material "Painter/Magic".
    enum class PassType { Final, Point, Flow, CombineFlowTempDir, FinalFlowDir, CombineProtectFlowDir, DebugTriangle };
    static constexpr int s_FlowRTDownSample = 4;
    static constexpr float s_FlowR = 0.1f;  // the flow brush's radius, of the photo's longer side
    static constexpr Color s_FlowRTRaw{0.5f, 0.5f, 0.5f, 0.5f};

    Vector2 size_;
    Ref<Material> material_;
    std::vector<Ref<Texture>> stamps_;  // by mark
    PainterRTPool pool_;
    Ref<RenderTexture> output_, overlay_, mergedFlow_, finalFlow_;
};

}  // namespace dorvo::Tolvane
