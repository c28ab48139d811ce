/*
 * Derives a canvas's scale factor from the size of its view and the reference resolution, again
 * with each setter call, on enabling and in every update.
 */
#include "engine/ui/CanvasScaler.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/ui/Canvas.h"

namespace dorvo {

void CanvasScaler::setReferenceResolution(Vector2 resolution) {
    // At least 1 on both axes, since scale divides by them.
    reference_ = glm::max(finite(resolution, "referenceResolution"), Vector2(1));
    scale();
}
void CanvasScaler::setMatch(float match) {
    match_ = std::clamp(finite(match, "matchWidthOrHeight"), 0.0f, 1.0f);
    scale();
}

void CanvasScaler::scale() {
    auto* canvas = isRunning() ? sceneObject().get<Canvas>() : nullptr;
    if (!canvas || !canvas->isRoot()) return;
    Ref<Camera> camera = canvas->camera();
    Rect seen = camera ? camera->pixelRect() : Rect{0, 0, float(Screen::width()), float(Screen::height())};
    // A weighted geometric mean: 1280 x 1136 against 640 x 1136 gives 2 at match 0, 1 at match 1
    // and about 1.41 at 0.5.
    float factor = std::pow(seen.width / reference_.x, 1 - match_) * std::pow(seen.height / reference_.y, match_);
    // An empty view gives 0 and keeps the old factor.
    if (factor > 0 && factor != canvas->scaleFactor()) canvas->setScaleFactor(factor);
}

void CanvasScaler::describe(ClassOf<CanvasScaler>& it) {
    it.extends<Component>();
    it.needs<Canvas>();
    it.field("referenceResolution", &CanvasScaler::referenceResolution, &CanvasScaler::setReferenceResolution);
    it.field("matchWidthOrHeight", &CanvasScaler::match, &CanvasScaler::setMatch);
}
DORVO_CLASS(CanvasScaler);

}  // namespace dorvo
