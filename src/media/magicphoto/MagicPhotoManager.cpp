/*
 * Keeps a log of strokes, protect points, erasures and speeds for one photo and turns it into
 * textures, in static state that one component brings to life and ends. The first call of a
 * gesture opens an operation through begin, later calls add to it, and PaintEnd closes it and
 * brings the flow up to date. Undo and Redo move operations between two stacks and rebuild
 * everything from the log. The strokes in effect are merged into one flow, which is frozen inside
 * uncrossed triangles and read by PaintFinal. Initialize has to come first, and a gesture must end
 * before another kind starts.
 */
#include "media/magicphoto/MagicPhotoManager.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/geometric.hpp>

#include "effects/filters/FilterTools.h"
#include "engine/assets/Resources.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Texture2D.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace Tolvane {
namespace {

// Of the overlay.
const Vector4 travelChannel{1, 0, 0, 0}, protectChannel{0, 1, 0, 0};

}  // namespace

using enum ReturnType;

// constinit lets the compiler accept nothing but constant initialization, so this is empty before
// any dynamic initializer of the program can look at it.
constinit Ref<MagicPhotoManager> MagicPhotoManager::s_Instance;

// Its life -----------------------------------------------------------------------------------------------------------

ReturnType MagicPhotoManager::Initialize(int w, int h, int) {
    // Success also for another size: the running photo keeps its own until Deinitialize.
    if (s_Instance) return Success;
    if (!Picture::fits(w, h)) throw ArgumentError("the magic photo is too large");
    s_MagicPhotoMaterial = switchedMaterial(true, s_MagicPhotoMaterial, "Painter/Magic");
    if (!s_MagicPhotoMaterial) return MissPaintMaterial;
    s_Width = std::max(w, 1), s_Height = std::max(h, 1);
    s_Time = 0;
    // A photo of 400 by 200 gives 2 here and 4 for the height.
    s_FlowBrushWdith = 2.0f * std::max(s_Width, s_Height) / s_Width;
    s_FlowBrushHeight = 2.0f * std::max(s_Width, s_Height) / s_Height;

    Ref<SceneObject> object = SceneObject::make("_MagicPhotoManager");
    object->keepAcrossScenes();
    s_Instance = object->add<MagicPhotoManager>();
    makeTextures();
    reset();
    return Success;
}

void MagicPhotoManager::makeTextures() {
    s_FinalPaintRT = create<RenderTexture>(s_Width, s_Height);
    s_FinalPaintRT->setName("FinalPaintRT");
    s_TravelProtectRT = create<RenderTexture>(s_Width, s_Height);
    s_TravelProtectRT->setName("TravelProtectRT");
    s_MagicPhotoRTPool.emplace(MagicPhotoRTTool())
        .Initialize(s_Width / s_FlowRTDownSample, s_Height / s_FlowRTDownSample);
    s_FlowTempRT = s_MagicPhotoRTPool->Get("FlowTempRT");
    s_FlowFinalRT = s_MagicPhotoRTPool->Get("FlowFinalRT");
    s_TravelStartTex2D = Resources::load<Texture2D>("Painter/TravelStart");
    s_TravelTex2D = Resources::load<Texture2D>("Painter/Travel");
    s_TravelEndTex2D = Resources::load<Texture2D>("Painter/TravelEnd");
    s_ProtectTex2D = Resources::load<Texture2D>("Painter/Protect");
}

void MagicPhotoManager::Deinitialize() {
    if (s_Instance) s_Instance->sceneObject().destroyNow();
}

void MagicPhotoManager::onDestroyed() {
    // Only the component in charge may tear down the shared state; another of this class that ends
    // leaves it alone.
    if (s_Instance.behind() != this) return;
    s_Instance = nullptr;
    s_OprateType = OprateType::PaintEnd;
    // This comes before the pool goes, for the strokes hold flow maps from it.
    forgetOperations();
    s_MagicPhotoMaterial = nullptr;
    s_BackTex2D = s_TravelStartTex2D = s_TravelTex2D = s_TravelEndTex2D = s_ProtectTex2D = nullptr;
    for (auto* texture : {&s_FinalPaintRT, &s_TravelProtectRT, &s_FlowTempRT, &s_FlowFinalRT}) destroyTexture(*texture);
    s_MagicPhotoRTPool->Deinitialize();
    s_MagicPhotoRTPool.reset();
}

