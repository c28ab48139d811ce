/*
 * Draws a magic photo through the passes of one shared material. Stamps go to the overlay, while a
 * stroke's points go to a flow map of its own, which is merged with the others. finishFlow turns
 * the merge into the final flow, and PaintFinal draws the photo with that flow and the overlay. A
 * change of the merge therefore needs finishFlow before PaintFinal can show it.
 */
#include "media/magicphoto/MagicPhotoCanvas.h"

#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>

#include "effects/filters/FilterTools.h"
#include "engine/assets/Resources.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Texture2D.h"
#include "engine/object/ClassOf.h"

namespace dorvo::Tolvane {

MagicPhotoCanvas::MagicPhotoCanvas(int w, int h, const Ref<Material>& material)
    : size_(w, h), material_(material), output_(create<RenderTexture>(w, h)), overlay_(create<RenderTexture>(w, h)) {
    output_->setName("FinalPaintRT");
    overlay_->setName("TravelProtectRT");
    pool_.Initialize(w / s_FlowRTDownSample, h / s_FlowRTDownSample);
    mergedFlow_ = pool_.Get("FlowTempRT");
    finalFlow_ = pool_.Get("FlowFinalRT");
    // The order is that of Mark, whose value is the index into `stamps_`.
    for (const char* name : {"Painter/TravelStart", "Painter/Travel", "Painter/TravelEnd", "Painter/Protect"})
        stamps_.push_back(Resources::load<Texture2D>(name));
    reset();
}

MagicPhotoCanvas::~MagicPhotoCanvas() {
    for (Ref<RenderTexture>* texture : {&output_, &overlay_, &mergedFlow_, &finalFlow_}) destroyTexture(*texture);
    pool_.Deinitialize();
}

void MagicPhotoCanvas::reset() {
    Drawing::clear(output_);
    // clearFlow covers only the merged map, so the final one is cleared here by itself.
    Drawing::clear(finalFlow_, s_FlowRTRaw);
    clearMarks();
    clearFlow();
}

void MagicPhotoCanvas::PaintFinal(const Ref<Texture>& photo, const Look& look) {
    material_->set("_T", look.time);
    material_->set("_Speed", look.speed);
    material_->set("_TravelColor", look.travelColor);
    material_->set("_ProtectColor", look.protectColor);
    material_->set("_FlowRT", finalFlow_);
    material_->set("_TravelProtectRT", overlay_);
    Drawing::pass(photo, output_, *material_, int(PassType::Final));
}

void MagicPhotoCanvas::PaintPoint(Mark mark, const TravelPoint& point) {
    const Ref<Texture>& stamp = stamps_[int(mark)];
    if (!stamp) return;
    // Sizes and places go to the shader as shares of the photo: a stamp 40 wide on a photo 400
    // wide is 0.1.
    material_->set("_WidthHeightPos",
                   Vector4(Vector2(stamp->width(), stamp->height()) / size_, point.position / size_));
    material_->set("_ChannelMask", mark == Mark::Protect ? Vector4(0, 1, 0, 0) : Vector4(1, 0, 0, 0));
    material_->set("_Rot", CalcRot(point.direction));
    Drawing::pass(stamp, overlay_, *material_, int(PassType::Point));
}

void MagicPhotoCanvas::clearMarks() { Drawing::clear(overlay_); }

float MagicPhotoCanvas::CalcRot(Vector2 dir) {
    // (0, 1) gives minus a quarter turn, (0, -1) plus one, and a zero direction gives 0.
    float angle = std::abs(std::atan2(dir.y, dir.x));
    return dir.y > 0 ? -angle : angle;
}

Ref<RenderTexture> MagicPhotoCanvas::newFlowMap() {
    Ref<RenderTexture> map = pool_.Get("FlowMap");
    Drawing::clear(map, s_FlowRTRaw);
    return map;
}

void MagicPhotoCanvas::paintFlow(const Ref<RenderTexture>& map, const TravelPoint& point) {
    // The pass needs the old flow while it writes the new one into the same map, so it reads from
    // a borrowed copy.
    BorrowedTexture before("FlowCopy", *map);
    Drawing::copy(map, before.texture);
    // A photo of 400 by 200 gives (2, 4).
    Vector2 aspect = 2 * std::max(size_.x, size_.y) / size_;
    material_->set("_DirPos", Vector4(point.direction, point.position / size_));
    material_->set("_WidthHeightRotR", Vector4(aspect, CalcRot(point.direction), s_FlowR));
    Drawing::pass(before.texture, map, *material_, int(PassType::Flow));
}

void MagicPhotoCanvas::clearFlow() { Drawing::clear(mergedFlow_, s_FlowRTRaw); }

void MagicPhotoCanvas::mergeFlow(const Ref<RenderTexture>& map) {
    BorrowedTexture before("FlowCopy", *mergedFlow_);
    Drawing::copy(mergedFlow_, before.texture);
    material_->set("_FlowRT0", before.texture);
    material_->set("_FlowRT1", map);
    Drawing::pass(before.texture, mergedFlow_, *material_, int(PassType::CombineFlowTempDir));
}

void MagicPhotoCanvas::finishFlow(const std::vector<Vector2>& frozen) {
    // `mergedFlow_` is only read here, so the next call can freeze other triangles from the same
    // start.
    Drawing::pass(mergedFlow_, finalFlow_, *material_, int(PassType::FinalFlowDir));
    VertexList triangles;
    for (Vector2 corner : frozen) triangles.indices.push_back(triangles.add({Vector3(corner / size_, 0)}));
    material_->set("_ClearDir", Vector4(0, 0, s_FlowRTRaw.r, s_FlowRTRaw.g));
    Drawing::triangles(triangles, glm::ortho(0.0f, 1.0f, 0.0f, 1.0f), finalFlow_, *material_,
                       int(PassType::CombineProtectFlowDir));
}

}  // namespace dorvo::Tolvane
