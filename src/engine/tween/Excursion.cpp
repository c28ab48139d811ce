#include "engine/tween/Excursion.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <utility>
#include <vector>

#include "engine/drawing/Camera.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

/// Each takes itself out at its end.
std::vector<Excursion*>& underway() {
    static auto* excursions = new std::vector<Excursion*>;
    return *excursions;
}

/// In a rectangle's own terms, which stay as exact as they were, however often it leaves.
Vector3 placeOf(const Transform& object) {
    auto* rect = dynamic_cast<const RectTransform*>(&object);
    return rect ? rect->anchoredPosition3D() : object.localPosition();
}
void setPlace(Transform& object, Vector3 place) {
    if (auto* rect = dynamic_cast<RectTransform*>(&object))
        rect->setAnchoredPosition3D(place);
    else
        object.setLocalPosition(place);
}

/// Where something rests that is `now` somewhere, and was left elsewhere unless nobody has moved it since.
Vector3 restOf(Vector3 now, Vector3 rest, Vector3 left) {
    if (now == left) return rest;
    bool isPutBack = glm::distance(now, rest) < 1e-3f;  // as by a clip
    return isPutBack ? now : rest + (now - left);
}
Quaternion restOf(Quaternion now, Quaternion rest, Quaternion left) {
    return now == left ? rest : now * glm::conjugate(left) * rest;
}

}  // namespace

Excursion::Placement::Placement(const Transform& object)
    : place(placeOf(object)), scale(object.localScale()), rotation(object.localRotation()) {}

void Excursion::lead(Transform& object, const Way& way) {
    if (stay_) comeBack();
    way_ = way;
    if (object_.behind() != &object) {
        end();
        object_ = &object;
        carriesCamera_ = !object.sceneObject().rectTransform() && !object.sceneObject().getBelow<Camera>(true).empty();
        underway().push_back(this);
    }
    if (carriesCamera_) leave();
}

void Excursion::end() {
    if (!object_.behind()) return;
    if (stay_) comeBack();
    object_ = nullptr;
    std::erase(underway(), this);
}

/// They come back in the opposite order: the last of an object's was added to those before it.
void Excursion::during(const std::function<void()>& drawing) {
    for (Excursion* one : underway())
        if (one->object_ && !one->stay_) World::guard("a shake", one->object_.behind(), [&] { one->leave(); });
    World::guard("drawing", nullptr, drawing);
    for (std::size_t i = underway().size(); i-- > 0;)
        if (Excursion& one = *underway()[i]; one.stay_ && !one.carriesCamera_) one.comeBack();
}

void Excursion::leave() {
    const Placement rest(*object_);
    stay_ = {rest, rest};
    way_(*object_);
    stay_->left = Placement(*object_);
}

void Excursion::comeBack() {
    const Stay stay = *std::exchange(stay_, std::nullopt);
    if (!object_) return;
    const Placement now(*object_);
    auto bring = [&](auto Placement::* part, auto&& set) {
        if (stay.left.*part != stay.rest.*part) set(restOf(now.*part, stay.rest.*part, stay.left.*part));
    };
    bring(&Placement::place, [&](Vector3 place) { setPlace(*object_, place); });
    bring(&Placement::rotation, [&](Quaternion rotation) { object_->setLocalRotation(rotation); });
    bring(&Placement::scale, [&](Vector3 scale) { object_->setLocalScale(scale); });
}

}  // namespace dorvo
