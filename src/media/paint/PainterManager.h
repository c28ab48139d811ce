#pragma once
#include <deque>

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

/// Paints lines, stamps and text over a photo, erases, undoes and redoes. There is one painter; while it runs, its
/// state lives in a component that survives scene changes.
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
    static Ref<RenderTexture> GetFinalPaintRT() { return s_Instance ? s_Instance->final_ : nullptr; }
    /// Another texture after each undo and redo.
    static Ref<RenderTexture> GetRecordLayerPaintRT() { return s_Instance ? s_Instance->record_.texture : nullptr; }
    static Ref<RenderTexture> GetMainLayerPaintRT() { return s_Instance ? s_Instance->main_.texture : nullptr; }

    // Between strokes.
    /// Begins anew on this photo, stretched over the canvas.
    static ReturnType SetPaintTex2D(const Ref<Texture>& backTex2D);
    /// Begins anew on the same photo, or on white.
    static ReturnType ClearUndoRedoState();
    static ReturnType Undo();
    static ReturnType Redo();
    static int CanUndoNum() { return s_Instance ? s_Instance->undo_.Count() : 0; }
    static int CanRedoNum() { return s_Instance ? s_Instance->redo_.Count() : 0; }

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

    void onUpdate() override;
    void onDestroyed() override;

private:
    enum class OprateType { Paint, PaintEnd };
    enum class PaintLayer { Main, Record, Clear };
    /// Of the material "Painter/Painter".
    enum class PassType { Combine, Blend, ClearAlpha, Point, PointRot, DrawFont, DrawBack };

    struct Stamp {
        Ref<Texture> brush;
        float scale, alpha, rotation = 0;
    };
    /// `num` stamps, one pixel apart.
    struct LineSection {
        Stamp stamp;
        Vector2 spoint, dir;
        int num;
    };
    struct Layer {
        Ref<RenderTexture> texture;
        PassType linePass = PassType::Point;
        std::deque<LineSection> sections;  // not drawn yet
    };

    static ReturnType checkIdle();
    static ReturnType checkBrush(const Ref<Texture>& brush);
    static ReturnType paintLine(PaintLayer layer, const Stamp& stamp, Vector2 start, Vector2 end);
    static ReturnType paintPoint(PaintLayer layer, const Stamp& stamp, Vector2 point);

    Layer& layerOf(PaintLayer layer);
    void InitializePaintRT(int w, int h, int revokeNum);
    void InternalAutoPaintBegin();
    void RecordPaint();
    void InternalPaintLine(Layer& layer, const Stamp& stamp, Vector2 start, Vector2 end);
    void InternalPaintPointRot(const Layer& layer, const Stamp& stamp, Vector2 point, PassType pass);
    void RenderOneLineSection(Layer& layer);
    void InternalPaintText(const PainterTextHelper& source, const Camera& camera, Vector2 offset);
    void InternalPaintEnd();
    void InternalPaintFinal();
    void InternalClearUndoRedoState();
    void combine(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target, PassType pass, PixelRect part);
    void swapRecord(Deque<Ref<RenderTexture>>& from, Deque<Ref<RenderTexture>>& to, const char* name);
    void giveBack(Deque<Ref<RenderTexture>>& snapshots);
    PixelRect all() const { return {0, 0, int(size_.x), int(size_.y)}; }
    std::uint64_t latestChange() const;

    static constexpr int c_LineSectionDrawMinNum = 75;
    static inline int s_LineSectionDrawNum = c_LineSectionDrawMinNum;
    static Ref<PainterManager> s_Instance;

    Vector2 size_{0};
    Ref<Material> material_;
    Ref<Texture> background_;
    PainterRTPool pool_;
    Layer main_, record_, clear_{nullptr, PassType::ClearAlpha};
    Ref<RenderTexture> final_;
    Deque<Ref<RenderTexture>> undo_, redo_;  // of the record layer, the newest at the back
    int capacity_ = 0;
    OprateType state_ = OprateType::PaintEnd;
    // Only what was stamped is composed anew and baked, as long as nothing else has changed the textures.
    PixelRect outdated_, unbaked_;
    std::uint64_t knownChange_ = 0;
};

}  // namespace dorvo::Tolvane
