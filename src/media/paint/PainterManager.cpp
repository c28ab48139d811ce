/*
 * Paints stamps, lines and text on a photo through three layers and composes them into a final
 * texture. The first paint call after a pause opens a stroke and saves the record layer for undo;
 * `PaintEnd` closes it and bakes the layers into the record layer. Lines wait as sections that
 * `OnUpdate` draws bit by bit, while points and text are drawn at once. Two rectangles limit the
 * work: `s_Outdated` is what the final texture still lacks, `s_Unbaked` what the record layer
 * does. The history and the photo can change only between strokes.
 */
#include "media/paint/PainterManager.h"

#include <glm/common.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>

#include "effects/filters/FilterTools.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Mesh.h"
#include "engine/object/Finite.h"
#include "media/paint/PainterTextHelper.h"

namespace dorvo {
namespace Tolvane {

using enum ReturnType;

constinit Ref<PainterManager> PainterManager::s_Instance;

// Its life -----------------------------------------------------------------------------------------------------------

ReturnType PainterManager::Initialize(int w, int h, int revokeNum) {
    // A second call succeeds but changes nothing: the canvas keeps its first size and history
    // length.
    if (s_Instance) return Success;
    if (!Picture::fits(w, h)) throw ArgumentError("the canvas is too large");
    // Checked before the object is made, so a missing material leaves no half-built instance
    // behind.
    if (!InitializeMaterial()) return MissPaintMaterial;
    s_Width = std::max(w, 1), s_Height = std::max(h, 1);

    Ref<SceneObject> object = SceneObject::make("_PainterManager");
    object->keepAcrossScenes();
    s_Instance = object->add<PainterManager>();
    // The pool has to know the size before the layers are taken from it. A negative `revokeNum`
    // becomes 0, which turns snapshots off.
    s_PainterRTPool.Initialize(s_Width, s_Height);
    InitializePaintRT(std::max(revokeNum, 0));
    return Success;
}

bool PainterManager::InitializeMaterial() {
    s_PaintMaterial = switchedMaterial(true, s_PaintMaterial, "Painter/Painter");
    return bool(s_PaintMaterial);
}

void PainterManager::InitializePaintRT(int revokeNum) {
    s_StackCapacity = revokeNum;
    s_MainLayerPaintRT = s_PainterRTPool.Get("MainLayerPaintRT");
    s_RecordLayerPaintRT = s_PainterRTPool.Get("RecordLayerPaintRT");
    s_ClearLayerPaintRT = s_PainterRTPool.Get("ClearLayerPaintRT");
    s_FinalPaintRT = s_PainterRTPool.Get("FinalPaintRT");
    // Starting out as ended is what lets `checkIdle` succeed and makes the first paint call open a
    // stroke.
    s_CurOprateType = OprateType::PaintEnd;
    s_Outdated = s_Unbaked = {};
}

void PainterManager::Deinitialize() {
    if (s_Instance) s_Instance->sceneObject().destroyNow();
}

void PainterManager::onDestroyed() {
    // The textures and lists belong to the class, not to one object, so only the current instance
    // may release them.
    if (s_Instance.behind() != this) return;
    s_Instance = nullptr;
    ReleaseMaterial();
    ReleasePaintRT();
    // The pool goes last, after every layer and snapshot has been handed back to it.
    s_PainterRTPool.Deinitialize();
}

void PainterManager::ReleasePaintRT() {
    for (auto* texture : {&s_MainLayerPaintRT, &s_RecordLayerPaintRT, &s_ClearLayerPaintRT, &s_FinalPaintRT})
        s_PainterRTPool.Back(std::move(*texture));
    s_BackTex2D = nullptr;
    giveBack(s_Undo);
    giveBack(s_Redo);
    for (PaintLayer layer : {PaintLayer::Main, PaintLayer::Record, PaintLayer::Clear}) sectionsOf(layer).clear();
}

ReturnType PainterManager::checkIdle() {
    if (!s_Instance) return NotInitialize;
    return s_CurOprateType == OprateType::PaintEnd ? Success : NotPaintEnd;
}

ReturnType PainterManager::checkBrush(const Ref<Texture>& brush) {
    if (!s_Instance) return NotInitialize;
    return brush ? Success : InputTexture2DIsNull;
}

// The photo and the history ------------------------------------------------------------------------------------------

ReturnType PainterManager::SetPaintTex2D(const Ref<Texture>& backTex2D) {
    // Without an instance the missing texture isn't reported here, so that the caller gets
    // `NotInitialize` from the next check.
    if (s_Instance && !backTex2D) return InputTexture2DIsNull;
    if (checkIdle() != Success) return checkIdle();
    // The snapshots show the previous photo, so they go before the new one is put in.
    InternalClearUndoRedoState();
    InternalSetPaintTex2D(backTex2D);
    return Success;
}

ReturnType PainterManager::ClearUndoRedoState() {
    if (checkIdle() != Success) return checkIdle();
    InternalClearUndoRedoState();
    // The photo is copied over the record layer again, so all baked strokes are lost together with
    // the history.
    InternalSetPaintTex2D(s_BackTex2D);
    return Success;
}

// The record layer is left alone here; both callers replace it right afterwards through
// `InternalSetPaintTex2D`.
void PainterManager::InternalClearUndoRedoState() {
    giveBack(s_Undo);
    giveBack(s_Redo);
    ClearRT(s_MainLayerPaintRT);
    ClearRT(s_ClearLayerPaintRT);
}

/// Without a texture it is white.
void PainterManager::InternalSetPaintTex2D(const Ref<Texture>& backTex2D) {
    s_BackTex2D = backTex2D;
    Drawing::copy(s_BackTex2D, s_RecordLayerPaintRT);
    showRecordAlone();
}

void PainterManager::giveBack(Snapshots& snapshots) {
    while (snapshots.Count() > 0) s_PainterRTPool.Back(snapshots.PopBack());
}

void PainterManager::RecordPaint() {
    // With no capacity there is nothing to give back either, and `PopFront` is never reached with
    // an empty list.
    if (s_StackCapacity == 0) return;
    // A new stroke starts from the present picture, so the undone ones no longer follow from it.
    giveBack(s_Redo);
    // The oldest snapshot returns to the pool before a new one is requested. With a capacity of 3
    // and 3 snapshots, the first goes and the count is 3 again afterwards.
    if (s_Undo.Count() == s_StackCapacity) s_PainterRTPool.Back(s_Undo.PopFront());
    Ref<RenderTexture> snapshot = s_PainterRTPool.Get("UndoRT");
    Drawing::copy(s_RecordLayerPaintRT, snapshot);
    s_Undo.PushBack(snapshot);
}

ReturnType PainterManager::Undo() {
    if (checkIdle() != Success) return checkIdle();
    if (CanUndoNum() == 0) return UndoEmpty;
    InternalUndo();
    return Success;
}

ReturnType PainterManager::Redo() {
    if (checkIdle() != Success) return checkIdle();
    if (CanRedoNum() == 0) return RedoEmpty;
    InternalRedo();
    return Success;
}

// Exchanges textures instead of copying pixels: the present record layer becomes the newest
// snapshot in `to`, and the newest in `from` takes its place. `from` must not be empty, which
// `Undo` and `Redo` check beforehand. The sum of both lists stays the same, so the capacity can't
// be exceeded.
void PainterManager::swapRecord(Snapshots& from, Snapshots& to, const char* name) {
    s_RecordLayerPaintRT->setName(name);
    to.PushBack(std::exchange(s_RecordLayerPaintRT, from.PopBack()));
    s_RecordLayerPaintRT->setName("RecordLayerPaintRT");
    showRecordAlone();
}

// Strokes ------------------------------------------------------------------------------------------------------------

void PainterManager::InternalAutoPaintBegin() {
    // Later paint calls of the same stroke find `Paint` already set, so one stroke makes one
    // snapshot. It has to be taken before anything is drawn, or undo would keep part of the
    // stroke.
    if (std::exchange(s_CurOprateType, OprateType::Paint) == OprateType::PaintEnd) RecordPaint();
}

ReturnType PainterManager::PaintEnd() {
    if (!s_Instance) return NotInitialize;
    if (s_CurOprateType == OprateType::PaintEnd) return AlreadyPaintEnd;
    InternalPaintEnd();
    return Success;
}

void PainterManager::InternalPaintEnd() {
    s_CurOprateType = OprateType::PaintEnd;
    FlashRender();
    FlashRecordRender();
    FlashClearRender();
    // Baking comes last because it empties the main and clear layers; whatever the calls above
    // draw has to be on them by then.
    bake();
}

/// The final texture holds the copy to bake from: a borrowed one would be new memory after any stroke of some length,
/// and getting that costs more than all the rest.
void PainterManager::bake() {
    if (latestChange() != s_KnownChange) s_Outdated = all();
    // Both rectangles are emptied as they are read, so the next stroke starts with nothing
    // pending. What was drawn but not yet composed still counts, since this stroke won't be
    // composed again before its layers are cleared.
    PixelRect part = std::exchange(s_Unbaked, {}).with(std::exchange(s_Outdated, {}).inside(all()));
    Drawing::copy(s_RecordLayerPaintRT, s_FinalPaintRT);
    combine(s_FinalPaintRT, s_RecordLayerPaintRT, PassType::Blend, part);
    ClearRT(s_MainLayerPaintRT);
    ClearRT(s_ClearLayerPaintRT);
    Drawing::copy(s_RecordLayerPaintRT, s_FinalPaintRT);  // what composing gives with two empty layers
    // Noted after the copies and clears above, so that they aren't taken for a change from
    // elsewhere.
    s_KnownChange = latestChange();
}

void PainterManager::OnUpdate() {
    bool drawn = false;
    // At most one section per layer is drawn in an update, which spreads a long line over several.
    // Composing once afterwards serves all three layers.
    for (PaintLayer layer : {PaintLayer::Main, PaintLayer::Record, PaintLayer::Clear})
        if (HaveLineSection(layer)) RenderOneLineSection(layer), drawn = true;
    if (drawn) InternalPaintFinal();
    // The memory of the next snapshot is fetched while no finger waits, and the last stroke has been shown.
    s_IdleFrames = s_CurOprateType == OprateType::PaintEnd ? std::min(s_IdleFrames + 1, 2) : 0;
    // When undo and redo together fill the capacity, the next `RecordPaint` gives at least one
    // snapshot back before it asks for another, so no spare is needed.
    if (s_IdleFrames == 2 && s_Undo.Count() + s_Redo.Count() < s_StackCapacity) s_PainterRTPool.keepOneReady();
}

// Lines and stamps ---------------------------------------------------------------------------------------------------

const Ref<RenderTexture>& PainterManager::textureOf(PaintLayer layer) {
    if (layer == PaintLayer::Record) return s_RecordLayerPaintRT;
    return layer == PaintLayer::Clear ? s_ClearLayerPaintRT : s_MainLayerPaintRT;
}

std::vector<PainterManager::LineSection>& PainterManager::sectionsOf(PaintLayer layer) {
    if (layer == PaintLayer::Record) return s_LineSectionList_RecordLayer;
    return layer == PaintLayer::Clear ? s_LineSectionList_ClearLayer : s_LineSectionList_MainLayer;
}

ReturnType PainterManager::PaintLine_MainRecordLayer(const Ref<Texture>& brush, const Ref<Texture>& effectBrush,
                                                     float scale, float effectAlpha, Vector2 start, Vector2 end) {
    // The main layer gets full alpha; `effectAlpha` applies to the record layer alone. Without an
    // effect brush the main line is enough for success, and if the main line is refused the record
    // layer isn't tried.
    ReturnType answer = PaintLine_MainLayer(brush, start, end, scale, 1);
    return answer == Success && effectBrush ? PaintLine_RecordLayer(effectBrush, start, end, scale, effectAlpha)
                                            : answer;
}

ReturnType PainterManager::PaintLine_MainLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale,
                                               float alpha) {
    return paintLine(PaintLayer::Main, {PaintMode::Line, brush, scale, alpha}, start, end);
}

ReturnType PainterManager::PaintLine_RecordLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale,
                                                 float alpha) {
    return paintLine(PaintLayer::Record, {PaintMode::Line, brush, scale, alpha}, start, end);
}

