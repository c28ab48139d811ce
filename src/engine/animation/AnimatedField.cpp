/*
 * Lets an animation read, write and mix fields of components that it knows by name. `find` turns a
 * name into an `AnimatedField`; `get` and `set` then go straight to the methods of the transform
 * or the skinned mesh, and through the class's properties for anything else. `between` mixes two
 * values into one that fits the field.
 */
#include "engine/animation/AnimatedField.h"

#include <algorithm>
#include <array>
#include <glm/gtc/quaternion.hpp>

#include "engine/models/SkinnedMeshRenderer.h"

namespace dorvo {

// What models move, as a clip calls it that moves fields by their names.
static constexpr std::array boneFields{"localPosition", "localRotation", "localScale"};

std::optional<AnimatedField> AnimatedField::find(const Ref<Component>& component, const std::string& name) {
    const ClassInfo& info = component->classInfo();
    const auto bone = std::ranges::find(boneFields, name);
    if (bone != boneFields.end() && info.isA(classOf<Transform>()))
        return AnimatedField{component, static_cast<Kind>(bone - boneFields.begin())};
    // Other components can have properties with those names, too, so they come here. An unknown
    // name gives an empty result.
    const Property* property = info.findProperty(name);
    return property ? std::optional(AnimatedField{component, Kind::other, 0, property}) : std::nullopt;
}

std::string AnimatedField::name() const {
    // Blend shapes are known by their index, so their name is empty.
    return kind == Kind::other ? other->name : kind == Kind::blendShape ? "" : boneFields[static_cast<int>(kind)];
}

Value AnimatedField::get() const {
    // The casts below aren't checked: `kind` has to fit the component. `find` sees to that for
    // transforms with `isA`; whoever makes a `blendShape` field must give it a
    // `SkinnedMeshRenderer`.
    Component& holder = *component.behind();
    switch (kind) {
        case Kind::position: return static_cast<Transform&>(holder).localPosition();
        case Kind::rotation: return static_cast<Transform&>(holder).localRotation();
        case Kind::scale: return static_cast<Transform&>(holder).localScale();
        case Kind::blendShape: return static_cast<SkinnedMeshRenderer&>(holder).blendShapeWeight(blendShape);
        default: return ClassInfo::get(holder, other->name);
    }
}

void AnimatedField::set(const Value& value) const {
    Component& holder = *component.behind();
    switch (kind) {
        case Kind::position: return static_cast<Transform&>(holder).setLocalPosition(value.vector3());
        case Kind::rotation: return static_cast<Transform&>(holder).setLocalRotation(value.quaternion());
        case Kind::scale: return static_cast<Transform&>(holder).setLocalScale(value.vector3());
        case Kind::blendShape:
            return static_cast<SkinnedMeshRenderer&>(holder).setBlendShapeWeight(blendShape, value.single());
        default: return ClassInfo::set(holder, other->name, value);
    }
}

// `held` only decides how to mix and what type comes out; its value isn't used. `part` isn't
// clamped: from 10 to 20, 0.25 gives 12.5 and 1.5 gives 25.
Value between(const Value& from, const Value& to, float part, const Value& held) {
    if (held.isNumber()) return from.single() + (to.single() - from.single()) * part;
    // Rotations follow the arc between them, as mixing their components one by one wouldn't keep
    // unit length.
    if (held.kind() == Value::Kind::quaternion) return glm::slerp(from.quaternion(), to.quaternion(), part);
    // Vectors and colours are mixed as four components and then cut down to the type of `held`.
    Vector4 mixed = from.vector4() + (to.vector4() - from.vector4()) * part;
    switch (held.kind()) {
        case Value::Kind::vector2: return Vector2(mixed);
        case Value::Kind::vector3: return Vector3(mixed);
        case Value::Kind::color: return Color{mixed.x, mixed.y, mixed.z, mixed.w};
        default: return mixed;
    }
}

}  // namespace dorvo
