/*
 * Draws one frame: first the render textures that running cameras draw into, then the screen with
 * its cameras, canvases and panels. Each target gets a list of steps, and textures still waiting
 * that a list shows are drawn before the list itself, by recursion through drawInto(). A camera
 * with image effects is drawn into an image of its own, which passes through the effects and comes
 * back as a single step. Steps hold plain pointers, so borrowed textures are kept until the screen
 * is done.
 */
#include "engine/drawing/frame/Rendering.h"

#include <algorithm>

#include "engine/drawing/CameraHooks.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/frame/AfterRender.h"
#include "engine/panels/Panels.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

std::vector<Ref<Component>> effectsOf(const Camera& camera) {
    std::vector<Ref<Component>> effects;
    for (const Ref<Component>& component : camera.sceneObject().components())
        if (component->isRunning() && dynamic_cast<ImageEffect*>(component.get())) effects.push_back(component);
    return effects;
}

bool shows(const Step& step, const Texture& texture) {
    const DrawItem& item = step.item;
    return item.texture == &texture || (item.material && item.material->holds(texture));
}

}  // namespace

Rendering::Rendering() {
    std::vector<Ref<Renderer>> renderers = Renderer::all();
    for (const Ref<Camera>& camera : Camera::all())
        if (camera->isRunning()) views_.emplace_back(camera, renderers);
}

void Rendering::draw() {
    for (const View& view : views_) {
        // Several cameras may share a target; it is listed once, and drawInto() gathers all of
        // their views.
        const Ref<RenderTexture>& target = view.camera()->target();
        if (target && std::ranges::find(waiting_, target) == waiting_.end()) waiting_.push_back(target);
    }
    while (!waiting_.empty()) drawInto(*Ref(waiting_.front()));

    std::vector<Step> steps{Step::clearing(Screen::target().all(), Color32(0, 0, 0))};
    addViews(nullptr, steps);
    View::addScreenCanvases(steps);
    Panels::addSteps(steps);
    if (Screen::target().show(std::move(steps))) Screen::drawn();

    // Not before the screen was shown, as its steps may still point to these textures.
    for (const Ref<RenderTexture>& texture : borrowed_) RenderTexture::giveBack(texture);
    RenderTexture::dropUnused();
}

void Rendering::addViews(const RenderTexture* target, std::vector<Step>& steps) {
    for (const View& view : views_) {
        Camera& camera = *view.camera();
        // Asked again although the constructor chose running cameras, since handlers and effects
        // run in between and may stop one.
        if (!camera.isRunning() || camera.target().behind() != target || view.rect().isEmpty()) continue;
        World::guard("drawing", &camera, [&] {
            std::vector<Ref<Component>> effects = effectsOf(camera);
            if (!effects.empty()) return addWithEffects(view, effects, steps);
            camera.image_ = nullptr;
            view.addSteps(steps);
        });
        // After the camera's own steps and before those of the next, so a handler's clearing
        // covers just what has been drawn so far.
        AfterRender::tell(view.camera(), view.rect(), steps);
    }
}

void Rendering::drawInto(RenderTexture& texture) {
    // Taken off the list before its steps are followed. Where A shows B and B shows A, drawing A
    // leads to B, which no longer finds A waiting, and the recursion ends. The callers hold a
    // reference of their own, because this drops the one in the list.
    std::erase_if(waiting_, [&](const Ref<RenderTexture>& one) { return one.behind() == &texture; });
    std::vector<Step> steps;
    addViews(&texture, steps);
    std::erase_if(steps, [&](const Step& step) { return shows(step, texture); });  // it can't be read while it is drawn
    drawWhatIsShownBy(steps);
    World::guard("drawing", &texture, [&] {
        if (texture.target().show(std::move(steps))) texture.drawn(true);
    });
}

void Rendering::drawWhatIsShownBy(const std::vector<Step>& steps) {
    for (const Step& step : steps)
        for (std::size_t i = 0; i < waiting_.size();) {
            // The call removes at least this entry and perhaps others, so the index would no
            // longer fit. std::exchange hands over the old index and starts the search again at 0.
            if (shows(step, *waiting_[i]))
                drawInto(*Ref(waiting_[std::exchange(i, 0)]));
            else
                ++i;
        }
}

void Rendering::addWithEffects(const View& view, const std::vector<Ref<Component>>& effects, std::vector<Step>& steps) {
    Camera& camera = *view.camera();
    PixelRect rect = view.rect();
    // What earlier cameras have drawn is part of the image, unless this one clears it.
    std::vector<Step> own{Step::clearing(rect, Color32(0, 0, 0, 0))};
    // The earlier steps are repeated here, so the effects work on everything the target shows in
    // this place.
    own.insert(own.end(), steps.begin(), steps.end());
    view.addSteps(own);
    // The image begins at the corner of the view. For a view at (100, 50), a step there moves to
    // (0, 0), and one from the corner of the target moves to (-100, -50).
    for (Step& step : own)
        for (PixelRect* place : {&step.item.view, &step.item.clip}) *place = place->moved(-rect.left, -rect.bottom);
    drawWhatIsShownBy(own);

    auto format = camera.target() ? camera.target()->format() : RenderTexture::Format::rgb565;
    Ref<RenderTexture>& image = camera.image_;
    // The image is kept from frame to frame while size and format stay the same, so its target can
    // repaint only what differs.
    if (!image || image->width() != rect.width() || image->height() != rect.height() || image->format() != format)
        image = create<RenderTexture>(rect.width(), rect.height(), 24, format);
    if (image->target().show(std::move(own))) image->drawn(true);

    Ref<RenderTexture> result = image;
    for (const Ref<Component>& effect : effects) {
        // An effect that ran before may have stopped this one.
        if (!effect->isRunning()) continue;
        Ref<RenderTexture> next =
            borrowed_.emplace_back(RenderTexture::temporary(rect.width(), rect.height(), 0, format));
        World::guard("onRenderImage", effect.get(), [&] {
            dynamic_cast<ImageEffect&>(*effect).onRenderImage(result, next);
            // Reached only when the effect returns normally. One that throws is passed over, and
            // the next gets the picture it was given.
            result = next;
        });
    }
    // The earlier steps are already in the image. Without clearing, its half-transparent parts
    // would be laid over them a second time.
    steps.push_back(Step::clearing(rect, Color32(0, 0, 0, 0)));
    steps.push_back({{&VertexList::wholeView(), Material::plain().get(), result.get()}, {}, &camera});
    steps.back().item.view = steps.back().item.clip = rect;
}

}  // namespace dorvo
