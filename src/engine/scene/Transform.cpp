/*
 * Keeps objects in a tree and works out where they are in the world. Local setters store position,
 * rotation or scale and pass staleness down through changed(); settle() later rebuilds a world
 * matrix, parents first, when a reader needs it. World setters convert their value to the parent's
 * coordinates and hand it to the local setters, which is also how setParent keeps an object in
 * place. An object without a parent has its siblings in the root list of the world state. Free
 * functions convert between Euler angles, directions and quaternions.
 */
#include "engine/scene/Transform.h"

#include <algorithm>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/WorldState.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {
namespace {

/// Also the cosine of a right angle, which is never quite 0.
bool isFlat(float scale) { return std::abs(scale) < 1e-6f; }

}  // namespace

// The tree ------------------------------------------------------------------------------------------------------------

void Transform::setParent(const Ref<Transform>& parent, bool keepWorldPlacement) {
    Transform* above = parent.get();
    SceneObject& self = sceneObject();
    if (above == parent_) return;
    // A cycle would make every walk along parent_, such as isBelow() or settle(), run forever.
    if (above && (above == this || above->isBelow(*this)))
        throw ArgumentError(self.name() + " can't be placed below itself");
    // Comes before the first change, so that a refusal leaves the tree as it was.
    if (above) above->sceneObject().requireOpen();
    beforeNewParent();
    // These are computed through parent_, so they have to be read before it changes.
    Vector3 position = this->position(), scaleBefore = parent_ ? parent_->worldScale() : Vector3(1);
    Quaternion rotation = this->rotation();

    // The sibling list may hold the last reference; without this one, the erase below could
    // destroy the object in the middle of its move.
    Ref<SceneObject> held(&self);
    LayoutPass::mark(*this);
    auto& siblings = parent_ ? parent_->children_ : World::state().roots;
    std::erase_if(siblings, [&](const Ref<SceneObject>& one) { return one.behind() == &self; });
    parent_ = above;
    (above ? above->children_ : World::state().roots).push_back(held);
    World::noteChange();
    LayoutPass::mark(*this);
    changed();
    self.refreshDying();
    if (keepWorldPlacement) {
        Vector3 scale = scale_, scaleNow = above ? above->worldScale() : Vector3(1);
        // Keeps the product of parent and local scale on each axis: a local 3 under 2 becomes 1.5
        // under 4, both 6 in the world. Where either parent scale is flat the local scale stays,
        // since there is nothing to preserve or the division would blow up.
        for (int i = 0; i < 3; ++i)
            if (!isFlat(scaleBefore[i]) && !isFlat(scaleNow[i])) scale[i] = scale[i] * scaleBefore[i] / scaleNow[i];
        setLocalScale(scale);
        setRotation(rotation);
        setPosition(position);
    }
    // Comes last, so that it works with the new parent and the final placement.
    self.refreshActive();
}

Ref<Transform> Transform::child(std::int32_t index) const {
    if (index < 0 || index >= childCount()) return nullptr;
    return Ref<Transform>(children_[index]->transform_);
}

std::int32_t Transform::siblingIndex() const {
    const auto& siblings = parent_ ? parent_->children_ : World::state().roots;
    const SceneObject* object = &sceneObject();
    auto self = std::find_if(siblings.begin(), siblings.end(), [&](auto& one) { return one.behind() == object; });
    // An object missing from the list gets the list's size, which setSiblingIndex relies on to
    // recognise it.
    return static_cast<std::int32_t>(self - siblings.begin());
}

void Transform::setSiblingIndex(std::int32_t index) {
    auto& siblings = parent_ ? parent_->children_ : World::state().roots;
    std::int32_t from = siblingIndex();
    if (from == static_cast<std::int32_t>(siblings.size())) return;  // a template has no siblings
    // An index out of range goes to the nearest end, which is how moveToLast can pass INT32_MAX.
    // The list can't be empty here, so the upper bound is at least 0.
    std::int32_t to = std::clamp(index, 0, static_cast<std::int32_t>(siblings.size()) - 1);
    if (from == to) return;
    World::noteChange();
    LayoutPass::mark(*this);
    auto at = siblings.begin();
    // Only the stretch between both places shifts by one. In A B C D E, moving 1 to 3 gives A C D
    // B E, and moving 3 to 1 gives A D B C E.
    if (from < to)
        std::rotate(at + from, at + from + 1, at + to + 1);
    else
        std::rotate(at + to, at + from, at + from + 1);
}

bool Transform::isBelow(const Transform& other) const {
    for (const Transform* above = parent_; above; above = above->parent_)
        if (above == &other) return true;
    return false;
}