ReturnType PainterManager::ClearRecordLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale) {
    // The stamps land on the clear layer, so the record layer keeps its pixels until the stroke is
    // baked.
    return paintLine(PaintLayer::Clear, {PaintMode::Clear, brush, scale, 1}, start, end);
}

ReturnType PainterManager::paintLine(PaintLayer layer, const Stamp& stamp, Vector2 start, Vector2 end) {
    // Returning before the stroke opens means that a call without a brush takes no snapshot and
    // drops no redo history.
    if (checkBrush(stamp.paintTex2D) != Success) return checkBrush(stamp.paintTex2D);
    finite(Vector4(start, end), "a line");
    InternalAutoPaintBegin();
    InternalPaintLine(layer, stamp, start, end);
    return Success;
}

void PainterManager::InternalPaintLine(PaintLayer layer, const Stamp& stamp, Vector2 start, Vector2 end) {
    start = glm::clamp(start, Vector2(0), size());
    end = glm::clamp(end, Vector2(0), size());
    float length = glm::distance(start, end), section = float(s_LineSectionDrawNum);
    // A tap, or two ends clamped to the same place, becomes a single stamp. This also keeps the
    // division below from dividing by zero.
    if (length <= 0) return AddLineSection(layer, {stamp, start, Vector2(0), 1});
    Vector2 dir = (end - start) / length;
    // One stamp per pixel of length. If a section held 10, a line of 25 would become sections of
    // 10, 10 and 5, starting at 0, 10 and 20. The last stamp lies at 24; a line that goes on from
    // the end point begins with that point.
    for (float covered = 0; covered < length; covered += section)
        AddLineSection(layer, {stamp, start + dir * covered, dir, int(std::min(length - covered, section))});
}

