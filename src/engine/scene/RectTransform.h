#pragma once
#include <array>
#include <memory>
#include <optional>

#include "engine/scene/Transform.h"

namespace dorvo {

class Camera;

/// The transform of a UI object: a rectangle that hangs on its parent's by anchors. Sizes written in one statement are
/// laid out in the next: everything is worked out when it is asked for.
class RectTransform : public Transform {
public:
    static void describe(ClassOf<RectTransform>& it);

    /// Where its corners hang, from (0, 0) at the parent's bottom left to (1, 1) at its top right.
    Vector2 anchorMin() const { return anchorMin_; }
    void setAnchorMin(Vector2 anchor);
    Vector2 anchorMax() const { return anchorMax_; }
    void setAnchorMax(Vector2 anchor);
    /// The point it turns about and is placed by, as a fraction of its own size.
    Vector2 pivot() const { return pivot_; }
    void setPivot(Vector2 pivot);
    /// The pivot's distance from its anchor.
    Vector2 anchoredPosition() const { return anchored_; }
    void setAnchoredPosition(Vector2 position);
    Vector3 anchoredPosition3D() const { return {anchored_, depth_}; }
    void setAnchoredPosition3D(Vector3 position);
    /// Its size beyond that of its anchors; the size itself where those coincide.
    Vector2 sizeDelta() const { return sizeDelta_; }
    void setSizeDelta(Vector2 size);
    /// From the lower anchor to the bottom left corner, and from the upper anchor to the top right one.
    Vector2 offsetMin() const;
    void setOffsetMin(Vector2 offset);
    Vector2 offsetMax() const;
    void setOffsetMax(Vector2 offset);
    /// Makes it as large as this, wherever its anchors are. Axis 0 is the width.
    void setSize(int axis, float size);
    enum class Edge { left, right, top, bottom };
    /// Hangs it on one edge of the parent, `inset` inwards.
    void setInset(Edge edge, float inset, float size);

    /// For a topmost canvas, which is as large as what it is seen on. Its own placement comes back when the object gets
    /// another parent.
    void fit(Vector2 size, Vector3 worldPosition, Quaternion worldRotation, Vector3 scale);

    /// The laid-out rectangle, around its own pivot.
    Rect rect() const;
    void setLocalPosition(Vector3 position) override;
    /// Bottom-left, top-left, top-right, bottom-right.
    std::array<Vector3, 4> localCorners() const;
    std::array<Vector3, 4> worldCorners() const;

    // Points of the screen, as the canvas's camera sees them; without a camera the canvas covers the screen by itself.
    bool contains(Vector2 screenPoint, const Camera* camera) const;
    /// Where a point of the screen hits the rectangle's plane, in the world and in its own coordinates; none when it
    /// misses the plane.
    std::optional<Vector3> toWorldPoint(Vector2 screenPoint, const Camera* camera) const;
    std::optional<Vector2> toLocalPoint(Vector2 screenPoint, const Camera* camera) const;
    /// The corners of the upright box, in its own coordinates, around another rectangle and all rectangles below that.
    std::array<Vector3, 2> boundsOf(const RectTransform& other) const;

    // Layouts around it notice that it comes and goes.
    void onEnabled() override;
    void onDisabled() override;

protected:
    void settlePosition() const override;
    void beforeNewParent() override;

private:
    Rect parentRect() const;
    void change(Vector2& place, Vector2 value);

    struct Placement {
        Vector2 anchorMin, anchorMax, pivot, sizeDelta;
        Vector3 anchored;
        Quaternion rotation;
        Vector3 scale;
    };
    void place(const Placement& placement);

    Vector2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, anchored_{0}, sizeDelta_{100};
    float depth_ = 0;
    std::unique_ptr<Placement> own_;  // while it is fitted to something else
    mutable Rect rect_;
};

}  // namespace dorvo
