/*
 * Lays out controls and answers input in the same call, keeping no state for any single control.
 * Each control gets its box from `place`, adds pieces to `Panels` for drawing, and compares the
 * box with the press that `Panels` remembers. `next_` runs down the screen, with y counted upwards
 * from the bottom, so boxes are built below it. Values such as a toggle's state belong to the
 * caller, who passes them in and takes the answer back.
 */
#include "engine/panels/Panel.h"

#include <cmath>

#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/panels/Panels.h"

namespace dorvo {
namespace {

constexpr float gap = 4, margin = 8;
constexpr Color32 windowFill{12, 12, 16, 225}, controlFill{56, 58, 70, 215}, heldFill{104, 108, 132, 235};
constexpr Color32 markFill{120, 200, 255}, hollowFill{16, 16, 20, 235}, noFill{0, 0, 0, 0};

}  // namespace

// Turns the distance from the top into a height from the bottom: 10 on a screen 600 high gives
// 590.
Panel::Panel(Rect fromTop) : left_(fromTop.x), width_(fromTop.width), next_(left_, Screen::height() - fromTop.y) {}

Panel::Panel(Rect fromTop, const std::string& title) : Panel(fromTop) {
    // The ground goes in before everything that stands on it, and its index is kept so that
    // `place` can extend it.
    ground_ = Panels::add({{left_, next_.y - fromTop.height, width_, fromTop.height}, windowFill, true});
    Panels::add({place(width_, lineHeight()), controlFill, true, title, look(TextAnchor::middleCenter)});
    // Only now, because the title bar takes the full width. A window 200 wide leaves 184 for its
    // controls.
    next_.x = left_ += margin;
    width_ -= 2 * margin;
}

void Panel::label(const std::string& text) {
    TextSettings settings = look(TextAnchor::upperLeft);
    settings.horizontal = HorizontalOverflow::wrap;
    settings.extents.x = widthFor(text, 0, 0);
    // Measuring is spared while the piece at this position was the same label last frame. `look`
    // includes the width, so a changed width is measured anew.
    const Panels::Piece* before = Panels::nextAsOfLastFrame();
    bool isMeasured = before && before->text == text && before->look == settings;
    float height = isMeasured ? before->box.height : std::ceil(TextGenerator::preferredHeight(text, settings));
    Rect box = place(settings.extents.x, height);
    // Takes back the gap that `endRow` subtracted inside `place`; in a row that hasn't happened
    // yet.
    if (!inRow_) next_.y += gap;  // lines bring their own
    Panels::add({box, noFill, false, text, settings});
}

bool Panel::button(const std::string& text, float width, float height) {
    Rect box = place(widthFor(text, width, 2 * margin), height > 0 ? height : lineHeight());
    Panels::add({box, shade(isHeld(box) ? heldFill : controlFill), true, text, look(TextAnchor::middleCenter)});
    return isClicked(box);
}

bool Panel::toggle(bool on, const std::string& text, float width) {
    float side = fontSize - 2.0f, beside = side + 2 * gap;
    Rect box = place(widthFor(text, width, beside + gap), lineHeight());
    // Before the drawing, so that the mark shows the new state in the frame of the click.
    on ^= isClicked(box);
    Panels::add({box, shade(isHeld(box) ? heldFill : controlFill), true});
    Panels::add({{box.x + gap, box.center().y - side / 2, side, side}, shade(on ? markFill : hollowFill)});
    Panels::add(
        {{box.x + beside, box.y, box.width - beside, box.height}, noFill, false, text, look(TextAnchor::middleLeft)});
    return on;
}

float Panel::slider(float value, float lowest, float highest, float width) {
    Rect box = place(width > 0 ? width : width_, lineHeight());
    // `way` is how far the knob can move, 172 in a box of 184. The minimum of 1 keeps the division
    // below defined.
    float knob = 12, way = std::max(box.width - knob, 1.0f);
    if (isHeld(box))
        value = std::lerp(lowest, highest, std::clamp((Input::mousePosition().x - box.x - knob / 2) / way, 0.0f, 1.0f));
    // Equal limits would divide by zero. A value outside them only has its knob clamped and is
    // returned as it came.
    float part = highest == lowest ? 0 : std::clamp((value - lowest) / (highest - lowest), 0.0f, 1.0f);
    Panels::add({box, shade(controlFill), true});
    Panels::add({{box.x + part * way, box.y, knob, box.height}, shade(markFill)});
    return value;
}

void Panel::endRow() {
    // Below the tallest control of the row, whose height is reset for the next one. Outside rows
    // `place` calls this after each control.
    next_ = {left_, next_.y - std::exchange(rowHeight_, 0) - gap};
    inRow_ = false;
}

Rect Panel::place(float width, float height) {
    Rect box{next_.x, next_.y - height, width, height};
    next_.x += width + gap;
    rowHeight_ = std::max(rowHeight_, height);
    if (!inRow_) endRow();
    // Every control passes through here, so a window's ground always reaches a margin below the
    // lowest one.
    if (ground_) Panels::extendDown(*ground_, box.y - margin);
    return box;
}

float Panel::widthFor(const std::string& text, float wanted, float beside) const {
    if (wanted > 0) return wanted;
    // `beside` is room for what stands next to the text, and counts only where the text decides
    // the width.
    return inRow_ ? std::ceil(TextGenerator::preferredWidth(text, look(TextAnchor::upperLeft))) + beside : width_;
}

TextSettings Panel::look(TextAnchor anchor) const {
    return {.font = Font::standard(),
            .size = fontSize,
            .color = shade(color),
            .anchor = anchor,
            .horizontal = HorizontalOverflow::overflow,
            .vertical = VerticalOverflow::overflow};
}

Color32 Panel::shade(Color32 fill) const {
    if (greyed) fill.a /= 2;
    return fill;
}

bool Panel::isHeld(const Rect& control) const {
    std::optional<Vector2> press = Panels::press();
    // Goes by where the press began, not by where the pointer is now.
    return !greyed && press && control.contains(*press);
}

bool Panel::isClicked(const Rect& control) const {
    // Press and release must both be on the control, so sliding off before letting go cancels the
    // click. `Panels` still keeps the press in the frame of the release.
    return isHeld(control) && Input::isReleased(0) && control.contains(Input::mousePosition());
}

}  // namespace dorvo
