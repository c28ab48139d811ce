#pragma once
#include "engine/ui/controls/ControlEvent.h"
#include "engine/ui/controls/Selectable.h"

namespace dorvo {

class ToggleGroup;

/// Something that is on or off, with a mark that shows while it is on.
class Toggle : public Selectable {
public:
    ~Toggle() override;
    static void describe(ClassOf<Toggle>& it);

    bool isOn() const { return on_; }
    /// In a group all others go off, hidden or not. Everyone who changes tells so.
    void setOn(bool on);
    /// Nobody is told, and the others of its group stay as they are.
    void setOnQuietly(bool on);
    const Ref<Graphic>& mark() const { return mark_; }
    void setMark(const Ref<Graphic>& mark);
    const Ref<ToggleGroup>& group() const { return group_; }
    void setGroup(const Ref<ToggleGroup>& group);
    ControlEvent& onValueChanged() const { return *onValueChanged_; }

    bool handles(EventKind kind) const override;
    void onPointerClick(PointerEventData& event) override { flip(); }
    void onSubmit(BaseEventData& event) override { flip(); }
    void onEnabled() override;
    void dropListeners() override;

private:
    void flip();
    void leaveGroup();

    bool on_ = false;
    Ref<Graphic> mark_;
    Ref<ToggleGroup> group_;
    Ref<ControlEvent> onValueChanged_ = create<ControlEvent>();
};

}  // namespace dorvo
