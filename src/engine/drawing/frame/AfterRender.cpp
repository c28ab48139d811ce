/*
 * Tells registered handlers that a camera is done and turns their clearing into steps of the
 * frame. tell() lends them the step list and the camera's view through two shared variables, which
 * clearTarget() uses; outside of tell() the list is null and clearing is ignored.
 */
#include "engine/drawing/frame/AfterRender.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Target.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

std::vector<AfterRender::Handler> handlers;
// While the handlers are told.
std::vector<Step>* currentSteps = nullptr;
// Means something only while currentSteps is set.
PixelRect currentView;

/// A step that clears takes the depth along, so a colour alone is painted over everything.
Step covering(PixelRect view, Color color) {
    Step step{{&VertexList::wholeView(), Material::plain().get()}};
    step.item.view = step.item.clip = view;
    // The alpha of the given colour is dropped.
    step.item.tint = {color.r, color.g, color.b, 1};
    step.item.onTop = true;
    return step;
}

}  // namespace

void AfterRender::add(Handler handler) {
    // A handler added again moves to the end of the order.
    remove(handler);
    handlers.push_back(handler);
}

void AfterRender::remove(Handler handler) { std::erase(handlers, handler); }

void AfterRender::clearTarget(bool depth, std::optional<Color> color) {
    if (!currentSteps) return;
    if (depth)
        currentSteps->push_back(Step::clearing(currentView, color));
    else if (color)
        currentSteps->push_back(covering(currentView, *color));
}

void AfterRender::tell(const Ref<Camera>& camera, const PixelRect& view, std::vector<Step>& steps) {
    currentSteps = &steps;
    currentView = view;
    // A copy, because handlers may add or remove some while they run; that takes effect from the
    // next camera on.
    for (Handler handler : std::vector(handlers))
        World::guard("after rendering", camera.get(), [&] { handler(camera); });
    currentSteps = nullptr;
}

}  // namespace dorvo
