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
    if (s_Instance) return Success;
    Ref<Material> material = switchedMaterial(true, nullptr, "Painter/Painter");
    if (!material) return MissPaintMaterial;
    if (!Picture::fits(w, h)) throw ArgumentError("the canvas is too large");

    Ref<SceneObject> object = SceneObject::make("_PainterManager");
    object->keepAcrossScenes();
    s_Instance = object->add<PainterManager>();
    s_Instance->material_ = material;
    s_Instance->InitializePaintRT(std::max(w, 1), std::max(h, 1), std::max(revokeNum, 0));
    return Success;
}

void PainterManager::InitializePaintRT(int w, int h, int revokeNum) {
    size_ = {w, h};
    capacity_ = revokeNum;
    pool_.Initialize(w, h);
    main_.texture = pool_.Get("MainLayerPaintRT");
    record_.texture = pool_.Get("RecordLayerPaintRT");
    clear_.texture = pool_.Get("ClearLayerPaintRT");
    final_ = pool_.Get("FinalPaintRT");
}

void PainterManager::Deinitialize() {
    if (s_Instance) s_Instance->sceneObject().destroyNow();
}

void PainterManager::onDestroyed() {
    material_ = nullptr;
    background_ = nullptr;
    for (Layer* layer : {&main_, &record_, &clear_}) pool_.Back(std::move(layer->texture)), layer->sections.clear();
    pool_.Back(std::move(final_));
    giveBack(undo_);
    giveBack(redo_);
    pool_.Deinitialize();
    if (s_Instance.behind() == this) s_Instance = nullptr;
}

ReturnType PainterManager::checkIdle() {
    if (!s_Instance) return NotInitialize;
    return s_Instance->state_ == OprateType::PaintEnd ? Success : NotPaintEnd;
}

ReturnType PainterManager::checkBrush(const Ref<Texture>& brush) {
    if (!s_Instance) return NotInitialize;
    return brush ? Success : InputTexture2DIsNull;
}

// The photo and the history ------------------------------------------------------------------------------------------

ReturnType PainterManager::SetPaintTex2D(const Ref<Texture>& backTex2D) {
    if (s_Instance && !backTex2D) return InputTexture2DIsNull;
    if (checkIdle() != Success) return checkIdle();
    s_Instance->background_ = backTex2D;
    return ClearUndoRedoState();
}

ReturnType PainterManager::ClearUndoRedoState() {
    if (checkIdle() != Success) return checkIdle();
    s_Instance->InternalClearUndoRedoState();
    return Success;
}

void PainterManager::InternalClearUndoRedoState() {
    giveBack(undo_);
    giveBack(redo_);
    Drawing::clear(main_.texture);
    Drawing::clear(clear_.texture);
    Drawing::copy(background_, record_.texture);
    InternalPaintFinal();
}

void PainterManager::giveBack(Deque<Ref<RenderTexture>>& snapshots) {
    while (snapshots.Count() > 0) pool_.Back(snapshots.PopBack());
}

void PainterManager::RecordPaint() {
    if (capacity_ == 0) return;
    giveBack(redo_);
    if (undo_.Count() == capacity_) pool_.Back(undo_.PopFront());
    Ref<RenderTexture> snapshot = pool_.Get("UndoRT");
    Drawing::copy(record_.texture, snapshot);
    undo_.PushBack(snapshot);
}

ReturnType PainterManager::Undo() {
    if (checkIdle() != Success) return checkIdle();
    if (CanUndoNum() == 0) return UndoEmpty;
    s_Instance->swapRecord(s_Instance->undo_, s_Instance->redo_, "RedoRT");
    return Success;
}

ReturnType PainterManager::Redo() {
    if (checkIdle() != Success) return checkIdle();
    if (CanRedoNum() == 0) return RedoEmpty;
    s_Instance->swapRecord(s_Instance->redo_, s_Instance->undo_, "UndoRT");
    return Success;
}

void PainterManager::swapRecord(Deque<Ref<RenderTexture>>& from, Deque<Ref<RenderTexture>>& to, const char* name) {
    record_.texture->setName(name);
    to.PushBack(std::exchange(record_.texture, from.PopBack()));
    record_.texture->setName("RecordLayerPaintRT");
    outdated_ = all();
    InternalPaintFinal();
}

