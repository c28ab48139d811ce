#pragma once
#include "engine/ui/events/EventTrigger.h"

namespace dorvo {

/// Hands the events of its object to functions that scripts put into its fields. It takes only the kinds for which it
/// has a function: all others go on to the objects above, so that a list still scrolls.
class UIEventListener : public EventTrigger {
public:
    using BaseEvtDelegate = Callback<void(const Ref<SceneObject>&, BaseEventData&)>;
    using PointerEvtDelegate = Callback<void(const Ref<SceneObject>&, PointerEventData&)>;
    using AxisEvtDelegate = Callback<void(const Ref<SceneObject>&, AxisEventData&)>;
    using BaseEvtDelegateInt = Callback<void(const Ref<SceneObject>&, BaseEventData&, std::int32_t)>;
    static void describe(ClassOf<UIEventListener>& it);

    /// That of an object, which gets one if it has none.
    static Ref<UIEventListener> Get(SceneObject& object);

    bool handles(EventKind kind) const override;
    void handle(EventKind kind, BaseEventData& event) override;
    void dropListeners() override;

    BaseEvtDelegate onSubmitted;  // "onSubmit" to the scripts
    PointerEvtDelegate onClick, onMouseDown, onMouseUp;
    PointerEvtDelegate onHover;          // the pointer enters, and leaves
    PointerEvtDelegate onScrolled;       // "onScroll" to the scripts
    AxisEvtDelegate onMouseMove;         // keys move the selection
    BaseEvtDelegateInt onDragChanged;    // 1 at the beginning, 2 at each move, 3 at the end
    BaseEvtDelegateInt onSelectChanged;  // 1 when it is selected, 2 in each frame while it is, 3 when it no longer is

private:
    bool hasFunction(EventKind kind) const;
    void callFunction(EventKind kind, BaseEventData& event);
};

}  // namespace dorvo
