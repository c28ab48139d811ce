#pragma once
#include <memory>
#include <optional>

#include "engine/scene/Component.h"
#include "media/magicphoto/DelaunayTriangulationWarp.h"
#include "media/magicphoto/MagicPhotoCanvas.h"
#include "media/paint/ReturnType.h"

namespace dorvo::Tolvane {

/// Sets a still photo in motion: its pixels flow along the player's strokes. Protect points cut the photo into
/// triangles, and those that no stroke crosses stand still. There is one magic photo; while it runs, its state lives in
/// a component that survives scene changes. The speed and whether the marks show last beyond that.
///
/// A gesture is one operation: any number of calls of one kind, then `PaintEnd`. The picture is always what the log of
/// operations makes. Places are pixels from the photo's bottom left; what lies outside is moved onto its border.
class MagicPhotoManager : public Component {
public:
    static void describe(ClassOf<MagicPhotoManager>& it);

    /// A second call changes nothing. Every operation can be undone, whatever `revokeNum` asks for.
    static ReturnType Initialize(int w, int h, int revokeNum);
    static void Deinitialize();
    /// Begins anew, at time 0.
    static ReturnType SetPaintTex2D(const Ref<Texture>& photo);
    /// Begins anew on the same photo.
    static ReturnType ClearUndoRedoState();

    /// Drawn in every frame while there is a photo. None while it doesn't run.
    static Ref<RenderTexture> GetFinalPaintRT() { return s_Instance ? s_Instance->canvas_->output() : nullptr; }
    /// Drawn now, for any time in seconds.
    static Ref<RenderTexture> GetFinalPaintRTByTime(float time);
    /// Whether it is drawn in every frame.
    static bool EnableSystemUpdate(bool enable);
    static bool IsEnableSystemUpdate() { return s_Instance && s_Instance->isEnabled(); }
    static ReturnType ShowTravelLayer(bool show) { return setColor(s_TravelColor, show, {1, 1, 1, 1}); }
    static ReturnType ShowProtectLayer(bool show) { return setColor(s_ProtectColor, show, {1, 0, 0, 1}); }
    static bool IsTravelLayerShow() { return s_TravelColor.a > 0; }
    static bool IsProtectLayerShow() { return s_ProtectColor.a > 0; }

    /// One segment of a stroke. Its points lie `section` pixels apart, 5 at least, along its whole way.
    static ReturnType PaintTravel(Vector2 spoint, Vector2 epoint, int section);
    static ReturnType PaintProtect(Vector2 point);
    /// Erases the protect points closer than `r`, and every stroke that has a point there.
    static ReturnType Clear(Vector2 point, float r);
    /// From 0 to 1.
    static ReturnType SetTravelSpeed(float speed);
    static ReturnType PaintEnd();

    static ReturnType Undo();
    static ReturnType Redo();
    static int CanUndoNum() { return s_Instance ? int(s_Instance->log_.size()) - 1 : 0; }
    static int CanRedoNum() { return s_Instance ? int(s_Instance->undone_.size()) : 0; }
    /// The kind of the newest operation.
    static MagicPhotoOperateType GetCurOprateType();
    static float GetCurFlowSpeed() { return s_Instance ? s_Speed : 0; }
    /// Whether a finished stroke is in effect.
    static bool checkIsHasTravelOp() { return s_Instance && !s_Instance->strokes_.empty(); }

    void onUpdate() override;
    void onDestroyed() override;

private:
    using Kind = MagicPhotoOperateType;
    using Mark = MagicPhotoCanvas::Mark;
    using Operations = std::vector<std::unique_ptr<MagicPhotoOperation>>;

    static ReturnType checkIdle(std::optional<Kind> orAmid = {});
    static ReturnType setColor(Color& color, bool show, Color shown);

    MagicPhotoOperation& current() const { return *log_.back(); }
    Vector2 onPhoto(Vector2 point) const;
    bool begin(Kind kind);
    void travel(Vector2 from, Vector2 to, float section);
    void AddTravelPoint(Mark mark, MagicPhotoOperation::TravelPoint point);
    void erase(Vector2 point, float r);
    void finish();
    void release(Operations& operations);
    void reset();
    void PaintFinal(float time);

    void rebuildAll();
    void rebuildStrokes();
    void rebuildTriangles();
    void rebuildOverlay();
    void rebuildFlow();
    void protectTriangles();
    bool isCrossed(const delaunay::Triangle& triangle) const;

    static constexpr int c_TravelLineSectionMin = 5;
    static Ref<MagicPhotoManager> s_Instance;
    static inline float s_Speed = 0.3f;
    static inline Color s_TravelColor{1, 1, 1, 1}, s_ProtectColor{1, 0, 0, 1};

    std::optional<MagicPhotoCanvas> canvas_;
    Ref<Texture> photo_;
    float time_ = 0;
    Operations log_;           // oldest first; it begins with the first speed, and ends with the current operation
    Operations undone_;        // the next to be redone last
    bool unfinished_ = false;  // the current operation waits for its `PaintEnd`
    float leftDist_ = 0;       // how far the stroke has gone since its last point
    std::vector<const MagicPhotoOperation*> strokes_;  // finished and not erased, oldest first
    DelaunayTriangulationWarp triangulation_;
};

}  // namespace dorvo::Tolvane
