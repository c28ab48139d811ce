#pragma once
#include <glm/mat4x4.hpp>

#include "engine/scene/Component.h"

namespace dorvo {

using Matrix = glm::mat4;

/// Where a scene object is, and its place in the tree. Left-handed: x right, y up, z forward; Euler angles in degrees,
/// applied z, then x, then y, so that a positive x-rotation looks down.
///
/// Setters refuse what isn't finite. Along an axis that a scale of 0 has flattened, a place in the world says nothing:
/// there the local value stays as it is.
class Transform : public Component {
public:
    static void describe(ClassOf<Transform>& it);

    // The tree. The order of children is stable.
    Ref<Transform> parent() const { return Ref<Transform>(parent_); }
    /// None makes it a root. It keeps its local placement, or its place in the world.
    void setParent(const Ref<Transform>& parent, bool keepWorldPlacement = false);
    std::int32_t childCount() const { return static_cast<std::int32_t>(children_.size()); }
    /// None when there is no such index.
    Ref<Transform> child(std::int32_t index) const;
    std::int32_t siblingIndex() const;
    void setSiblingIndex(std::int32_t index);
    void moveToFront() { setSiblingIndex(0); }
    /// The last sibling is drawn on top.
    void moveToLast() { setSiblingIndex(INT32_MAX); }
    bool isBelow(const Transform& other) const;
    /// By name or "/" path, inactive ones included; none when absent.
    Ref<Transform> find(std::string_view path) const;

    // Placement in the parent.
    Vector3 localPosition() const;
    virtual void setLocalPosition(Vector3 position);
    Quaternion localRotation() const { return rotation_; }
    void setLocalRotation(Quaternion rotation);
    Vector3 localEulerAngles() const;
    void setLocalEulerAngles(Vector3 degrees);
    Vector3 localScale() const { return scale_; }
    void setLocalScale(Vector3 scale);

    // Placement in the world.
    Vector3 position() const;
    void setPosition(Vector3 position);
    Quaternion rotation() const;
    void setRotation(Quaternion rotation);
    Vector3 eulerAngles() const;
    void setEulerAngles(Vector3 degrees);
    Vector3 worldScale() const;

    const Matrix& localToWorld() const;
    /// From its own coordinates to those of another. To one above, it also works while that is flattened to nothing.
    Matrix matrixTo(const Transform& other) const;
    Vector3 toWorld(Vector3 localPoint) const;
    Vector3 toLocal(Vector3 worldPoint) const;
    Vector3 forward() const;
    Vector3 up() const;
    Vector3 right() const;

    void onDestroyed() override {}

protected:
    /// Something moved: matrices and laid-out rectangles below are worked out again when somebody asks.
    void changed();
    /// Works out `position_` where a subclass derives it from the parent.
    virtual void settlePosition() const {}
    /// It is about to get another parent.
    virtual void beforeNewParent() {}
    void settle() const;

    mutable Vector3 position_{0};
    Transform* parent_ = nullptr;

private:
    friend class LayoutPass;
    friend class SceneObject;
    friend class World;
    void takeOver(Transform& other);
    Matrix localToParent() const;
    Vector3 toLocalKeeping(Vector3 worldPoint, Vector3 kept) const;

    Quaternion rotation_{1, 0, 0, 0};
    Vector3 scale_{1};
    std::vector<Ref<SceneObject>> children_;
    mutable Matrix world_{1};
    mutable bool stale_ = true;  // then everything below is stale too
    std::uint8_t layouts_ = 0;   // running ones that size it or place its children
    bool toLayOut_ = false;
};

/// Degrees to a rotation and back, in the order of `Transform`.
Quaternion fromEulerAngles(Vector3 degrees);
Vector3 toEulerAngles(Quaternion rotation);
/// Looks along a direction, with `up` as far upwards as that allows.
Quaternion lookRotation(Vector3 forward, Vector3 up = {0, 1, 0});

}  // namespace dorvo
