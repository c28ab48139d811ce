/*
 * Finds the blocks below a root canvas, gives them their materials and lays out one opposite pair
 * to fill the room that a design leaves on the screen. fitSides and fitEnds each set the canvas
 * scale, collapse the other pair to no thickness, and then measure the root to place their own
 * pair. Laying out never activates a block: that is left to showSides and showEnds.
 */
#include "ui/Letterbox.h"

#include "engine/drawing/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "resources/ShaderManager.h"

namespace dorvo {
namespace {

// The pictures of the top and bottom blocks are sorted one above the blocks, so that they aren't
// covered by them.
constexpr std::int32_t blockOrder = 999, pictureOrder = 1000;
constexpr float byWidth = 0, byHeight = 1;

Ref<Material> blockMaterial(const char* name) {
    Ref<Material> made = create<Material>(ShaderManager::Find("dorvo/DorvoUINoDepthTestShader"));
    made->setName(name);
    return made;
}

void sortAt(const Ref<RectTransform>& rect, std::int32_t order) {
    // Only an object with a canvas of its own can be sorted; for others, and for a missing rect,
    // nothing happens.
    if (auto* canvas = rect ? rect->sceneObject().get<Canvas>() : nullptr) canvas->setSortingOrder(order);
}

void activate(const Ref<RectTransform>& rect) {
    if (rect) rect->sceneObject().setActive(true);
}

}  // namespace

Letterbox::Letterbox(SceneObject& root)
    : root_(root.rectTransform()),
      sides_(findBlocks("leftBlock", "rightBlock")),
      ends_(findBlocks("topBlock", "bottomBlock")) {}

Letterbox::Blocks Letterbox::findBlocks(const char* first, const char* second) const {
    Ref<Transform> one = root_->find(first), other = root_->find(second);
    // A pair is found whole or left empty. The other methods rely on this when they test only the
    // first rect before using both.
    if (!one || !other) return {};
    // Each pair shares these two materials, so a change to one shows on both of its blocks.
    Ref<Material> plain = blockMaterial("blockNoDepthTest"), raw = blockMaterial("blockNoDepthTestRawImage");
    auto blockAt = [&](const Ref<Transform>& place) {
        Block block{as<RectTransform>(place), as<RectTransform>(place->find("img"))};
        if (auto* image = place->sceneObject().get<Image>()) image->setMaterial(plain);
        if (auto* image = block.picture ? block.picture->sceneObject().get<RawImage>() : nullptr)
            image->setMaterial(raw);
        return block;
    };
    return {blockAt(one), blockAt(other)};
}

void Letterbox::Block::place(Vector2 pivot, Vector2 position, Vector2 size) const {
    // With both anchors at the centre, positions count from the middle of the root and the size
    // delta is the size itself. The sums in fitSides and fitEnds depend on this.
    rect->setAnchorMin({0.5f, 0.5f});
    rect->setAnchorMax({0.5f, 0.5f});
    rect->setPivot(pivot);
    rect->setAnchoredPosition(position);
    rect->setSizeDelta(size);
    sortAt(rect, blockOrder);
}

bool Letterbox::hasResized() {
    const Rect rect = root_->rect();
    const Vector2 size(rect.width, rect.height);
    // The new size is stored in the same step that compares the old one. As the stored size starts
    // at 0 and forgetSize returns it there, the next question answers true for any root that isn't
    // empty.
    return std::exchange(lastSize_, size) != size;
}

void Letterbox::scaleBy(float match) const {
    if (auto* scaler = root_->sceneObject().get<CanvasScaler>()) scaler->setMatch(match);
}

float Letterbox::fitSides(std::int32_t designWidth, std::int32_t designHeight) {
    scaleBy(byHeight);
    if (ends_.first.rect)
        for (const Block* block : {&ends_.first, &ends_.second}) block->rect->setSizeDelta({designWidth, 0});
    if (!sides_.first.rect) return 0;
    // Read after the scale is set, as the root's width is measured in scaled units. A root of 1600
    // and a design of 1280 leave 160 on each side; a root of 1200 gives -40.
    const Vector2 size((root_->rect().width - designWidth) * 0.5f, designHeight);
    // The pivot is the corner that touches the design: for 1280 by 720 the left block has its top
    // right corner at (-640, 360) and grows outwards from there.
    sides_.first.place({1, 1}, {-designWidth / 2, designHeight / 2}, size);
    sides_.second.place({0, 1}, {designWidth / 2, designHeight / 2}, size);
    for (const Block* block : {&sides_.first, &sides_.second})
        if (block->picture) block->picture->setSizeDelta({size.x, size.y + 1});
    return size.x;
}

float Letterbox::fitEnds(std::int32_t designWidth, std::int32_t designHeight) {
    scaleBy(byWidth);
    if (sides_.first.rect)
        for (const Block* block : {&sides_.first, &sides_.second}) block->rect->setSizeDelta({0, designHeight});
    if (!ends_.first.rect) return 0;
    const Vector2 size(designWidth, (root_->rect().height - designHeight) * 0.5f);
    // The top block stands with its lower edge on the upper edge of the design and grows upwards;
    // the bottom one mirrors it. A root 960 high and a design of 720 give each 120.
    ends_.first.place({0.5f, 0}, {0, designHeight / 2}, size);
    ends_.second.place({0.5f, 1}, {0, -designHeight / 2}, size);
    for (const Block* block : {&ends_.first, &ends_.second}) sortAt(block->picture, pictureOrder);
    return size.y;
}

void Letterbox::showSides() const {
    for (const Block* block : {&sides_.first, &sides_.second}) activate(block->rect), activate(block->picture);
}

void Letterbox::showEnds() const { activate(ends_.first.rect), activate(ends_.second.rect); }

bool Letterbox::isInSides(Vector2 point, const Camera* camera) const {
    return sides_.first.rect &&
           (sides_.first.rect->contains(point, camera) || sides_.second.rect->contains(point, camera));
}

}  // namespace dorvo
