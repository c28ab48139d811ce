/*
 * Builds the mesh of a radar chart and keeps one dot image on each of its corners. Setters store
 * the sides or distances and mark the mesh dirty and the dots stale; buildMesh() then draws the
 * polygon and its band, while onUpdate() moves the dots. Both paths go through prepare() first,
 * which brings size, thickness and distances into the state that corner() relies on. DrawPolygon()
 * places its dots at once instead of waiting for the next update.
 */
#include "ui/widgets/images/UIRadar.h"

#include <algorithm>
#include <cmath>

#include "core/DorvoDebug.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "ui/DorvoComponent.h"
#include "ui/UIMaterialManager.h"

namespace dorvo {
namespace {

constexpr std::int32_t mostSides = 1024;  // each is a scene object

bool isPossible(std::int32_t sides, std::int32_t least, std::int64_t most) {
    if (sides >= least && sides <= std::min<std::int64_t>(most, mostSides)) return true;
    DorvoDebug::LogWarning("UIRadar can't be drawn with this number of sides", sides);
    return false;
}

void addQuad(VertexList& mesh, const std::array<Vector2, 4>& corners, Color32 color) {
    mesh.addQuad({{{{corners[0], 0}, color, {0, 1}},
                   {{corners[1], 0}, color, {1, 1}},
                   {{corners[2], 0}, color, {1, 0}},
                   {{corners[3], 0}, color, {0, 0}}}});
}

}  // namespace

void UIRadar::DrawPolygon(std::int32_t sides, const std::vector<float>& values) {
    if (!isPossible(sides, 0, std::ssize(values))) return;
    std::vector<float> distances(values.begin(), values.begin() + sides);
    // The extra element makes the length sides + 1, without which prepare() would replace the
    // values with 1. Its 0 is a placeholder that prepare() overwrites with the first value.
    distances.push_back(0);
    setDistances(distances);
    sides_ = sides;
    placeDots();
}

void UIRadar::drawSix(std::int32_t sides, float a, float b, float c, float d, float e, float f) {
    if (!isPossible(sides, 5, mostSides)) return;
    std::vector<float> values{a, b, c, d, e, f};
    // Five sides drop the sixth value, and more than six are padded with 0: with eight, the last
    // two corners lie in the middle.
    values.resize(sides);
    DrawPolygon(sides, values);
}

void UIRadar::setSides(std::int32_t sides) {
    if (!isPossible(sides, 0, mostSides)) return;
    sides_ = sides;
    dotsAreStale_ = true;
    markVerticesDirty();
}

void UIRadar::setDistances(const std::vector<float>& values) {
    for (float value : values) finite(value, "a corner's value");
    distances_ = values;
    dotsAreStale_ = true;
    markVerticesDirty();
}

void UIRadar::onStart() {
    if (dotSprite) UIMaterialManager::suitMaterial(*this, *dotSprite);
}

void UIRadar::onUpdate() {
    prepare();
    if (dotsAreStale_) placeDots();
}

void UIRadar::prepare() {
    const Rect rect = rectTransform().rect();
    // The floor of 0 keeps the bounds of the clamp below in order. Corners scale with this size,
    // so a change of it makes the dots stale.
    const float size = std::max({rect.width, rect.height, 0.0f});
    if (std::exchange(size_, size) != size) dotsAreStale_ = true;
    outLineThickness = std::clamp(outLineThickness, 0.0f, size_ / 2);
    // Even with no sides one element remains, so front() and back() have something to refer to.
    if (std::ssize(distances_) != sides_ + 1) distances_.assign(sides_ + 1, 1);
    distances_.back() = distances_.front();
}

Vector2 UIRadar::corner(std::int32_t index, float inset) const {
    // The remainder gives the closing index the angle of corner 0. With four sides, index 1 is at
    // 90 degrees, where sine and cosine give (1, 0), to the right.
    const float clockwise = glm::radians(360.0f * static_cast<float>(index % sides_) / static_cast<float>(sides_));
    // With a pivot of 0.5 and a size of 200, a value of 1 gives a radius of 100 and 0.5 gives 50.
    const float radius = rectTransform().pivot().x * size_ * distances_[index];
    return (radius - inset) * Vector2(std::sin(clockwise), std::cos(clockwise));
}

void UIRadar::buildMesh(VertexList& mesh) {
    prepare();
    if (sides_ == 0) return;
    const Vector2 middle(0);
    auto outer = [&](std::int32_t index) { return index < 0 ? middle : corner(index); };
    auto inner = [&](std::int32_t index) { return index < 0 ? middle : corner(index, outLineThickness); };
    // The pass for 0 starts from the middle and covers no area. The pass for sides_ closes the
    // shape from the last corner to the first, using the repeated distance.
    for (std::int32_t i = 0; i <= sides_; ++i) addQuad(mesh, {inner(i - 1), inner(i), middle, middle}, color());
    for (std::int32_t i = 0; i <= sides_; ++i)
        addQuad(mesh, {outer(i - 1), outer(i), inner(i), inner(i - 1)}, outlineColor);
}

void UIRadar::placeDots() {
    prepare();
    // Cleared after prepare(), which may raise it again when the size has changed; the positions
    // below use the new size already.
    dotsAreStale_ = false;
    for (; std::ssize(dots_) > sides_; dots_.pop_back())
        if (dots_.back()) dots_.back()->sceneObject().destroyNow();
    // Growing adds null references, which the loop below fills through makeDot().
    dots_.resize(sides_);
    for (std::int32_t i = 0; i < sides_; ++i) {
        if (!dots_[i]) dots_[i] = makeDot();
        dots_[i]->setSprite(dotSprite);
        dots_[i]->setColor(dotColor);
        dots_[i]->rectTransform().setSizeDelta(Vector2(dotRadius));
        dots_[i]->rectTransform().setLocalPosition({corner(i), 0});
    }
}

Ref<Image> UIRadar::makeDot() {
    Ref<SceneObject> object = SceneObject::makeRect("dot", Ref<Transform>(&transform()));
    object->setLayer(sceneObject().layer());
    Ref<Image> dot = object->add<Image>();
    if (bTop) dot->setMaterial(material());
    return dot;
}

void UIRadar::describe(ClassOf<UIRadar>& it) {
    it.extends<MaskableGraphic>();
    it.field("bTop", &UIRadar::bTop);
    it.field("sides", &UIRadar::sides, &UIRadar::setSides);
    it.field("VerticesDistances", +[](UIRadar& self) { return self.distances_; }, &UIRadar::setDistances);
    it.field("outLineThickness", &UIRadar::outLineThickness);
    it.field("outlineColor", &UIRadar::outlineColor);
    it.field("dotSprite", &UIRadar::dotSprite);
    it.field("dotRadius", &UIRadar::dotRadius);
    it.field("dotColor", &UIRadar::dotColor);
    it.field("dots", &UIRadar::dots_);  // a copy goes on with the copies of its dots
    it.operation("DrawPolygon", &UIRadar::DrawPolygon);
    it.operation("DrawPolygon", &UIRadar::drawSix);
    it.operation(
        "_checkMaterialKeyword", +[](UIRadar&, Ref<Image> image) { DorvoComponent::_checkMaterialKeyword(image); });
}
DORVO_CLASS(UIRadar);

}  // namespace dorvo
