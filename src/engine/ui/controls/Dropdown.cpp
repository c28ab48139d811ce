/*
 * Shows a list of options that is built from a model at each opening and destroyed at closing.
 * Opening lays a transparent curtain over the canvas, copies the list above it, makes a line for
 * each option and then finds the place for it. A tapped line closes the list and sets the value.
 * The value is clamped to the options there are, and is 0 without any.
 */
#include "engine/ui/controls/Dropdown.h"

#include <algorithm>

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/controls/Toggle.h"

namespace dorvo {
namespace {

/// Above all windows.
constexpr std::int32_t listOrder = 29000;

// Gives the object a place of its own in the sorting, adding a canvas only if it has none.
void raise(SceneObject& object, std::int32_t order) {
    Canvas* canvas = object.get<Canvas>();
    if (!canvas) canvas = object.add<Canvas>().get();
    canvas->setOverridesSorting(true);
    canvas->setSortingOrder(order);
}

}  // namespace

void Dropdown::setOptions(const std::vector<std::string>& options) {
    options_ = options;
    // Clamps the old value to the new count and refreshes the caption: with three options left, 5
    // becomes 2, and no listener is told.
    setValueQuietly(value_);
}
void Dropdown::addOption(const std::string& option) {
    options_.push_back(option);
    setValueQuietly(value_);
}

void Dropdown::setValue(std::int32_t value) {
    std::int32_t before = value_;
    setValueQuietly(value);
    // Compared after clamping, so setting 7 while the last of three options is chosen raises
    // nothing.
    if (value_ != before) onValueChanged_->raise(value_);
}
void Dropdown::setValueQuietly(std::int32_t value) {
    // The inner max keeps the upper bound at 0 for an empty list; std::clamp doesn't allow one
    // below the lower bound.
    value_ = std::clamp(value, 0, std::max(static_cast<std::int32_t>(options_.size()) - 1, 0));
    if (caption_) caption_->setText(options_.empty() ? "" : options_[value_]);
}
void Dropdown::setCaption(const Ref<Text>& caption) {
    caption_ = caption;
    // Without options a new caption keeps the text it came with.
    if (!options_.empty()) setValueQuietly(value_);
}

void Dropdown::open() {
    auto* canvas = isRunning() ? sceneObject().getAbove<Canvas>() : nullptr;
    if (!isInteractable() || isOpen() || !list || !canvas || options_.empty()) return;
    // Looked for before anything is made, so that the throw leaves no curtain behind.
    std::vector<Ref<Toggle>> toggles = list->sceneObject().getBelow<Toggle>(true);
    if (toggles.empty()) throw Error("the list of " + toText() + " has no toggle as the model of a line");

    // Whatever is tapped beside the list only closes it.
    curtain_ = SceneObject::makeRect("Curtain", Ref<Transform>(&canvas->root().transform()));
    curtain_->rectTransform()->setAnchorMin(Vector2(0));
    curtain_->rectTransform()->setAnchorMax(Vector2(1));
    curtain_->rectTransform()->setSizeDelta(Vector2(0));
    curtain_->add<Image>()->setColor({0, 0, 0, 0});
    curtain_->add<Button>()->onClick().add([self = Ref<Dropdown>(this)](const Value&) { self->close(); });
    raise(*curtain_, listOrder);

    shownList_ = list->sceneObject().copy(list->parent());
    shownList_->setName("List");
    shownList_->setActive(true);
    raise(*shownList_, listOrder + 1);
    // Filling comes before placing, since it may shrink the list, and only the final height tells
    // whether it fits.
    fill(shownList_->getBelow<Toggle>(true).front());
    keepOnScreen();
}

void Dropdown::fill(const Ref<Toggle>& model) {
    auto lines = as<RectTransform>(model->transform().parent());
    float height = model->sceneObject().rectTransform()->rect().height;
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(options_.size()); ++i) {
        Ref<SceneObject> line = model->sceneObject().copy(lines);
        line->rectTransform()->setInset(RectTransform::Edge::top, i * height, height);
        line->setActive(true);
        for (const Ref<Text>& text : line->getBelow<Text>(true)) text->setText(options_[i]);
        Toggle& toggle = *line->get<Toggle>();
        // Set before the listener is added, so that marking the chosen line can't close the list.
        toggle.setOnQuietly(i == value_);
        toggle.onValueChanged().add([self = Ref<Dropdown>(this), i](const Value&) {
            self->close();
            self->setValue(i);
        });
    }
    // Only now, as every line is copied from it.
    model->sceneObject().destroy();
    float all = height * options_.size();
    lines->setSize(1, all);

