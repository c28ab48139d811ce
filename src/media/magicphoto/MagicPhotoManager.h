#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "base/Deque.h"
#include "engine/drawing/Material.h"
#include "engine/scene/Component.h"
#include "media/magicphoto/DelaunayTriangulationWarp.h"
#include "media/magicphoto/MagicPhotoOperation.h"
#include "media/paint/PainterRTPool.h"
#include "media/paint/ReturnType.h"

namespace dorvo::Tolvane {

/// The pool of the strokes' flow maps.
using MagicPhotoRTTool = PainterRTPool;

/// Sets a still photo in motion: its pixels flow along the player's strokes. Protect points cut the photo into
/// triangles, and those that no stroke crosses stand still. There is one magic photo; while it runs, a component that
/// survives scene changes gives it its frames. The speed and whether the marks show last beyond that.
///
/// A gesture is one operation: any number of calls of one kind, then `PaintEnd`. The picture is always what the log of
/// operations makes. Places are pixels from the photo's bottom left; what lies outside is moved onto its border.
///
/// An overlay shows the player the strokes and the protect points. Each stroke has a flow map of its own; merged,
/// smoothed and frozen where the photo is protected, they make the flow that moves the photo. Flows have a quarter of
/// the photo's width and height.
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
    static Ref<RenderTexture> GetFinalPaintRT() { return s_FinalPaintRT; }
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
    static int CanUndoNum() { return s_Undo.Count(); }
    static int CanRedoNum() { return s_Redo.Count(); }
    /// The kind of the newest operation.
    static MagicPhotoOperateType GetCurOprateType();
    static float GetCurFlowSpeed() { return s_Instance ? s_Speed : 0; }
    /// Whether a finished stroke is in effect.
    static bool checkIsHasTravelOp() { return !s_ReCalcNotRemoveTravelOpList.empty(); }

    // For the operations, which paint their own flow.
    /// Of the material "Painter/Magic".
    enum class PassType { Final, Point, Flow, CombineFlowTempDir, FinalFlowDir, CombineProtectFlowDir, DebugTriangle };
    // Both are none while it doesn't run.
    static const Ref<Material>& GetMagicPhotoMaterial() { return s_MagicPhotoMaterial; }
    static MagicPhotoRTTool* GetMagicPhotoRTPool() { return s_MagicPhotoRTPool ? &*s_MagicPhotoRTPool : nullptr; }
    /// The flow brush's radius, as a share of the photo's longer side.
    static float GetFlowR() { return s_FlowR; }
    // Twice the longer side, in widths and in heights of the photo: they keep the brush round.
    static float GetFlowBrushWdith() { return s_FlowBrushWdith; }
    static float GetFlowBrushHeight() { return s_FlowBrushHeight; }
    static Vector2 ConvertShaderPos(Vector2 point) { return point / size(); }
    /// Clockwise from the x-axis, in radians.
    static float CalcRot(Vector2 dir);
    /// To no motion.
    static void ClearFlowRT(const Ref<RenderTexture>& flow) { ClearRT(flow, s_FlowRTRaw); }

    void onUpdate() override;
    /// However the component ends, the magic photo ends with it.
    void onDestroyed() override;

private:
    /// The first four go with the kinds of operations, in their order.
    enum class OprateType { PaintTravel, PaintProtect, PaintSpeed, PaintClear, PaintEnd };
    using Kind = MagicPhotoOperateType;
    using TravelPoint = MagicPhotoOperation::TravelPoint;
    using Operations = Deque<std::unique_ptr<MagicPhotoOperation>>;

    static void makeTextures();
    static void reset();
    static void forgetOperations();
    static void release(Operations& operations);
    static ReturnType checkIdle(OprateType orAmid = OprateType::PaintEnd);
    static ReturnType setColor(Color& color, bool show, Color shown);
    static Vector2 size() { return {s_Width, s_Height}; }
    static Vector2 onPhoto(Vector2 point);

    static bool begin(Kind kind);
    static void travel(Vector2 from, Vector2 to, float section);
    static void addStrokePoint(const Ref<Texture>& stamp, TravelPoint point);
    static void step(Operations& from, Operations& to);
    /// The log, oldest first, with the current operation at its end.
    static std::vector<MagicPhotoOperation*> operations();

    static void rebuildAll();
    static void rebuildStrokes();
    static void rebuildTriangles();
    static void rebuildOverlay();
    static void rebuildFlow();
    static void protectTriangles();
    static bool isCrossed(const delaunay::Triangle& triangle);

    static void PaintFinal(float t);
    static void PaintPoint(const Ref<Texture>& stamp, Vector2 point, float rot, Vector4 channel);
    static void mergeFlow(const Ref<RenderTexture>& map);
    static void finishFlow();

    static Ref<MagicPhotoManager> s_Instance;
    static inline int s_Width = 0, s_Height = 0;
    static inline Ref<Texture> s_BackTex2D;  // the photo, which stays its owner's
    static inline float s_Time = 0, s_Speed = 0.3f;
    static inline Color s_TravelColor{1, 1, 1, 1}, s_ProtectColor{1, 0, 0, 1};

    // The log. It begins with the first speed.
    static inline Operations s_Undo, s_Redo;
    static inline std::unique_ptr<MagicPhotoOperation> s_CurMagicPhotoOperation;
    static inline OprateType s_OprateType = OprateType::PaintEnd;
    static constexpr int c_TravelLineSectionMin = 5;
    static inline float s_TravelLineLeftDist = 0;  // how far the stroke has gone since its last point

    // What is worked out from it.
    static inline std::vector<const MagicPhotoOperation*> s_ReCalcNotRemoveTravelOpList;  // finished, not erased
    static inline DelaunayTriangulationWarp s_DelaunayTriangulationWarp;
    static inline std::vector<Vector2> s_ProtectFlowTriangleList;  // three corners each

    // What it is drawn with, and into.
    static inline Ref<Material> s_MagicPhotoMaterial;
    static inline Ref<Texture> s_TravelStartTex2D, s_TravelTex2D, s_TravelEndTex2D, s_ProtectTex2D;
    static inline Ref<RenderTexture> s_FinalPaintRT, s_TravelProtectRT, s_FlowTempRT, s_FlowFinalRT;
    static inline std::optional<MagicPhotoRTTool> s_MagicPhotoRTPool;
    static constexpr int s_FlowRTDownSample = 4;
    static constexpr float s_FlowR = 0.1f;
    static constexpr Color s_FlowRTRaw{0.5f, 0.5f, 0.5f, 0.5f};
    static inline float s_FlowBrushWdith = 0, s_FlowBrushHeight = 0;
};

}  // namespace dorvo::Tolvane