// Strokes ------------------------------------------------------------------------------------------------------------

PainterManager::Layer& PainterManager::layerOf(PaintLayer layer) {
    return layer == PaintLayer::Record ? record_ : layer == PaintLayer::Clear ? clear_ : main_;
}

void PainterManager::InternalAutoPaintBegin() {
    if (std::exchange(state_, OprateType::Paint) == OprateType::PaintEnd) RecordPaint();
}

ReturnType PainterManager::PaintEnd() {
    if (!s_Instance) return NotInitialize;
    if (s_Instance->state_ == OprateType::PaintEnd) return AlreadyPaintEnd;
    s_Instance->InternalPaintEnd();
    return Success;
}

void PainterManager::InternalPaintEnd() {
    state_ = OprateType::PaintEnd;
    for (Layer* layer : {&main_, &record_, &clear_})
        while (!layer->sections.empty()) RenderOneLineSection(*layer);
    InternalPaintFinal();
    BorrowedTexture before("RecordCopy", *record_.texture);
    Drawing::copy(record_.texture, before.texture);
    combine(before.texture, record_.texture, PassType::Blend, std::exchange(unbaked_, {}));
    Drawing::clear(main_.texture);
    Drawing::clear(clear_.texture);
    knownChange_ = latestChange();  // baking and composing are one formula: what is shown stays right
}

void PainterManager::onUpdate() {
    bool drawn = false;
    for (Layer* layer : {&main_, &record_, &clear_})
        if (!layer->sections.empty()) RenderOneLineSection(*layer), drawn = true;
    if (drawn) InternalPaintFinal();
}

// Lines and stamps ---------------------------------------------------------------------------------------------------

ReturnType PainterManager::PaintLine_MainRecordLayer(const Ref<Texture>& brush, const Ref<Texture>& effectBrush,
                                                     float scale, float effectAlpha, Vector2 start, Vector2 end) {
    ReturnType answer = PaintLine_MainLayer(brush, start, end, scale, 1);
    return answer == Success && effectBrush ? PaintLine_RecordLayer(effectBrush, start, end, scale, effectAlpha)
                                            : answer;
}

ReturnType PainterManager::PaintLine_MainLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale,
                                               float alpha) {
    return paintLine(PaintLayer::Main, {brush, scale, alpha}, start, end);
}

ReturnType PainterManager::PaintLine_RecordLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale,
                                                 float alpha) {
    return paintLine(PaintLayer::Record, {brush, scale, alpha}, start, end);
}

ReturnType PainterManager::ClearRecordLayer(const Ref<Texture>& brush, Vector2 start, Vector2 end, float scale) {
    return paintLine(PaintLayer::Clear, {brush, scale, 1}, start, end);
}

ReturnType PainterManager::paintLine(PaintLayer layer, const Stamp& stamp, Vector2 start, Vector2 end) {
    if (checkBrush(stamp.brush) != Success) return checkBrush(stamp.brush);
    finite(Vector4(start, end), "a line");
    s_Instance->InternalAutoPaintBegin();
    s_Instance->InternalPaintLine(s_Instance->layerOf(layer), stamp, start, end);
    return Success;
}

void PainterManager::InternalPaintLine(Layer& layer, const Stamp& stamp, Vector2 start, Vector2 end) {
    start = glm::clamp(start, Vector2(0), size_);
    end = glm::clamp(end, Vector2(0), size_);
    float length = glm::distance(start, end), section = float(s_LineSectionDrawNum);
    if (length <= 0) return layer.sections.push_back({stamp, start, Vector2(0), 1});
    Vector2 dir = (end - start) / length;
    for (float covered = 0; covered < length; covered += section)
        layer.sections.push_back({stamp, start + dir * covered, dir, int(std::min(length - covered, section))});
}

void PainterManager::RenderOneLineSection(Layer& layer) {
    LineSection section = std::move(layer.sections.front());
    layer.sections.pop_front();
    if (!section.stamp.brush) return;  // destroyed while its line waited
    for (int i = 0; i < section.num; ++i)
        InternalPaintPointRot(layer, section.stamp, section.spoint + section.dir * float(i), layer.linePass);
}