// Success when no gesture runs, or when the running one is `orAmid`. Where that fails, a plain
// checkIdle() fails with the same code, which is why callers can ask again without the argument.
ReturnType MagicPhotoManager::checkIdle(OprateType orAmid) {
    if (!s_Instance) return NotInitialize;
    return s_OprateType == OprateType::PaintEnd || s_OprateType == orAmid ? Success : NotPaintEnd;
}

ReturnType MagicPhotoManager::SetPaintTex2D(const Ref<Texture>& photo) {
    // Without an instance this is passed over, so that NotInitialize is the answer even for a null
    // photo.
    if (s_Instance && !photo) return InputTexture2DIsNull;
    if (checkIdle() != Success) return checkIdle();
    reset();
    s_BackTex2D = photo;
    s_Time = 0;
    return Success;
}

ReturnType MagicPhotoManager::ClearUndoRedoState() {
    if (checkIdle() != Success) return checkIdle();
    reset();
    return Success;
}

void MagicPhotoManager::reset() {
    forgetOperations();
    // This first operation holds the speed and can't be undone, because `s_Undo` is empty beneath
    // it. It also gives begin, Undo and PaintFinal's callers a current operation to rely on.
    s_CurMagicPhotoOperation = std::make_unique<MagicPhotoOperation>(Kind::Speed, s_Speed);
    ClearRT(s_FinalPaintRT);
    ClearRT(s_TravelProtectRT);
    ClearFlowRT(s_FlowTempRT);
    ClearFlowRT(s_FlowFinalRT);
}

void MagicPhotoManager::forgetOperations() {
    s_DelaunayTriangulationWarp.Clear();
    s_ProtectFlowTriangleList.clear();
    // These are bare pointers to the operations, so they go before the operations do.
    s_ReCalcNotRemoveTravelOpList.clear();
    // The current one joins the undo stack so that one release clears it with the rest.
    if (s_CurMagicPhotoOperation) s_Undo.PushBack(std::move(s_CurMagicPhotoOperation));
    release(s_Undo);
    release(s_Redo);
}

void MagicPhotoManager::release(Operations& operations) {
    while (operations.Count() > 0) operations.PopBack()->Clear();
}

// Frames -------------------------------------------------------------------------------------------------------------

void MagicPhotoManager::onUpdate() {
    if (s_BackTex2D) PaintFinal(s_Time += float(Clock::delta()));
}

Ref<RenderTexture> MagicPhotoManager::GetFinalPaintRTByTime(float time) {
    if (s_Instance) PaintFinal(finite(time, "time"));
    return GetFinalPaintRT();
}

bool MagicPhotoManager::EnableSystemUpdate(bool enable) {
    if (s_Instance) s_Instance->setEnabled(enable);
    return IsEnableSystemUpdate();
}

ReturnType MagicPhotoManager::setColor(Color& color, bool show, Color shown) {
    if (!s_Instance) return NotInitialize;
    // Hiding only makes the colour transparent; the overlay keeps its marks, and showing them
    // again needs no redraw.
    color = show ? shown : Color{0, 0, 0, 0};
    return Success;
}

// Operations ---------------------------------------------------------------------------------------------------------

MagicPhotoOperateType MagicPhotoManager::GetCurOprateType() {
    return s_Instance ? s_CurMagicPhotoOperation->type : Kind::Speed;
}

// On a photo of 400 by 200, (450, -10) becomes (400, 0).
Vector2 MagicPhotoManager::onPhoto(Vector2 point) { return glm::clamp(finite(point, "a point"), Vector2(0), size()); }

/// False when the operation has begun before.
bool MagicPhotoManager::begin(Kind kind) {
    if (s_OprateType != OprateType::PaintEnd) return false;
    // What was undone can't follow on a new operation, so the redo stack is emptied.
    release(s_Redo);
    s_Undo.PushBack(std::exchange(s_CurMagicPhotoOperation, std::make_unique<MagicPhotoOperation>(kind, s_Speed)));
    // The cast holds only while both enumerations list the kinds in the same order.
    s_OprateType = OprateType(kind);
    return true;
}

