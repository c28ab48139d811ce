#pragma once
#include <optional>

#include "engine/scene/RectTransform.h"
#include "engine/ui/controls/ControlEvent.h"
#include "engine/ui/events/EventHandler.h"

namespace dorvo {

class Scrollbar;

/// Moves its content behind a window, by drag and by wheel.
///
/// A drag always places the content by its own beginning, so the same event may arrive several times. The finger that
/// began last has it, until it is lifted, also when the child that handed its drag on has gone. What moved, and who
/// moved it, is noticed once a frame, in the late pass.
class ScrollRect : public Component, public EventHandler {
public:
    static void describe(ClassOf<ScrollRect>& it);

    const Ref<RectTransform>& content() const { return content_; }
    void setContent(const Ref<RectTransform>& content) { content_ = content; }
    /// The window; its own rectangle unless another was set.
    Ref<RectTransform> viewport() const;
    void setViewport(const Ref<RectTransform>& viewport) { viewport_ = viewport; }

    bool horizontal = true, vertical = true;
    /// What happens at the ends: nothing, a pull back, or a stop.
    enum class Movement { unrestricted, elastic, clamped };
    Movement movement = Movement::elastic;
    /// How many seconds the pull back takes, about.
    float elasticity = 0.1f;
    /// It glides on after a drag, and after a second has this part of its speed left.
    bool inertia = true;
    float decelerationRate = 0.135f;
    /// Units for each notch of the wheel.
    float scrollSensitivity = 40;

    /// 0 shows the left or lower end, 1 the right or upper one; less or more while it is pulled beyond. Content that
    /// fits in has nowhere to go, and reads 0 until it is pulled to the left or down.
    Vector2 normalizedPosition() const { return {normalizedPosition(0), normalizedPosition(1)}; }
    float normalizedPosition(int axis) const;
    /// What was added to the content is laid out first. A place among nothing, 0/0, leaves it where it is.
    void setNormalizedPosition(Vector2 position);
    void setNormalizedPosition(int axis, float position);
    /// Moves the content, and a running drag with it, at no speed: for when what lies before the window changes its
    /// size.
    void shiftContent(Vector2 by);
    /// Units a second.
    Vector2 velocity() const { return velocity_; }
    void setVelocity(Vector2 velocity);
    void stopMovement() { velocity_ = Vector2(0); }
    bool isDragging() const { return dragging_; }

    /// The content has moved, or it or the window has another size. Listeners get the normalized position, and may
    /// change the content as they like: that isn't told again.
    ControlEvent& onValueChanged() const { return *onValueChanged_; }

    void setScrollbar(int axis, const Ref<Scrollbar>& scrollbar);
    const Ref<Scrollbar>& scrollbar(int axis) const { return scrollbars_[axis]; }

    bool handles(EventKind kind) const override;
    void onPrepareDrag(PointerEventData& event) override { stopMovement(); }
    void onBeginDrag(PointerEventData& event) override;
    void onDrag(PointerEventData& event) override;
    void onEndDrag(PointerEventData& event) override;
    void onScroll(PointerEventData& event) override;
    /// Glides, pulls back and tells who listens.
    void onLateUpdate() override;
    void onDisabled() override;
    void dropListeners() override;

protected:
    void endDrag();
    /// Where the content was when the drag began: the drag measures from there.
    void setDragStart(Vector2 contentPosition) { contentStart_ = contentPosition; }
    /// Forgets what has changed since the last late pass: nobody is told.
    void rememberPosition();

private:
    /// The content and the window, both in the coordinates of the window.
    struct Record {
        Rect content, view;
        bool operator==(const Record&) const = default;
    };
    Record measure() const;
    /// How far content that was moved like this would have to go back, so that it leaves no end of the window open.
    Vector2 overhang(const Record& now, Vector2 moved = Vector2(0)) const;
    void moveContent(Vector2 position);
    void followForsakenDrag();
    void glide(float seconds);
    void onHorizontalBar(const Value& value) { setNormalizedPosition(0, value.single()); }
    void onVerticalBar(const Value& value) { setNormalizedPosition(1, value.single()); }
    void showScrollbars(const Record& now);

    Ref<RectTransform> content_, viewport_;
    Ref<Scrollbar> scrollbars_[2];
    Ref<ControlEvent> onValueChanged_ = create<ControlEvent>();
    Vector2 velocity_{0};
    bool dragging_ = false;
    std::int32_t pointer_ = 0;      // the finger that drags
    Ref<PointerEventData> finger_;  // its record; none for a drag that code has made up
    Vector2 pointerStart_{0}, contentStart_{0};
    std::optional<Record> told_;  // as of the last late pass
    Vector2 lastPosition_{0};
};

}  // namespace dorvo