Ref<Transform> Transform::find(std::string_view path) const {
    std::size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (const Ref<SceneObject>& child : children_) {
        // What only dies with this one still belongs to it: its hooks and listeners run until the frame ends.
        if (child->life_ != SceneObject::Life::living || child->name() != first) continue;
        if (slash == path.npos) return Ref<Transform>(child->transform_);
        // Names needn't be unique: when the rest of the path isn't below this child, the search
        // goes on with the next one of the same name.
        if (Ref<Transform> found = child->transform_->find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

/// A rectangle takes the place of a plain transform when an object enters the UI.
void Transform::takeOver(Transform& other) {
    // Sibling lists hold scene objects, not transforms, so the object keeps its place there. Only
    // the links between transforms have to be redirected, including the raw parent pointer of each
    // child.
    parent_ = std::exchange(other.parent_, nullptr);
    layouts_ = other.layouts_;
    children_ = std::move(other.children_);
    other.children_.clear();
    for (const Ref<SceneObject>& child : children_) child->transform_->parent_ = this;
    rotation_ = other.rotation_;
    scale_ = other.scale_;
    // Goes through the virtual setter, so that a subclass can express the position in its own
    // terms.
    setLocalPosition(other.position_);
    World::noteChange();
}

// Placement -----------------------------------------------------------------------------------------------------------

void Transform::changed() {
    requireAlive();
    // Relies on everything below a stale transform being stale already, so repeated moves cost one
    // walk until somebody reads.
    if (stale_) return;
    stale_ = true;
    for (const Ref<SceneObject>& child : children_) child->transform_->changed();
}

void Transform::settle() const {
    if (!stale_) return;
    if (parent_) parent_->settle();
    // Runs while stale_ is still set: an override has to use position_ directly, because
    // localPosition() would lead back here without end.
    settlePosition();
    // Cleared before the matrix is built, since localToParent() calls settle() again and would
    // otherwise recurse forever.
    stale_ = false;
    world_ = parent_ ? parent_->world_ * localToParent() : localToParent();
}

Vector3 Transform::localPosition() const {
    settle();
    return position_;
}
void Transform::setLocalPosition(Vector3 position) {
    position_ = finite(position, "a position");
    changed();
}
void Transform::setLocalRotation(Quaternion rotation) {
    // Unit length matters: toLocalKeeping() uses the conjugate as the inverse, which holds only
    // for unit quaternions.
    rotation_ = glm::normalize(finite(rotation, "a rotation"));
    changed();
}
Vector3 Transform::localEulerAngles() const { return toEulerAngles(rotation_); }
void Transform::setLocalEulerAngles(Vector3 degrees) { setLocalRotation(fromEulerAngles(degrees)); }
void Transform::setLocalScale(Vector3 scale) {
    scale_ = finite(scale, "a scale");
    changed();
}

Matrix Transform::localToParent() const {
    settle();
    Matrix local = glm::mat4_cast(rotation_);
    // Scaling the columns applies scale before rotation, and the last column then moves the
    // result. Unrotated, with scale 2 and position 5, a local 1 ends up at 7.
    for (int i = 0; i < 3; ++i) local[i] *= scale_[i];
    local[3] = Vector4(position_, 1);
    return local;
}
const Matrix& Transform::localToWorld() const {
    settle();
    return world_;
}
Matrix Transform::matrixTo(const Transform& other) const {
    Matrix matrix(1);
    const Transform* at = this;
    for (; at && at != &other; at = at->parent_) matrix = at->localToParent() * matrix;
    // If the walk met the other transform, no inverse is needed, so a flattened ancestor does no
    // harm. Otherwise the product has reached world space and goes back down through the other's
    // inverse.
    return at ? matrix : glm::inverse(other.localToWorld()) * matrix;
}
Vector3 Transform::toWorld(Vector3 point) const { return Vector3(localToWorld() * Vector4(point, 1)); }
Vector3 Transform::toLocal(Vector3 point) const { return toLocalKeeping(point, Vector3(0)); }

/// Undoes one parent after the other. Along a flat axis it answers what `kept`, a local point, has there.
Vector3 Transform::toLocalKeeping(Vector3 point, Vector3 kept) const {
    // The parent needs the kept point in its own coordinates, so it is carried up one level at
    // each step, while the world point is converted from the root down.
    if (parent_) point = parent_->toLocalKeeping(point, Vector3(localToParent() * Vector4(kept, 1)));
    point = glm::conjugate(rotation_) * (point - localPosition());
    // With position 1 and scale 2, an unrotated 7 becomes 3. With scale 0 the division has no
    // answer, and the kept coordinate stands in.
    for (int i = 0; i < 3; ++i) point[i] = isFlat(scale_[i]) ? kept[i] : point[i] / scale_[i];
    return point;
}

Vector3 Transform::position() const { return Vector3(localToWorld()[3]); }
void Transform::setPosition(Vector3 position) {
    // The current local position is what is kept, so an axis flattened by a parent leaves that
    // coordinate unchanged.
    setLocalPosition(parent_ ? parent_->toLocalKeeping(position, localPosition()) : position);
}
Quaternion Transform::rotation() const { return parent_ ? parent_->rotation() * rotation_ : rotation_; }
void Transform::setRotation(Quaternion rotation) {
    setLocalRotation(parent_ ? glm::inverse(parent_->rotation()) * rotation : rotation);
}
Vector3 Transform::eulerAngles() const { return toEulerAngles(rotation()); }
void Transform::setEulerAngles(Vector3 degrees) { setRotation(fromEulerAngles(degrees)); }
// Multiplies axis by axis and ignores rotation, so under a turned parent with uneven scale it is
// only an approximation.
Vector3 Transform::worldScale() const { return parent_ ? parent_->worldScale() * scale_ : scale_; }

Vector3 Transform::forward() const { return rotation() * Vector3(0, 0, 1); }
Vector3 Transform::up() const { return rotation() * Vector3(0, 1, 0); }
Vector3 Transform::right() const { return rotation() * Vector3(1, 0, 0); }

Quaternion fromEulerAngles(Vector3 degrees) {
    Vector3 half = glm::radians(degrees) * 0.5f;
    Quaternion x(std::cos(half.x), std::sin(half.x), 0, 0);
    Quaternion y(std::cos(half.y), 0, std::sin(half.y), 0);
    Quaternion z(std::cos(half.z), 0, 0, std::sin(half.z));
    // The rightmost factor acts first. Ninety degrees about y alone gives roughly (0.707, 0,
    // 0.707, 0) in w, x, y, z order and turns forward to the right.
    return y * x * z;
}

Vector3 toEulerAngles(Quaternion rotation) {
    glm::mat3 m = glm::mat3_cast(rotation);  // m[column][row]
    // Rounding can push the value slightly past 1, where asin would give NaN.
    float sine = std::clamp(-m[2][1], -1.0f, 1.0f);
    Vector3 angles(std::asin(sine), 0, 0);
    // Near a vertical view the cosine of x vanishes, and both arguments of each atan2 below would
    // be little more than rounding noise.
    if (std::abs(sine) < 0.99999f) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else {  // straight up or down: only the sum of the other two counts
        angles.y = std::atan2(-m[0][2], m[0][0]);
    }
    angles = glm::degrees(angles);
    // Brings angles into 0 to 360, so -30 becomes 330. A tiny negative left by rounding becomes 0
    // rather than almost 360.
    for (int i = 0; i < 3; ++i)
        if (angles[i] < 0) angles[i] = angles[i] < -1e-4f ? angles[i] + 360 : 0;
    return angles;
}

Quaternion lookRotation(Vector3 forward, Vector3 up) {
    if (glm::dot(forward, forward) < 1e-12f) return Quaternion(1, 0, 0, 0);
    Vector3 z = glm::normalize(forward);
    Vector3 x = glm::cross(up, z);
    // When up is parallel to the view their cross product vanishes, so another axis stands in.
    // Looking along (0, 1, 0) takes (0, 0, -1) as up, which makes x (1, 0, 0).
    if (glm::dot(x, x) < 1e-12f) x = glm::cross(std::abs(z.y) < 0.9f ? Vector3(0, 1, 0) : Vector3(0, 0, -1), z);
    x = glm::normalize(x);
    // The order z cross x yields a proper rotation matrix without mirroring, as the conversion to
    // a quaternion requires.
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

void Transform::describe(ClassOf<Transform>& it) {
    it.extends<Component>();
    it.field("localPosition", &Transform::localPosition, &Transform::setLocalPosition);
    it.field("localRotation", &Transform::localRotation, &Transform::setLocalRotation);
    it.field("localScale", &Transform::localScale, &Transform::setLocalScale);
    it.property("localEulerAngles", &Transform::localEulerAngles, &Transform::setLocalEulerAngles);
    it.property("position", &Transform::position, &Transform::setPosition);
    it.property("rotation", &Transform::rotation, &Transform::setRotation);
    it.property("eulerAngles", &Transform::eulerAngles, &Transform::setEulerAngles);
    it.property("lossyScale", &Transform::worldScale);
    it.property("forward", &Transform::forward);
    it.property("up", &Transform::up);
    it.property("right", &Transform::right);
    // Assigning the parent by name keeps the world placement, unlike the default of setParent() in
    // C++. SetParent below does the same when its flag is left out.
    it.property(
        "parent", &Transform::parent, +[](Transform& self, Ref<Transform> parent) { self.setParent(parent, true); });
    it.property("childCount", &Transform::childCount);
    it.operation(
        "SetParent", +[](Transform& self, Ref<Transform> parent, std::optional<bool> keep) {
            self.setParent(parent, keep.value_or(true));
        });
    it.operation("GetChild", &Transform::child);
    it.operation("Find", +[](Transform& self, std::string path) { return self.find(path); });
    // Counts an object as its own child, which isBelow() doesn't.
    it.operation(
        "IsChildOf", +[](Transform& self, Transform& other) { return &self == &other || self.isBelow(other); });
    it.operation("GetSiblingIndex", &Transform::siblingIndex);
    it.operation("SetSiblingIndex", &Transform::setSiblingIndex);
    it.operation("SetAsFirstSibling", &Transform::moveToFront);
    it.operation("SetAsLastSibling", &Transform::moveToLast);
    it.operation("TransformPoint", &Transform::toWorld);
    it.operation("InverseTransformPoint", &Transform::toLocal);
}
DORVO_CLASS(Transform);

}  // namespace dorvo
