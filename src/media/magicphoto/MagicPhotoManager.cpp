#include "media/magicphoto/MagicPhotoManager.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "effects/filters/FilterTools.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace Tolvane {

using enum ReturnType;

constinit Ref<MagicPhotoManager> MagicPhotoManager::s_Instance;

// Its life -----------------------------------------------------------------------------------------------------------

ReturnType MagicPhotoManager::Initialize(int w, int h, int) {
    if (s_Instance) return Success;
    Ref<Material> material = switchedMaterial(true, nullptr, "Painter/Magic");
    if (!material) return MissPaintMaterial;
    if (!Picture::fits(w, h)) throw ArgumentError("the magic photo is too large");

    Ref<SceneObject> object = SceneObject::make("_MagicPhotoManager");
    object->keepAcrossScenes();
    Ref<MagicPhotoManager> manager = object->add<MagicPhotoManager>();
    manager->canvas_.emplace(std::max(w, 1), std::max(h, 1), material);
    manager->reset();
    s_Instance = manager;
    return Success;
}

void MagicPhotoManager::Deinitialize() {
    if (s_Instance) s_Instance->sceneObject().destroyNow();
}

void MagicPhotoManager::onDestroyed() {
    strokes_.clear();
    triangulation_.Clear();
    release(undone_);
    release(log_);
    canvas_.reset();
    photo_ = nullptr;
    if (s_Instance.behind() == this) s_Instance = nullptr;
}

ReturnType MagicPhotoManager::checkIdle(std::optional<Kind> orAmid) {
    if (!s_Instance) return NotInitialize;
    return !s_Instance->unfinished_ || s_Instance->current().type == orAmid ? Success : NotPaintEnd;
}

ReturnType MagicPhotoManager::SetPaintTex2D(const Ref<Texture>& photo) {
    if (s_Instance && !photo) return InputTexture2DIsNull;
    if (checkIdle() != Success) return checkIdle();
    s_Instance->photo_ = photo;
    s_Instance->time_ = 0;
    return ClearUndoRedoState();
}

ReturnType MagicPhotoManager::ClearUndoRedoState() {
    if (checkIdle() != Success) return checkIdle();
    s_Instance->reset();
    return Success;
}

void MagicPhotoManager::reset() {
    strokes_.clear();
    release(undone_);
    release(log_);
    log_.push_back(std::make_unique<MagicPhotoOperation>(Kind::Speed, s_Speed));
    rebuildTriangles();
    canvas_->reset();
}

void MagicPhotoManager::release(Operations& operations) {
    for (const auto& operation : operations) canvas_->giveBack(std::move(operation->travelRT));
    operations.clear();
}

// Frames -------------------------------------------------------------------------------------------------------------

void MagicPhotoManager::onUpdate() {
    if (photo_) PaintFinal(time_ += float(Clock::delta()));
}

void MagicPhotoManager::PaintFinal(float time) {
    canvas_->PaintFinal(photo_, {time, s_Speed, s_TravelColor, s_ProtectColor});
}

Ref<RenderTexture> MagicPhotoManager::GetFinalPaintRTByTime(float time) {
    if (s_Instance) s_Instance->PaintFinal(finite(time, "time"));
    return GetFinalPaintRT();
}

bool MagicPhotoManager::EnableSystemUpdate(bool enable) {
    if (s_Instance) s_Instance->setEnabled(enable);
    return IsEnableSystemUpdate();
}

ReturnType MagicPhotoManager::setColor(Color& color, bool show, Color shown) {
    if (!s_Instance) return NotInitialize;
    color = show ? shown : Color{0, 0, 0, 0};
    return Success;
}

// Operations ---------------------------------------------------------------------------------------------------------

MagicPhotoOperateType MagicPhotoManager::GetCurOprateType() {
    return s_Instance ? s_Instance->current().type : Kind::Speed;
}

Vector2 MagicPhotoManager::onPhoto(Vector2 point) const {
    return glm::clamp(finite(point, "a point"), Vector2(0), canvas_->size());
}

/// False when the operation has begun before.
bool MagicPhotoManager::begin(Kind kind) {
    if (unfinished_) return false;
    release(undone_);
    log_.push_back(std::make_unique<MagicPhotoOperation>(kind, s_Speed));
    unfinished_ = true;
    return true;
}

ReturnType MagicPhotoManager::PaintTravel(Vector2 spoint, Vector2 epoint, int section) {
    if (checkIdle(Kind::Travel) != Success) return checkIdle();
    section = std::max(section, c_TravelLineSectionMin);
    s_Instance->travel(s_Instance->onPhoto(spoint), s_Instance->onPhoto(epoint), float(section));
    return Success;
}

void MagicPhotoManager::travel(Vector2 from, Vector2 to, float section) {
    float length = glm::distance(from, to);
    Vector2 dir = length > 0 ? (to - from) / length : Vector2(0);
    if (begin(Kind::Travel)) {
        current().travelRT = canvas_->newFlowMap();
        leftDist_ = 0;
        AddTravelPoint(Mark::TravelStart, {from, dir});
    }
    if (length <= 0) return;
    float last = -leftDist_;  // where on this segment the last point lies
    while (last + section <= length) {
        last += section;
        AddTravelPoint(Mark::Travel, {from + dir * last, dir});
    }
    leftDist_ = length - last;
}

void MagicPhotoManager::AddTravelPoint(Mark mark, MagicPhotoOperation::TravelPoint point) {
    current().travelPointDirList.push_back(point);
    canvas_->PaintPoint(mark, point);
    canvas_->paintFlow(current().travelRT, point);
}

