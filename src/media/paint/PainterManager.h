#pragma once
#include <vector>

#include "base/Deque.h"
#include "engine/drawing/Material.h"
#include "engine/scene/Component.h"
#include "media/paint/PainterRTPool.h"
#include "media/paint/ReturnType.h"

namespace dorvo {
class Camera;
}

namespace dorvo::Tolvane {

class PainterTextHelper;

/// Paints lines, stamps and text over a photo, erases, undoes and redoes. There is one painter; while it runs, a
/// component that survives scene changes gives it its frames.
///
/// A stroke begins with the first thing that is painted and ends with `PaintEnd`. Three layers make the picture that
/// is shown: the record layer has what is finished, the main layer the open stroke's paint, the clear layer where that
/// stroke brings the photo back. Places are pixels of the canvas from its bottom left.
class PainterManager : public Component {
public:
    static void describe(ClassOf<PainterManager>& it);

    /// With how many strokes can be undone. A second call changes nothing.
    static ReturnType Initialize(int w, int h, int revokeNum);
    static void Deinitialize();

    /// What a display shows: it stays the same texture. All three are none while it doesn't run.
    static Ref<RenderTexture> GetFinalPaintRT() { return s_FinalPaintRT; }
    /// Another texture after each undo and redo.
    static Ref<RenderTexture> GetRecordLayerPaintRT() { return s_RecordLayerPaintRT; }
    static Ref<RenderTexture> GetMainLayerPaintRT() { return s_MainLayerPaintRT; }

    // Between strokes.
    /// Begins anew on this photo, stretched over the canvas.
    static ReturnType SetPaintTex2D(const Ref<Texture>& backTex2D);
    /// Begins anew on the same photo, or on white.
    static ReturnType ClearUndoRedoState();
    static ReturnType Undo();
    static ReturnType Redo();
    static int CanUndoNum() { return s_Undo.Count(); }
    static int CanRedoNum() { return s_Redo.Count(); }

    // A line is a stamp on every pixel but the last, where the next line of the stroke begins. It is drawn over the
    // following frames, one section a layer and frame.
    /// With a second brush, which may be none, for a glow beneath it.
    static ReturnType PaintLine_MainRecordLayer(const Ref<Texture>& brush, const Ref<Texture>& effectBrush, float scale,
                                                float effectAlpha, Vector2 start, Vector2 end);
    static ReturnType PaintLine_MainLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale,
                                          float alpha);
    static ReturnType PaintLine_RecordLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale,
                                            float alpha);
    /// Erases down to the photo.
    static ReturnType ClearRecordLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale);
    /// The stamps of a section, 75 at least.
    static void SetLineSectionMinNum(int num) { s_LineSectionDrawNum = std::max(num, c_LineSectionDrawMinNum); }

    // Drawn at once. A stamp has its middle on the point, and turns clockwise by radians.
    static ReturnType PaintPoint_MainLayer(const Ref<Texture>& brush, Vector2 point, float scale, float alpha,
                                           float rotation);
    static ReturnType PaintPoint_RecordLayer(const Ref<Texture>& brush, Vector2 point, float scale, float alpha,
                                             float rotation);
    /// Where the camera shows the text, with the canvas over all of its view.
    static ReturnType PaintText_RecordLayer(const Ref<PainterTextHelper>& source, const Ref<Camera>& camera);
    /// The offset moves the letters within their object.
    static ReturnType PaintText_RecordLayerOffset(const Ref<PainterTextHelper>& source, const Ref<Camera>& camera,
                                                  Vector2 offset);

    /// Draws what still waits, and makes the stroke part of the record layer.
    static ReturnType PaintEnd();

    void onUpdate() override { OnUpdate(); }
    /// However the component ends, the painter ends with it.
    void onDestroyed() override;