ReturnType MagicPhotoManager::PaintTravel(Vector2 spoint, Vector2 epoint, int section) {
    if (checkIdle(OprateType::PaintTravel) != Success) return checkIdle();
    travel(onPhoto(spoint), onPhoto(epoint), float(std::max(section, c_TravelLineSectionMin)));
    return Success;
}

void MagicPhotoManager::travel(Vector2 from, Vector2 to, float section) {
    float length = glm::distance(from, to);
    Vector2 dir = length > 0 ? (to - from) / length : Vector2(0);
    if (begin(Kind::Travel)) {
        s_TravelLineLeftDist = 0;
        addStrokePoint(s_TravelStartTex2D, {from, dir});
    }
    if (length <= 0) return;
    // With a section of 10, 4 pixels left over and a segment of 25, `last` starts at -4, points
    // fall at 6 and 16, and 9 pixels are left for the next segment. The spacing thus stays even
    // across calls, however short their segments are.
    float last = -s_TravelLineLeftDist;  // where on this segment the last point lies
    while (last + section <= length) {
        last += section;
        addStrokePoint(s_TravelTex2D, {from + dir * last, dir});
    }
    s_TravelLineLeftDist = length - last;
}

void MagicPhotoManager::addStrokePoint(const Ref<Texture>& stamp, TravelPoint point) {
    float rot = CalcRot(point.direction);
    s_CurMagicPhotoOperation->AddTravelPoint(point, rot);
    PaintPoint(stamp, point.position, rot, travelChannel);
}

ReturnType MagicPhotoManager::PaintProtect(Vector2 point) {
    if (checkIdle(OprateType::PaintProtect) != Success) return checkIdle();
    point = onPhoto(point);
    begin(Kind::Protect);
    PaintPoint(s_ProtectTex2D, point, 0, protectChannel);
    s_CurMagicPhotoOperation->AddProtectPoint(point);
    return Success;
}

/// The marks go at once; the flow waits for the end of the gesture.
ReturnType MagicPhotoManager::Clear(Vector2 point, float r) {
    if (checkIdle(OprateType::PaintClear) != Success) return checkIdle();
    point = onPhoto(point);
    // This also moves the operation before it onto `s_Undo`, so the loop below sees that one too.
    begin(Kind::Clear);
    bool erased = false;
    for (const auto& older : s_Undo) {
        // `|=` doesn't short-circuit, so the older operations are still tried after a hit.
        if (older->type == Kind::Travel) erased |= s_CurMagicPhotoOperation->ClearTravel(point, r, *older);
        if (older->type == Kind::Protect) erased |= s_CurMagicPhotoOperation->ClearProtect(point, r, *older);
    }
    if (erased) rebuildOverlay();
    return Success;
}

ReturnType MagicPhotoManager::SetTravelSpeed(float speed) {
    if (checkIdle(OprateType::PaintSpeed) != Success) return checkIdle();
    s_Speed = std::clamp(finite(speed, "speed"), 0.0f, 1.0f);
    begin(Kind::Speed);
    // begin makes no new operation for later calls of the gesture, so the speed is written into
    // the current one each time.
    s_CurMagicPhotoOperation->speed = s_Speed;
    return Success;
}