void PainterManager::RenderOneLineSection(PaintLayer layer) {
    std::vector<LineSection>& sections = sectionsOf(layer);
    // Taken from the front to keep the order in which the line was drawn. The list must not be
    // empty, which `OnUpdate` checks.
    LineSection first = std::move(sections.front());
    sections.erase(sections.begin());
    stampAlong(layer, first);
}

void PainterManager::FlashRenderOneLineSection(PaintLayer layer) {
    // The list is emptied in the same step as it is taken, so no section can be drawn a second
    // time by a later update.
    for (const LineSection& section : std::exchange(sectionsOf(layer), {})) stampAlong(layer, section);
}

void PainterManager::stampAlong(PaintLayer layer, const LineSection& section) {
    if (!section.paintTex2D) return;  // destroyed while its line waited
    for (int i = 0; i < section.num; ++i)
        InternalPaintPointRot(layer, section, section.spoint + section.dir * float(i));
}

ReturnType PainterManager::PaintPoint_MainLayer(const Ref<Texture>& brush, Vector2 point, float scale, float alpha,
                                                float rotation) {
    return paintPoint(PaintLayer::Main, {PaintMode::Point, brush, scale, alpha, rotation}, point);
}

ReturnType PainterManager::PaintPoint_RecordLayer(const Ref<Texture>& brush, Vector2 point, float scale, float alpha,
                                                  float rotation) {
    return paintPoint(PaintLayer::Record, {PaintMode::Point, brush, scale, alpha, rotation}, point);
}

