#include "engine/drawing/Screen.h"

#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Painter.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutPass.h"
#include "engine/ui/RectMask.h"

namespace dorvo {
namespace {

Picture& shownPicture() {
    static Picture picture(640, 1136, {0, 0, 0});
    return picture;
}
std::uint64_t shownVersion = 1;

/// Where a rectangle lies on the screen, to the pixel.
PixelRect onScreen(const RectTransform& rect, const Camera* camera) {
    float left = 1e6f, bottom = 1e6f, right = -1e6f, top = -1e6f;
    for (Vector3 corner : rect.worldCorners()) {
        if (camera) corner = camera->worldToScreen(corner);
        left = std::min(left, corner.x), right = std::max(right, corner.x);
        bottom = std::min(bottom, corner.y), top = std::max(top, corner.y);
    }
    return {int(std::round(left)), int(std::round(bottom)), int(std::round(right)), int(std::round(top))};
}

void drawCanvases(Painter& painter, const Camera* camera, const Matrix& toClip, const PixelRect& view) {
    for (const Canvas::Shown& shown : Canvas::shown()) {
        if (shown.canvas->camera().get() != camera) continue;
        if (camera && !camera->sees(shown.graphic->sceneObject())) continue;
        Ref<Material> material = shown.graphic->material();
        Ref<Texture> texture = shown.graphic->mainTexture(), alpha = shown.graphic->alphaTexture();
        DrawItem item;
        item.mesh = &shown.graphic->mesh();
        item.toClip = toClip * shown.graphic->transform().localToWorld();
        item.view = item.clip = view;
        for (const RectMask* mask = shown.mask; mask; mask = nullptr)
            item.clip = item.clip.inside(onScreen(static_cast<const RectTransform&>(mask->transform()), camera));
        item.material = material.get();
        item.texture = texture.get();
        item.alphaTexture = alpha.get();
        item.tint = shown.graphic->canvasRenderer().color();
        painter.draw(item);
    }
}

}  // namespace

int Screen::width() { return shownPicture().width(); }
int Screen::height() { return shownPicture().height(); }
void Screen::setSize(int width, int height) {
    if (width == Screen::width() && height == Screen::height()) return;
    shownPicture() = Picture(std::max(width, 1), std::max(height, 1), {0, 0, 0});
    ++shownVersion;
    Canvas::fitAll();
}

const Picture& Screen::picture() { return shownPicture(); }
std::uint64_t Screen::version() { return shownVersion; }

void Screen::draw() {
    LayoutPass::run();
    for (const Canvas::Shown& shown : Canvas::shown()) World::guard("drawing", shown.graphic, [&] { shown.graphic->mesh(); });
    Picture& picture = shownPicture();
    PixelRect all{0, 0, picture.width(), picture.height()};
    Painter painter(picture, all);
    painter.fill(all, {0, 0, 0});
    for (const Camera* camera : Camera::all()) {
        Rect pixels = camera->pixelRect();
        PixelRect view{int(pixels.x), int(pixels.y), int(pixels.right()), int(pixels.top())};
        if (camera->clear == Camera::Clear::sky || camera->clear == Camera::Clear::color) painter.fill(view, camera->background);
        drawCanvases(painter, camera, camera->projection() * camera->worldToCamera(), view);
    }
    drawCanvases(painter, nullptr, Canvas::screenProjection(), all);
    ++shownVersion;
}

}  // namespace dorvo