    // A short list takes no more room than it needs; a long one begins with the chosen line.
    Ref<RectTransform> rect = shownList_->rectTransform();
    std::vector<Ref<ScrollRect>> views = shownList_->getBelow<ScrollRect>(true);
    float window = views.empty() ? rect->rect().height : views.front()->viewport()->rect().height;
    // Lines of 90 in a window of 150 take 60 off the list. Lines of 600 at 30 each, with option 6
    // chosen, give 180 / 450 = 0.4 and so a position of 0.6, where 1 is the top. The 0.01 avoids a
    // division by zero when both are equal, and the min stops at the end.
    if (all < window)
        rect->setSize(1, rect->rect().height - (window - all));
    else if (!views.empty())
        views.front()->setNormalizedPosition(1, 1 - std::min(value_ * height / (all - window + 0.01f), 1.0f));
}

/// A list that doesn't fit below stands above, if it fits there.
void Dropdown::keepOnScreen() {
    Ref<RectTransform> rect = shownList_->rectTransform();
    const auto& screen = static_cast<RectTransform&>(sceneObject().getAbove<Canvas>()->root().transform());
    auto bottom = [](const RectTransform& one) { return one.worldCorners()[0].y; };
    auto top = [](const RectTransform& one) { return one.worldCorners()[1].y; };
    // Mirrors the list vertically: anchors at 0, pivot 1 and offset -2 become anchors at 1, pivot
    // 0 and offset 2. The two anchors trade places to stay in order. Doing it twice restores the
    // start.
    auto turnOver = [&] {
        Vector2 low = rect->anchorMin(), high = rect->anchorMax(), pivot = rect->pivot(),
                place = rect->anchoredPosition();
        rect->setAnchorMin({low.x, 1 - high.y});
        rect->setAnchorMax({high.x, 1 - low.y});
        rect->setPivot({pivot.x, 1 - pivot.y});
        rect->setAnchoredPosition({place.x, -place.y});
    };
    if (bottom(*rect) >= bottom(screen)) return;
    turnOver();
    // If it juts out above too, it goes back below.
    if (top(*rect) > top(screen)) turnOver();
}

void Dropdown::close() {
    // Each reference is emptied before its object is destroyed, so closing again finds nothing
    // left to destroy.
    for (Ref<SceneObject>* one : {&shownList_, &curtain_})
        if (Ref<SceneObject> object = std::exchange(*one, nullptr)) object->destroy();
}
void Dropdown::onDisabled() {
    Selectable::onDisabled();
    // The curtain hangs below the canvas root, so it wouldn't go away with the dropdown by itself.
    close();
}

bool Dropdown::handles(EventKind kind) const {
    return kind == EventKind::click || kind == EventKind::submit || Selectable::handles(kind);
}

void Dropdown::describe(ClassOf<Dropdown>& it) {
    it.extends<Selectable>();
    it.field("template", &Dropdown::list);
    it.field("captionText", &Dropdown::caption, &Dropdown::setCaption);
    it.field("options", &Dropdown::options, &Dropdown::setOptions);
    it.field("value", &Dropdown::value, &Dropdown::setValue);
    it.property("onValueChanged", +[](Dropdown& self) { return self.onValueChanged_; });
    it.operation("AddOption", &Dropdown::addOption);
    it.operation("ClearOptions", &Dropdown::clearOptions);
    it.operation("Show", &Dropdown::open);
    it.operation("Hide", &Dropdown::close);
}
DORVO_CLASS(Dropdown);

}  // namespace dorvo