ReturnType PainterManager::paintPoint(PaintLayer layer, const Stamp& stamp, Vector2 point) {
    if (checkBrush(stamp.paintTex2D) != Success) return checkBrush(stamp.paintTex2D);
    InternalAutoPaintBegin();
    // This doesn't queue, so a point shows at once, even ahead of line sections that are still
    // waiting.
    InternalPaintPointRot(layer, stamp, point);
    InternalPaintFinal();
    return Success;
}

void PainterManager::InternalPaintPointRot(PaintLayer layer, const Stamp& stamp, Vector2 point) {
    // Looked up by the mode's number, so the order has to follow that of `PaintMode`, and a new
    // mode needs its own entry.
    constexpr PassType passOfMode[] = {PassType::PointRot, PassType::Point, PassType::ClearAlpha};
    // Must come before drawing: the version noted at the end would otherwise hide a change made
    // elsewhere, and its pixels would never be composed.
    if (latestChange() != s_KnownChange) s_Outdated = all();
    Vector2 brushSize(stamp.paintTex2D->width(), stamp.paintTex2D->height());
    // Size and position are fractions of the canvas: a brush 64 wide on a canvas 640 wide gives
    // 0.1.
    s_PaintMaterial->set("_WidthHeightPos", Vector4(brushSize / size(), point / size()));
    s_PaintMaterial->set("_ScaleAlphaRot", Vector4(stamp.scale, stamp.alpha, stamp.rotation, 0));
    Drawing::pass(stamp.paintTex2D, textureOf(layer), *s_PaintMaterial, int(passOfMode[int(stamp.mode)]));

    // Half the diagonal covers every rotation, and 2 pixels are added as a margin. A brush of 30
    // by 40 at scale 2 has a diagonal of 50, so it reaches 50 + 2 = 52 pixels from its centre.
    float reach = glm::length(brushSize) * std::abs(stamp.scale) / 2 + 2;  // however it is turned
    s_Outdated = s_Outdated.with(pixelsBetween(point.x - reach, point.y - reach, point.x + reach, point.y + reach));
    s_KnownChange = latestChange();
}