ReturnType MagicPhotoManager::PaintEnd() {
    if (!s_Instance) return NotInitialize;
    switch (std::exchange(s_OprateType, OprateType::PaintEnd)) {
        case OprateType::PaintEnd: return AlreadyPaintEnd;
        // PaintFinal reads `s_Speed` for each picture, so no flow has to change.
        case OprateType::PaintSpeed: return Success;
        case OprateType::PaintTravel:
            // travel has laid a start point at least, so the list isn't empty. The end mark
            // repeats the last point, which is passed by value because the list itself grows
            // during the call.
            addStrokePoint(s_TravelEndTex2D, s_CurMagicPhotoOperation->travelPointDirList.back());
            s_ReCalcNotRemoveTravelOpList.push_back(s_CurMagicPhotoOperation.get());
            // The newest stroke is the last in the log, so merging it on top gives what a full
            // rebuild would.
            mergeFlow(s_CurMagicPhotoOperation->travelRT);
            break;
        case OprateType::PaintProtect: rebuildTriangles(); break;
        case OprateType::PaintClear:
            // The overlay isn't among these, since Clear has redrawn it already.
            rebuildStrokes();
            rebuildTriangles();
            rebuildFlow();
            break;
    }
    // Needed after a stroke too, for it may cross a triangle that stood still before.
    protectTriangles();
    return Success;
}

ReturnType MagicPhotoManager::Undo() {
    if (checkIdle() != Success) return checkIdle();
    if (CanUndoNum() == 0) return UndoEmpty;
    // The operation takes its effect back while it is still the current one; Redo goes the other
    // way round and steps before it applies.
    s_CurMagicPhotoOperation->Undo();
    step(s_Undo, s_Redo);
    rebuildAll();
    return Success;
}

ReturnType MagicPhotoManager::Redo() {
    if (checkIdle() != Success) return checkIdle();
    if (CanRedoNum() == 0) return RedoEmpty;
    step(s_Redo, s_Undo);
    s_CurMagicPhotoOperation->Redo();
    rebuildAll();
    return Success;
}

void MagicPhotoManager::step(Operations& from, Operations& to) {
    to.PushBack(std::exchange(s_CurMagicPhotoOperation, from.PopBack()));
    s_Speed = s_CurMagicPhotoOperation->speed;
}

// From the log to the picture ----------------------------------------------------------------------------------------

std::vector<MagicPhotoOperation*> MagicPhotoManager::operations() {
    std::vector<MagicPhotoOperation*> all;
    for (const auto& operation : s_Undo) all.push_back(operation.get());
    all.push_back(s_CurMagicPhotoOperation.get());
    return all;
}

// Strokes and triangles come first, because the flow and the frozen triangles are worked out from
// them.
void MagicPhotoManager::rebuildAll() {
    rebuildStrokes();
    rebuildTriangles();
    rebuildOverlay();
    rebuildFlow();
    protectTriangles();
}

void MagicPhotoManager::rebuildStrokes() {
    s_ReCalcNotRemoveTravelOpList.clear();
    for (const MagicPhotoOperation* one : operations())
        if (one->type == Kind::Travel && !one->traveRemove) s_ReCalcNotRemoveTravelOpList.push_back(one);
}

void MagicPhotoManager::rebuildTriangles() {
    s_DelaunayTriangulationWarp.Setup(s_Width, s_Height);
    for (const MagicPhotoOperation* one : operations())
        for (Vector2 point : one->protectPointsInEffect()) s_DelaunayTriangulationWarp.Add(point.x, point.y);
    s_DelaunayTriangulationWarp.GenerateTriangle();
}

// The stamps share one texture, so a single one can't be lifted out again; all that is in effect
// is drawn anew, in the order of the log.
void MagicPhotoManager::rebuildOverlay() {
    ClearRT(s_TravelProtectRT);
    for (const MagicPhotoOperation* one : operations()) {
        for (Vector2 point : one->protectPointsInEffect()) PaintPoint(s_ProtectTex2D, point, 0, protectChannel);
        if (one->traveRemove) continue;
        const std::vector<TravelPoint>& points = one->travelPointDirList;
        for (std::size_t i = 0; i < points.size(); ++i) {
            const auto& stamp = i == 0 ? s_TravelStartTex2D : i + 1 == points.size() ? s_TravelEndTex2D : s_TravelTex2D;
            PaintPoint(stamp, points[i].position, CalcRot(points[i].direction), travelChannel);
        }
    }
}

void MagicPhotoManager::rebuildFlow() {
    ClearFlowRT(s_FlowTempRT);
    for (const MagicPhotoOperation* stroke : s_ReCalcNotRemoveTravelOpList) mergeFlow(stroke->travelRT);
}

