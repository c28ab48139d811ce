/*
 * Draws one rectangle with a chosen part of a texture, and marks its vertices dirty when a new
 * texture or part is set.
 */
#include "engine/ui/RawImage.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"

namespace dorvo {

void RawImage::setTexture(const Ref<Texture>& texture) {
    if (texture == texture_) return;
    texture_ = texture;
    markVerticesDirty();
}
void RawImage::setUvRect(Rect rect) {
    uvRect_ = finite(rect, "uvRect");
    markVerticesDirty();
}

Ref<Texture> RawImage::mainTexture() const { return texture_ ? texture_ : MaskableGraphic::mainTexture(); }

void RawImage::setNativeSize() {
    if (!texture_) return;
    // With both anchors equal, the size delta is the size itself: a texture 200 wide with a uv
    // width of 0.5 gives 100.
    rectTransform().setAnchorMax(rectTransform().anchorMin());
    rectTransform().setSizeDelta({texture_->width() * uvRect_.width, texture_->height() * uvRect_.height});
}

void RawImage::buildMesh(VertexList& mesh) { mesh.addRect(rectTransform().rect(), color(), uvRect_); }

void RawImage::describe(ClassOf<RawImage>& it) {
    it.extends<MaskableGraphic>();
    it.field("texture", &RawImage::texture, &RawImage::setTexture);
    it.field("uvRect", &RawImage::uvRect, &RawImage::setUvRect);
}
DORVO_CLASS(RawImage);

}  // namespace dorvo