private:
    enum class OprateType { Paint, PaintEnd };
    enum class PaintLayer { Main, Record, Clear };
    enum class PaintMode { Point, Line, Clear };
    /// Of the material "Painter/Painter".
    enum class PassType { Combine, Blend, ClearAlpha, Point, PointRot, DrawFont, DrawBack };

    struct Stamp {
        PaintMode mode;
        Ref<Texture> paintTex2D;
        float scale, alpha, rotation = 0;
    };
    /// `num` stamps, one pixel apart.
    struct LineSection : Stamp {
        Vector2 spoint, dir;
        int num;
    };
    using Snapshots = Deque<Ref<RenderTexture>>;

    static bool InitializeMaterial();
    static void InitializePaintRT(int revokeNum);
    static void ReleaseMaterial() { s_PaintMaterial = nullptr; }
    static void ReleasePaintRT();
    static ReturnType checkIdle();
    static ReturnType checkBrush(const Ref<Texture>& brush);

    static void InternalClearUndoRedoState();
    static void InternalSetPaintTex2D(const Ref<Texture>& backTex2D);
    static void RecordPaint();
    static void InternalUndo() { swapRecord(s_Undo, s_Redo, "RedoRT"); }
    static void InternalRedo() { swapRecord(s_Redo, s_Undo, "UndoRT"); }
    static void swapRecord(Snapshots& from, Snapshots& to, const char* name);
    static void giveBack(Snapshots& snapshots);

    static void InternalAutoPaintBegin();
    static void InternalPaintEnd();
    static void bake();
    static void OnUpdate();

    static const Ref<RenderTexture>& textureOf(PaintLayer layer);
    static std::vector<LineSection>& sectionsOf(PaintLayer layer);
    static ReturnType paintLine(PaintLayer layer, const Stamp& stamp, Vector2 start, Vector2 end);
    static void InternalPaintLine(PaintLayer layer, const Stamp& stamp, Vector2 start, Vector2 end);
    static void AddLineSection(PaintLayer layer, const LineSection& section) { sectionsOf(layer).push_back(section); }
    static bool HaveLineSection(PaintLayer layer) { return !sectionsOf(layer).empty(); }
    static void RenderOneLineSection(PaintLayer layer);
    static void FlashRenderOneLineSection(PaintLayer layer);
    static void FlashRender() { FlashRenderOneLineSection(PaintLayer::Main); }
    static void FlashRecordRender() { FlashRenderOneLineSection(PaintLayer::Record); }
    static void FlashClearRender() { FlashRenderOneLineSection(PaintLayer::Clear); }
    static void stampAlong(PaintLayer layer, const LineSection& section);
    static ReturnType paintPoint(PaintLayer layer, const Stamp& stamp, Vector2 point);
    static void InternalPaintPointRot(PaintLayer layer, const Stamp& stamp, Vector2 point);
    static void InternalPaintText(const PainterTextHelper& source, const Camera& camera, Vector2 offset);

    static void InternalPaintFinal();
    static void showRecordAlone();
    static void combine(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target, PassType pass,
                        PixelRect part);
    static Vector2 size() { return {s_Width, s_Height}; }
    static PixelRect all() { return {0, 0, s_Width, s_Height}; }
    static std::uint64_t latestChange();

    static Ref<PainterManager> s_Instance;
    static inline int s_Width = 0, s_Height = 0;
    static inline Ref<Material> s_PaintMaterial;
    static inline Ref<Texture> s_BackTex2D;
    static inline PainterRTPool s_PainterRTPool;
    static inline Ref<RenderTexture> s_MainLayerPaintRT, s_RecordLayerPaintRT, s_ClearLayerPaintRT, s_FinalPaintRT;
    static inline Snapshots s_Undo, s_Redo;  // of the record layer, the newest at the back
    static inline int s_StackCapacity = 1;
    static inline OprateType s_CurOprateType = OprateType::PaintEnd;
    static inline int s_IdleFrames = 0;  // since the last stroke, counted up to 2

    static constexpr int c_LineSectionDrawMinNum = 75;
    static inline int s_LineSectionDrawNum = c_LineSectionDrawMinNum;
    static inline std::vector<LineSection> s_LineSectionList_MainLayer, s_LineSectionList_RecordLayer,
        s_LineSectionList_ClearLayer;

    // Only what was stamped is composed anew and baked, as long as nothing else has changed the textures.
    static inline PixelRect s_Outdated, s_Unbaked;
    static inline std::uint64_t s_KnownChange = 0;
};

}  // namespace dorvo::Tolvane