// Without protect points there are no triangles, the list stays empty and nothing is frozen.
void MagicPhotoManager::protectTriangles() {
    s_ProtectFlowTriangleList.clear();
    for (const auto& triangle : s_DelaunayTriangulationWarp.GetTriangleList())
        if (!isCrossed(*triangle))
            for (int i = 0; i < 3; ++i) s_ProtectFlowTriangleList.push_back(triangle->corner(i));
    finishFlow();
}

bool MagicPhotoManager::isCrossed(const delaunay::Triangle& triangle) {
    for (const MagicPhotoOperation* stroke : s_ReCalcNotRemoveTravelOpList) {
        const std::vector<TravelPoint>& points = stroke->travelPointDirList;
        for (std::size_t i = 1; i < points.size(); ++i)
            if (triangle.IsLineTriangleIntersection(points[i - 1].position, points[i].position)) return true;
    }
    return false;
}

// The passes ---------------------------------------------------------------------------------------------------------

void MagicPhotoManager::PaintFinal(float t) {
    Material& material = *s_MagicPhotoMaterial;
    material.set("_T", t);
    material.set("_Speed", s_Speed);
    material.set("_TravelColor", s_TravelColor);
    material.set("_ProtectColor", s_ProtectColor);
    material.set("_FlowRT", s_FlowFinalRT);
    material.set("_TravelProtectRT", s_TravelProtectRT);
    Drawing::pass(s_BackTex2D, s_FinalPaintRT, material, int(PassType::Final));
}

void MagicPhotoManager::PaintPoint(const Ref<Texture>& stamp, Vector2 point, float rot, Vector4 channel) {
    if (!stamp) return;
    Material& material = *s_MagicPhotoMaterial;
    Vector2 stampSize(stamp->width(), stamp->height());
    material.set("_WidthHeightPos", Vector4(ConvertShaderPos(stampSize), ConvertShaderPos(point)));
    material.set("_ChannelMask", channel);
    material.set("_Rot", rot);
    Drawing::pass(stamp, s_TravelProtectRT, material, int(PassType::Point));
}

float MagicPhotoManager::CalcRot(Vector2 dir) {
    // (0, 1) gives minus a quarter turn, (0, -1) plus one, and a zero direction gives 0.
    float angle = std::abs(std::atan2(dir.y, dir.x));
    return dir.y > 0 ? -angle : angle;
}

void MagicPhotoManager::mergeFlow(const Ref<RenderTexture>& map) {
    // The pass combines the old flow with `map` and writes into the texture that held the old one,
    // so it reads from a borrowed copy.
    BorrowedTexture before("FlowCopy", *s_FlowTempRT);
    Drawing::copy(s_FlowTempRT, before.texture);
    s_MagicPhotoMaterial->set("_FlowRT0", before.texture);
    s_MagicPhotoMaterial->set("_FlowRT1", map);
    Drawing::pass(before.texture, s_FlowTempRT, *s_MagicPhotoMaterial, int(PassType::CombineFlowTempDir));
}

/// Always from the merged flow, or what earlier triangles have frozen would stay so.
void MagicPhotoManager::finishFlow() {
    Material& material = *s_MagicPhotoMaterial;
    Drawing::pass(s_FlowTempRT, s_FlowFinalRT, material, int(PassType::FinalFlowDir));
    VertexList triangles;
    for (Vector2 corner : s_ProtectFlowTriangleList)
        triangles.indices.push_back(triangles.add({Vector3(ConvertShaderPos(corner), 0)}));
    // This is the value of a cleared flow map, so a frozen triangle is like a place without a
    // stroke.
    material.set("_ClearDir", Vector4(0, 0, s_FlowRTRaw.r, s_FlowRTRaw.g));
    Drawing::triangles(triangles, glm::ortho(0.0f, 1.0f, 0.0f, 1.0f), s_FlowFinalRT, material,
                       int(PassType::CombineProtectFlowDir));
}

void MagicPhotoManager::describe(ClassOf<MagicPhotoManager>& it) { it.extends<Component>(); }

}  // namespace Tolvane

DORVO_CLASS(Tolvane::MagicPhotoManager);

}  // namespace dorvo
