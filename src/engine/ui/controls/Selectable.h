#pragma once
#include "engine/drawing/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/ui/events/EventHandler.h"

namespace dorvo {

class Graphic;
class Image;

/// The colours that a control multiplies those of its graphic with.
struct ColorBlock {
    Color normal{1, 1, 1, 1}, highlighted{0.96f, 0.96f, 0.96f, 1}, pressed{0.78f, 0.78f, 0.78f, 1},
        disabled{0.78f, 0.78f, 0.78f, 0.5f};
    float multiplier = 1;
    float fadeDuration = 0.1f;  // in seconds
    bool operator==(const ColorBlock&) const = default;
};

/// What a control shows in place of its image's sprite; none leaves that as it is.
struct SpriteState {
    Ref<Sprite> highlighted, pressed, disabled;
    bool operator==(const SpriteState&) const = default;
};

/// A control that shows whether it is pressed, under the mouse or out of use.
class Selectable : public Component, public EventHandler {
public:
    static void describe(ClassOf<Selectable>& it);

    bool isInteractable() const { return interactable_; }
    void setInteractable(bool interactable);

    /// An animation has its clips on the control's own object, called "Normal", "Highlighted", "Pressed" and
    /// "Disabled"; those that are missing change nothing.
    enum class Transition { none, tint, spriteSwap, animation };
    Transition transition() const { return transition_; }
    void setTransition(Transition transition);
    const ColorBlock& colors() const { return colors_; }
    void setColors(const ColorBlock& colors);
    const SpriteState& spriteState() const { return spriteState_; }
    void setSpriteState(const SpriteState& state);

    /// What shows its state: the graphic on its own object, unless another was set.
    Ref<Graphic> targetGraphic() const;
    void setTargetGraphic(const Ref<Graphic>& graphic);
    /// The same as an image; none when it is none.
    Ref<Image> image() const;

    bool handles(EventKind kind) const override;
    void onPointerEnter(PointerEventData& event) override;
    void onPointerExit(PointerEventData& event) override;
    void onPointerDown(PointerEventData& event) override;
    void onPointerUp(PointerEventData& event) override;

    // A subclass that has these hooks too calls them.
    void onEnabled() override;
    void onDisabled() override;

protected:
    bool isPressed() const { return pressed_; }

private:
    template <class T>
    void change(T& place, const T& value);
    void showState(bool atOnce = false);
    void clearState();

    bool interactable_ = true;
    Transition transition_ = Transition::tint;
    ColorBlock colors_;
    SpriteState spriteState_;
    Ref<Graphic> target_;
    bool inside_ = false, pressed_ = false;  // of a pointer
    Ref<RunningRoutine> fading_;
};

}  // namespace dorvo