ReturnType MagicPhotoManager::PaintProtect(Vector2 point) {
    if (checkIdle(Kind::Protect) != Success) return checkIdle();
    point = s_Instance->onPhoto(point);
    s_Instance->begin(Kind::Protect);
    s_Instance->canvas_->PaintPoint(Mark::Protect, {point, Vector2(0)});
    s_Instance->current().AddProtectPoint(point);
    return Success;
}

ReturnType MagicPhotoManager::Clear(Vector2 point, float r) {
    if (checkIdle(Kind::Clear) != Success) return checkIdle();
    s_Instance->erase(s_Instance->onPhoto(point), r);
    return Success;
}

/// The marks go at once; the flow waits for the end of the gesture.
void MagicPhotoManager::erase(Vector2 point, float r) {
    begin(Kind::Clear);
    bool erased = false;
    for (const auto& older : log_) {
        if (older->type == Kind::Travel) erased |= current().ClearTravel(point, r, *older);
        if (older->type == Kind::Protect) erased |= current().ClearProtect(point, r, *older);
    }
    if (erased) rebuildOverlay();
}

ReturnType MagicPhotoManager::SetTravelSpeed(float speed) {
    if (checkIdle(Kind::Speed) != Success) return checkIdle();
    s_Speed = std::clamp(finite(speed, "speed"), 0.0f, 1.0f);
    s_Instance->begin(Kind::Speed);
    s_Instance->current().speed = s_Speed;
    return Success;
}

ReturnType MagicPhotoManager::PaintEnd() {
    if (!s_Instance) return NotInitialize;
    if (!std::exchange(s_Instance->unfinished_, false)) return AlreadyPaintEnd;
    s_Instance->finish();
    return Success;
}

void MagicPhotoManager::finish() {
    switch (current().type) {
        case Kind::Speed:
            return;
        case Kind::Travel:
            AddTravelPoint(Mark::TravelEnd, current().travelPointDirList.back());
            strokes_.push_back(&current());
            canvas_->mergeFlow(current().travelRT);
            break;
        case Kind::Protect:
            rebuildTriangles();
            break;
        case Kind::Clear:
            rebuildStrokes();
            rebuildTriangles();
            rebuildFlow();
            break;
    }
    protectTriangles();
}

ReturnType MagicPhotoManager::Undo() {
    if (checkIdle() != Success) return checkIdle();
    if (CanUndoNum() == 0) return UndoEmpty;
    MagicPhotoManager& self = *s_Instance;
    self.current().Undo();
    self.undone_.push_back(std::move(self.log_.back()));
    self.log_.pop_back();
    self.rebuildAll();
    return Success;
}

ReturnType MagicPhotoManager::Redo() {
    if (checkIdle() != Success) return checkIdle();
    if (CanRedoNum() == 0) return RedoEmpty;
    MagicPhotoManager& self = *s_Instance;
    self.log_.push_back(std::move(self.undone_.back()));
    self.undone_.pop_back();
    self.current().Redo();
    self.rebuildAll();
    return Success;
}

// From the log to the picture ----------------------------------------------------------------------------------------

void MagicPhotoManager::rebuildAll() {
    s_Speed = current().speed;
    rebuildStrokes();
    rebuildTriangles();
    rebuildOverlay();
    rebuildFlow();
    protectTriangles();
}

void MagicPhotoManager::rebuildStrokes() {
    strokes_.clear();
    for (const auto& operation : log_)
        if (operation->type == Kind::Travel && !operation->traveRemove) strokes_.push_back(operation.get());
}

void MagicPhotoManager::rebuildTriangles() {
    triangulation_.Setup(canvas_->size().x, canvas_->size().y);
    for (const auto& operation : log_)
        for (const auto& point : operation->protectPointList)
            if (!point.removed) triangulation_.Add(point.position.x, point.position.y);
    triangulation_.GenerateTriangle();
}

void MagicPhotoManager::rebuildOverlay() {
    canvas_->clearMarks();
    for (const auto& operation : log_) {
        for (const auto& point : operation->protectPointList)
            if (!point.removed) canvas_->PaintPoint(Mark::Protect, {point.position, Vector2(0)});
        if (operation->traveRemove) continue;
        const auto& points = operation->travelPointDirList;
        for (std::size_t i = 0; i < points.size(); ++i) {
            Mark mark = i == 0 ? Mark::TravelStart : i + 1 == points.size() ? Mark::TravelEnd : Mark::Travel;
            canvas_->PaintPoint(mark, points[i]);
        }
    }
}

void MagicPhotoManager::rebuildFlow() {
    canvas_->clearFlow();
    for (const MagicPhotoOperation* stroke : strokes_) canvas_->mergeFlow(stroke->travelRT);
}

void MagicPhotoManager::protectTriangles() {
    std::vector<Vector2> frozen;
    for (const auto& triangle : triangulation_.GetTriangleList())
        if (!isCrossed(*triangle))
            frozen.insert(frozen.end(), {triangle->corner(0), triangle->corner(1), triangle->corner(2)});
    canvas_->finishFlow(frozen);
}

bool MagicPhotoManager::isCrossed(const delaunay::Triangle& triangle) const {
    for (const MagicPhotoOperation* stroke : strokes_) {
        const auto& points = stroke->travelPointDirList;
        for (std::size_t i = 1; i < points.size(); ++i)
            if (triangle.IsLineTriangleIntersection(points[i - 1].position, points[i].position)) return true;
    }
    return false;
}

void MagicPhotoManager::describe(ClassOf<MagicPhotoManager>& it) { it.extends<Component>(); }

}  // namespace Tolvane

DORVO_CLASS(Tolvane::MagicPhotoManager);

}  // namespace dorvo
