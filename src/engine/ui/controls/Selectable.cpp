/*
 * Turns pointer events and the interactable flag into one of four looks: normal, highlighted,
 * pressed or disabled. The pointer handlers set flags and call showState(), which picks the look
 * and shows it as a tint, a sprite or an animation clip. Settings go through change(), which takes
 * the old look off before the new setting counts, then shows the state again at once. Nothing is
 * shown unless the component is running and has a target graphic.
 */
#include "engine/ui/controls/Selectable.h"

#include "engine/animation/Animation.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"

namespace dorvo {
namespace {

Color mix(const Color& from, const Color& to, float part) {
    auto between = [&](float a, float b) { return a + (b - a) * part; };
    return {between(from.r, to.r), between(from.g, to.g), between(from.b, to.b), between(from.a, to.a)};
}

// Takes its arguments by value, since the routine outlives the call that starts it. It begins at
// the tint of the moment, so a fade that cuts another short goes on from there.
Routine fade(Ref<CanvasRenderer> renderer, Color to, float duration) {
    Color from = renderer->tint();
    for (float passed = 0; passed < duration; passed += static_cast<float>(Clock::realDelta())) {
        renderer->setTint(mix(from, to, passed / duration));
        co_await nextFrame();
    }
    // The loop ends before the part reaches 1: with a duration of 0.1 and frames of 0.04 it shows
    // 0, 0.4 and 0.8, so the end colour is set here. A duration of 0 comes straight here.
    renderer->setTint(to);
}

template <auto entry>
void describeColor(ClassOf<Selectable>& it, const char* name) {
    using Entry = std::remove_cvref_t<decltype(ColorBlock().*entry)>;
    it.field(
        name, +[](Selectable& self) { return self.colors().*entry; },
        +[](Selectable& self, Entry value) {
            ColorBlock colors = self.colors();
            colors.*entry = finite(value, "a control's colour");
            self.setColors(colors);
        });
}
template <auto entry>
void describeSprite(ClassOf<Selectable>& it, const char* name) {
    it.field(
        name, +[](Selectable& self) { return self.spriteState().*entry; },
        +[](Selectable& self, Ref<Sprite> sprite) {
            SpriteState state = self.spriteState();
            state.*entry = sprite;
            self.setSpriteState(state);
        });
}

}  // namespace

template <class T>
void Selectable::change(T& place, const T& value) {
    if (place == value) return;
    // Must run before the assignment: targetGraphic() still finds the old graphic here, which
    // would otherwise keep its tint and state sprite.
    clearState();
    place = value;
    showState(true);
}

void Selectable::setInteractable(bool interactable) {
    if (interactable == interactable_) return;
    interactable_ = interactable;
    // Otherwise a control put back into use could show a press that began before. inside_ stays,
    // so it can come back highlighted.
    if (!interactable) pressed_ = false;
    showState();
}
void Selectable::setTransition(Transition transition) { change(transition_, transition); }
void Selectable::setColors(const ColorBlock& colors) { change(colors_, colors); }
void Selectable::setSpriteState(const SpriteState& state) { change(spriteState_, state); }
void Selectable::setTargetGraphic(const Ref<Graphic>& graphic) { change(target_, graphic); }

Ref<Graphic> Selectable::targetGraphic() const {
    if (target_) return target_;
    return owner() ? Ref<Graphic>(sceneObject().get<Graphic>()) : nullptr;
}
Ref<Image> Selectable::image() const { return as<Image>(targetGraphic()); }

bool Selectable::handles(EventKind kind) const {
    // Pointer events are taken also while out of use, so that inside_ is right when the control
    // becomes usable again.
    switch (kind) {
        case EventKind::enter:
        case EventKind::exit:
        case EventKind::down:
        case EventKind::up: return true;
        case EventKind::select: return interactable_;
        default: return false;
    }
}

void Selectable::onPointerEnter(PointerEventData&) {
    inside_ = true;
    showState();
}
void Selectable::onPointerExit(PointerEventData&) {
    inside_ = false;
    showState();
}
void Selectable::onPointerDown(PointerEventData&) {
    pressed_ = interactable_;
    showState();
}
void Selectable::onPointerUp(PointerEventData&) {
    pressed_ = false;
    showState();
}

void Selectable::onEnabled() { showState(true); }
void Selectable::onDisabled() {
    inside_ = pressed_ = false;
    clearState();
}

void Selectable::clearState() {
    // A fade still running would write its own tint over the one set below.
    if (fading_) fading_->stop();
    Ref<Graphic> graphic = targetGraphic();
    if (!graphic) return;
    graphic->canvasRenderer().setTint({});
    if (auto image = as<Image>(graphic)) image->setStateSprite(nullptr);
}

void Selectable::showState(bool atOnce) {
    Ref<Graphic> graphic = targetGraphic();
    if (!isRunning() || !graphic) return;
    auto ofState = [&](const auto& normal, const auto& highlighted, const auto& pressed, const auto& disabled) {
        // Disabled wins over the rest, and a press shows only while the pointer is inside: dragged
        // off, the control looks normal, and pressed again if the pointer returns before the
        // release.
        return !interactable_ ? disabled : inside_ && pressed_ ? pressed : inside_ ? highlighted : normal;
    };
    if (transition_ == Transition::tint) {
        Color color = ofState(colors_.normal, colors_.highlighted, colors_.pressed, colors_.disabled);
        float times = colors_.multiplier;
        // Alpha is multiplied too: a multiplier of 2 turns the default disabled alpha of 0.5 into
        // 1.
        color = {color.r * times, color.g * times, color.b * times, color.a * times};
        Ref<CanvasRenderer> renderer(&graphic->canvasRenderer());
        if (fading_) fading_->stop();
        if (atOnce)
            renderer->setTint(color);
        else
            fading_ = start(fade(renderer, color, colors_.fadeDuration));
    } else if (transition_ == Transition::spriteSwap) {
        if (auto image = as<Image>(graphic))
            image->setStateSprite(
                ofState(Ref<Sprite>(), spriteState_.highlighted, spriteState_.pressed, spriteState_.disabled));
    } else if (transition_ == Transition::animation) {
        const char* clip = ofState("Normal", "Highlighted", "Pressed", "Disabled");
        auto* animation = sceneObject().get<Animation>();
        if (animation && animation->state(clip)) animation->play(clip);
    }
}

void Selectable::describe(ClassOf<Selectable>& it) {
    it.extends<Component>();
    // Reads target_ itself, not targetGraphic(), so that a graphic found on the control's own
    // object is not reported as one that was set.
    it.field("targetGraphic", +[](Selectable& self) { return self.target_; }, &Selectable::setTargetGraphic);
    it.field("transition", &Selectable::transition, &Selectable::setTransition);
    it.field("interactable", &Selectable::isInteractable, &Selectable::setInteractable);
    it.property("image", &Selectable::image);
    describeColor<&ColorBlock::normal>(it, "normalColor");
    describeColor<&ColorBlock::highlighted>(it, "highlightedColor");
    describeColor<&ColorBlock::pressed>(it, "pressedColor");
    describeColor<&ColorBlock::disabled>(it, "disabledColor");
    describeColor<&ColorBlock::multiplier>(it, "colorMultiplier");
    describeColor<&ColorBlock::fadeDuration>(it, "fadeDuration");
    describeSprite<&SpriteState::highlighted>(it, "highlightedSprite");
    describeSprite<&SpriteState::pressed>(it, "pressedSprite");
    describeSprite<&SpriteState::disabled>(it, "disabledSprite");
}
DORVO_CLASS(Selectable);

}  // namespace dorvo