// Text ---------------------------------------------------------------------------------------------------------------

ReturnType PainterManager::PaintText_RecordLayer(const Ref<PainterTextHelper>& source, const Ref<Camera>& camera) {
    return PaintText_RecordLayerOffset(source, camera, Vector2(0));
}

ReturnType PainterManager::PaintText_RecordLayerOffset(const Ref<PainterTextHelper>& source, const Ref<Camera>& camera,
                                                       Vector2 offset) {
    if (!s_Instance) return NotInitialize;
    if (!source) return InputPainterTextHelperIsNull;
    if (!source->GetPainterTextMesh()) return InputPainterTextHelperMeshIsNull;
    if (!camera) return InputUICameraIsNull;
    source->catchUp();
    InternalAutoPaintBegin();
    InternalPaintText(*source, *camera, offset);
    // Text adds no rectangle of its own. The record layer's newer version makes this call compose
    // the whole canvas.
    InternalPaintFinal();
    return Success;
}

void PainterManager::InternalPaintText(const PainterTextHelper& source, const Camera& camera, Vector2 offset) {
    // The offset is applied before the text's own transform, so it is in the text's local units
    // and turns and scales with it.
    Matrix toClip = glm::translate(camera.worldToClip() * source.transform().localToWorld(), Vector3(offset, 0));
    Ref<Material> shownWith = source.GetMaterial();
    s_PaintMaterial->set("_MainTex", source.GetTextMainTexture2D());
    s_PaintMaterial->set("_Color", shownWith ? shownWith->color("_Color") : Color());
    s_PaintMaterial->setMatrix("_MatrixText", toClip);
    // The identity goes in here because `_MatrixText` already carries the whole way to clip space.
    Drawing::triangles(source.GetPainterTextMesh()->geometry(), Matrix(1), s_RecordLayerPaintRT, *s_PaintMaterial,
                       int(PassType::DrawFont));
}

// Composing ----------------------------------------------------------------------------------------------------------

std::uint64_t PainterManager::latestChange() {
    return std::max({s_MainLayerPaintRT->version(), s_RecordLayerPaintRT->version(), s_ClearLayerPaintRT->version(),
                     s_FinalPaintRT->version(), s_BackTex2D ? s_BackTex2D->version() : 0});
}

void PainterManager::InternalPaintFinal() {
    if (latestChange() != s_KnownChange) s_Outdated = all();
    PixelRect part = std::exchange(s_Outdated, {}).inside(all());
    combine(s_RecordLayerPaintRT, s_FinalPaintRT, PassType::Combine, part);
    // What is composed during a stroke adds up here, so that baking covers all of it and not just
    // the last part.
    s_Unbaked = s_Unbaked.with(part);
    s_KnownChange = latestChange();
}

/// Between strokes, when the record layer is another picture. The next stroke has no more to bake for that.
void PainterManager::showRecordAlone() {
    // Undo, redo and a new photo replace every pixel, so no smaller rectangle would do.
    s_Outdated = all();
    InternalPaintFinal();
    // Emptied after composing, which has just added the whole canvas to it.
    s_Unbaked = {};
}

void PainterManager::combine(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target, PassType pass,
                             PixelRect part) {
    // With nothing to refresh, the target keeps what it has.
    if (part.isEmpty()) return;
    s_PaintMaterial->set("_MainLayerRT", s_MainLayerPaintRT);
    s_PaintMaterial->set("_ClearLayerRT", s_ClearLayerPaintRT);
    s_PaintMaterial->set("_BackTex", s_BackTex2D);
    // The rectangle as fractions of the canvas: on 200 by 100, a part at (50, 20) that is 100 wide
    // and 50 high gives 0.25, 0.2, 0.5, 0.5.
    s_PaintMaterial->set("_Touched",
                         Vector4(part.left, part.bottom, part.width(), part.height()) / Vector4(size(), size()));
    // `picture` and `target` have to be different textures, since the pass reads one while it
    // writes the other.
    Drawing::pass(picture, target, *s_PaintMaterial, int(pass));
}

void PainterManager::describe(ClassOf<PainterManager>& it) { it.extends<Component>(); }

}  // namespace Tolvane

DORVO_CLASS(Tolvane::PainterManager);

}  // namespace dorvo