ReturnType PainterManager::PaintPoint_MainLayer(const Ref<Texture>& brush, Vector2 point, float scale, float alpha,
                                                float rotation) {
    return paintPoint(PaintLayer::Main, {brush, scale, alpha, rotation}, point);
}

ReturnType PainterManager::PaintPoint_RecordLayer(const Ref<Texture>& brush, Vector2 point, float scale, float alpha,
                                                  float rotation) {
    return paintPoint(PaintLayer::Record, {brush, scale, alpha, rotation}, point);
}

ReturnType PainterManager::paintPoint(PaintLayer layer, const Stamp& stamp, Vector2 point) {
    if (checkBrush(stamp.brush) != Success) return checkBrush(stamp.brush);
    s_Instance->InternalAutoPaintBegin();
    s_Instance->InternalPaintPointRot(s_Instance->layerOf(layer), stamp, point, PassType::PointRot);
    s_Instance->InternalPaintFinal();
    return Success;
}

void PainterManager::InternalPaintPointRot(const Layer& layer, const Stamp& stamp, Vector2 point, PassType pass) {
    if (latestChange() != knownChange_) outdated_ = all();
    Vector2 brushSize(stamp.brush->width(), stamp.brush->height());
    material_->set("_WidthHeightPos", Vector4(brushSize / size_, point / size_));
    material_->set("_ScaleAlphaRot", Vector4(stamp.scale, stamp.alpha, stamp.rotation, 0));
    Drawing::pass(stamp.brush, layer.texture, *material_, int(pass));

    float reach = glm::length(brushSize) * std::abs(stamp.scale) / 2 + 2;  // however it is turned
    outdated_ = outdated_.with(pixelsBetween(point.x - reach, point.y - reach, point.x + reach, point.y + reach));
    knownChange_ = latestChange();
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
    s_Instance->InternalAutoPaintBegin();
    s_Instance->InternalPaintText(*source, *camera, offset);
    s_Instance->InternalPaintFinal();
    return Success;
}

void PainterManager::InternalPaintText(const PainterTextHelper& source, const Camera& camera, Vector2 offset) {
    Matrix toClip = glm::translate(camera.worldToClip() * source.transform().localToWorld(), Vector3(offset, 0));
    Ref<Material> shownWith = source.GetMaterial();
    material_->set("_MainTex", source.GetTextMainTexture2D());
    material_->set("_Color", shownWith ? shownWith->color("_Color") : Color());
    material_->setMatrix("_MatrixText", toClip);
    Drawing::triangles(source.GetPainterTextMesh()->geometry(), Matrix(1), record_.texture, *material_,
                       int(PassType::DrawFont));
}

// Composing ----------------------------------------------------------------------------------------------------------

std::uint64_t PainterManager::latestChange() const {
    return std::max({main_.texture->version(), record_.texture->version(), clear_.texture->version(), final_->version(),
                     background_ ? background_->version() : 0});
}

void PainterManager::InternalPaintFinal() {
    if (latestChange() != knownChange_) outdated_ = all();
    PixelRect part = std::exchange(outdated_, {}).inside(all());
    combine(record_.texture, final_, PassType::Combine, part);
    unbaked_ = unbaked_.with(part);
    knownChange_ = latestChange();
}

void PainterManager::combine(const Ref<RenderTexture>& picture, const Ref<RenderTexture>& target, PassType pass,
                             PixelRect part) {
    if (part.isEmpty()) return;
    material_->set("_MainLayerRT", main_.texture);
    material_->set("_ClearLayerRT", clear_.texture);
    material_->set("_BackTex", background_);
    material_->set("_Touched", Vector4(part.left, part.bottom, part.width(), part.height()) / Vector4(size_, size_));
    Drawing::pass(picture, target, *material_, int(pass));
}

void PainterManager::describe(ClassOf<PainterManager>& it) { it.extends<Component>(); }

}  // namespace Tolvane

DORVO_CLASS(Tolvane::PainterManager);

}  // namespace dorvo
