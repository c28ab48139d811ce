#pragma once
#include <optional>

#include "engine/scene/RectTransform.h"
#include "engine/ui/controls/ControlEvent.h"
#include "engine/ui/controls/Selectable.h"

namespace dorvo {

/// A control with a handle that is dragged along a track: the handle's parent, or the control itself.
class SlidingControl : public Selectable {
public:
    static void describe(ClassOf<SlidingControl>& it);

    enum class Direction { leftToRight, rightToLeft, bottomToTop, topToBottom };
    Direction direction() const { return direction_; }
    void setDirection(Direction direction);
    const Ref<RectTransform>& handle() const { return handle_.rect; }
    void setHandle(const Ref<RectTransform>& handle) { setPart(handle_, handle); }

    /// Raised with the new value, whoever changed it.
    ControlEvent& onValueChanged() const { return *onValueChanged_; }

    /// Out of use it leaves drags to what is above it.
    bool handles(EventKind kind) const override;
    void onPointerDown(PointerEventData& event) override;
    void onPrepareDrag(PointerEventData& event) override { event.waitsForDistance = false; }
    void onDrag(PointerEventData& event) override;
    void onEnabled() override;
    void dropListeners() override { onValueChanged_->clear(); }

protected:
    /// Where the middle of the handle is: 0 is the start of the track, 1 its end.
    virtual float handlePlace() const = 0;
    /// The player has put it there.
    virtual void slideTo(float place) = 0;
    /// Puts its parts where they belong.
    virtual void showValue() = 0;
    /// Something that lies on the track, and the anchors that it came with.
    struct Part {
        Ref<RectTransform> rect;
        Vector2 anchorMin{0}, anchorMax{0};
    };
    void setPart(Part& part, const Ref<RectTransform>& rect);
    /// Stretches a part from one place of the track to another.
    void span(const Part& part, float from, float to) const;

    Part handle_, fill_;  // not every control has both

private:
    int axis() const { return direction_ >= Direction::bottomToTop; }
    bool isBackwards() const { return direction_ == Direction::rightToLeft || direction_ == Direction::topToBottom; }
    std::optional<float> placeOf(const PointerEventData& event) const;

    Direction direction_ = Direction::leftToRight;
    Ref<ControlEvent> onValueChanged_ = create<ControlEvent>();
    float grip_ = 0;  // from the middle of the handle to the finger
};

}  // namespace dorvo
