#pragma once
#include <optional>

#include "engine/scene/Component.h"

namespace dorvo {

struct Property;

/// A field of a component that clips move: a number, a vector, a rotation or a colour.
struct AnimatedField {
    /// Models move thousands of bones in a frame, so theirs have a short way.
    enum class Kind { position, rotation, scale, blendShape, other };

    /// None when the component has no such field.
    static std::optional<AnimatedField> find(const Ref<Component>& component, const std::string& name);
    /// By which that finds it again. A blend shape has none.
    std::string name() const;

    Value get() const;
    void set(const Value& value) const;
    bool isSameAs(const AnimatedField& field) const {
        return component.behind() == field.component.behind() && kind == field.kind && blendShape == field.blendShape &&
               other == field.other;
    }

    Ref<Component> component;
    Kind kind = Kind::other;
    std::int32_t blendShape = 0;
    const Property* other = nullptr;
};

/// A part of the way from one value to another, as the kind that a field holds.
Value between(const Value& from, const Value& to, float part, const Value& held);

}  // namespace dorvo
