#include "engine/drawing/Screen.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/drawing/Painter.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/SortingLayers.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutPass.h"
#include "engine/ui/RectMask.h"

namespace dorvo {
namespace {

/// One thing that is done to the picture: an area is cleared, or triangles are drawn.
struct Step {
    DrawItem item;  // without a mesh it clears its view
    Color32 background;
    bool clearsColor = false;
    // What the item refers to may be gone in the next frame. These tell whether it is still the same.
    std::uint64_t mesh = 0, material = 0, texture = 0, alphaTexture = 0;
    PixelRect bounds;

    bool operator==(const Step& other) const {
        return mesh == other.mesh && material == other.material && texture == other.texture &&
               alphaTexture == other.alphaTexture && clearsColor == other.clearsColor &&
               background == other.background && item.toClip == other.item.toClip && item.view == other.item.view &&
               item.clip == other.item.clip && item.tint == other.item.tint;
    }
};

Picture& shownPicture() {
    static Picture picture(640, 1136, {0, 0, 0});
    return picture;
}
std::vector<Step>& lastSteps() {
    static std::vector<Step> steps;
    return steps;
}
std::uint64_t shownVersion = 1;

// What there is to draw -----------------------------------------------------------------------------------------------

/// Graphics and fonts may change while others are made anew, so this goes on until all are settled; a handler that
/// marks its own graphic every time waits for the next frame.
void rebuildGraphics() {
    for (int tries = 0; tries < 3; ++tries) {
        bool settled = true;
        std::uint32_t asOf = World::changes();
        for (const Canvas::Shown& shown : std::vector(Canvas::shown())) {
            World::guard("drawing", shown.graphic, [&] { settled &= !shown.graphic->rebuildIfSeen(shown.mask); });
            if (World::changes() == asOf) continue;
            settled = false;
            break;
        }
        if (settled) return;
    }
}

/// Where a mask lies on the target, to the pixel, less what the masks above it clip.
PixelRect clipOf(const RectMask* mask, const Camera* camera, PixelRect clip) {
    for (; mask; mask = mask->above()) {
        float left = 1e6f, bottom = 1e6f, right = -1e6f, top = -1e6f;
        for (Vector3 corner : static_cast<const RectTransform&>(mask->transform()).worldCorners()) {
            if (camera) corner = camera->worldToScreen(corner);
            left = std::min(left, corner.x), right = std::max(right, corner.x);
            bottom = std::min(bottom, corner.y), top = std::max(top, corner.y);
        }
        clip = clip.inside({pixelAfter(left), pixelAfter(bottom), pixelAfter(right), pixelAfter(top)});
    }
    return clip;
}

Step drawing(const VertexList& mesh, const Matrix& toClip, PixelRect view, const Material* material,
             const Texture* texture, const Texture* alphaTexture) {
    Step step;
    step.item = {&mesh, toClip, view, view, material, texture, alphaTexture, {}};
    step.mesh = mesh.version;
    step.material = material ? material->version() : 0;
    step.texture = texture ? texture->version() : 0;
    step.alphaTexture = alphaTexture ? alphaTexture->version() : 0;
    return step;
}

/// Collects what is drawn, back to front.
class Collection {
public:
    std::vector<Step> steps;

    void clear(PixelRect view, Color32 background, bool color) {
        Step step;
        step.item.view = step.item.clip = view;
        step.background = background;
        step.clearsColor = color;
        steps.push_back(step);
    }

    void addCamera(const Camera& camera) {
        Rect pixels = camera.pixelRect();
        PixelRect view{int(pixels.x), int(pixels.y), int(pixels.right()), int(pixels.top())};
        bool color = camera.clear == Camera::Clear::sky || camera.clear == Camera::Clear::color;
        if (color || camera.clear == Camera::Clear::depth) clear(view, camera.background, color);
        Matrix toClip = camera.projection() * camera.worldToCamera();
        std::size_t first = steps.size();
        addCanvases(&camera, toClip, view);
        addRenderers(camera, toClip, view, first);
    }

    void addCanvases(const Camera* camera, const Matrix& toClip, PixelRect view) {
        const RectMask* mask = nullptr;
        PixelRect clip = view;
        int layer = SortingLayers::rank({});
        for (const Canvas::Shown& shown : Canvas::shown()) {
            Graphic& graphic = *shown.graphic;
            if (shown.camera != camera || graphic.mesh().indices.empty()) continue;
            if (camera && !camera->sees(shown.canvas->sceneObject())) continue;
            Color tint = graphic.canvasRenderer().color();
            if (tint.a <= 0) continue;
            if (std::exchange(mask, shown.mask) != shown.mask) clip = clipOf(mask, camera, view);
            if (clip.isEmpty()) continue;
            Ref<Material> material = graphic.material();
            Ref<Texture> texture = graphic.mainTexture(), alpha = graphic.alphaTexture();
            Step step = drawing(graphic.mesh(), toClip * graphic.transform().localToWorld(), view, material.get(),
                                texture.get(), alpha.get());
            step.item.clip = clip;
            step.item.tint = tint;
            steps.push_back(step);
            orders_.push_back({layer, shown.order});
        }
    }

private:
    struct Order {
        int layer;
        std::int32_t order;
        int queue = 0;
        float nearness = 0;
        auto operator<=>(const Order&) const = default;
    };

    /// Renderers stand among the canvases of their camera by layer and order; of equals the canvas is drawn later.
    void addRenderers(const Camera& camera, const Matrix& toClip, PixelRect view, std::size_t first) {
        std::vector<std::pair<Order, Step>> sorted;
        for (Renderer* renderer : Renderer::all()) {
            if (!camera.sees(renderer->sceneObject())) continue;
            float nearness = -camera.worldToViewport(renderer->transform().position()).z;
            for (const Renderer::Part& part : renderer->parts(camera)) {
                if (!part.material) continue;
                const Texture* texture = part.texture ? part.texture.get() : Texture2D::white().get();
                Matrix placed = part.inWorld ? toClip : toClip * renderer->transform().localToWorld();
                sorted.push_back(
                    {{SortingLayers::rank(renderer->sortingLayer()), renderer->sortingOrder(),
                      part.material->renderQueue(), nearness},
                     drawing(*part.mesh, placed, view, part.material.get(), texture, part.alphaTexture.get())});
            }
        }
        if (!sorted.empty()) {
            for (std::size_t i = first; i < steps.size(); ++i) {
                Order order = orders_[i - first];
                order.queue = INT32_MAX;
                sorted.push_back({order, steps[i]});
            }
            std::stable_sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return a.first < b.first; });
            steps.resize(first);
            for (auto& [order, step] : sorted) steps.push_back(step);
        }
        orders_.clear();
    }

    std::vector<Order> orders_;  // of the canvases' steps of one camera
};

// What has changed ----------------------------------------------------------------------------------------------------

/// The areas in which the picture isn't that of the last frame. A few of them stay apart, so that a clock at the top
/// and a cursor at the bottom don't cost all that lies between.
class ChangedAreas {
public:
    std::vector<PixelRect> areas;

    void add(PixelRect area) {
        if (area.isEmpty()) return;
        for (std::size_t i = 0; i < areas.size(); ++i)
            if (!areas[i].inside(area).isEmpty() || areas.size() >= 8) {
                area = area.with(areas[i]);
                areas.erase(areas.begin() + i);
                return add(area);
            }
        areas.push_back(area);
    }

    /// Steps that both frames begin or end with are passed over; of those between, each is compared with the one in its
    /// place.
    void compare(const std::vector<Step>& before, const std::vector<Step>& now) {
        std::size_t first = 0, shorter = std::min(before.size(), now.size()), last = 0;
        while (first < shorter && before[first] == now[first]) ++first;
        while (last < shorter - first && before[before.size() - 1 - last] == now[now.size() - 1 - last]) ++last;
        std::size_t ends = std::max(before.size(), now.size()) - last;
        bool inPlace = before.size() == now.size();
        for (std::size_t i = first; i < ends; ++i) {
            if (inPlace && before[i] == now[i]) continue;
            if (i < before.size() - last) add(before[i].bounds);
            if (i < now.size() - last) add(now[i].bounds);
        }
    }
};

void paint(Picture& picture, const std::vector<Step>& steps, PixelRect area) {
    Painter painter(picture, area);
    // Whatever lies under the last full clearing is never seen.
    auto first = steps.rbegin();
    while (first != steps.rend() && !(first->clearsColor && first->bounds.with(area) == first->bounds)) ++first;
    if (first == steps.rend()) painter.fill(area, {0, 0, 0});
    for (auto at = first == steps.rend() ? steps.begin() : first.base() - 1; at != steps.end(); ++at) {
        const Step& step = *at;
        if (step.bounds.inside(area).isEmpty()) continue;
        if (step.item.mesh) {
            painter.draw(step.item);
            continue;
        }
        painter.clearDepth();
        Color32 background = step.background;
        background.a = 255;
        if (step.clearsColor) painter.fill(step.item.view, background);
    }
}

}  // namespace

int Screen::width() { return shownPicture().width(); }
int Screen::height() { return shownPicture().height(); }
void Screen::setSize(int width, int height) {
    if (width == Screen::width() && height == Screen::height()) return;
    shownPicture() = Picture(std::max(width, 1), std::max(height, 1), {0, 0, 0});
    lastSteps().clear();
    ++shownVersion;
    Canvas::fitAll();
}

const Picture& Screen::picture() { return shownPicture(); }
std::uint64_t Screen::version() { return shownVersion; }

void Screen::draw() {
    LayoutPass::run();
    Canvas::fitAll();
    rebuildGraphics();

    Picture& picture = shownPicture();
    Collection now;
    now.steps.reserve(lastSteps().size());
    for (const Camera* camera : Camera::all()) now.addCamera(*camera);
    now.addCanvases(nullptr, Canvas::screenProjection(), {0, 0, picture.width(), picture.height()});
    for (std::size_t i = 0; i < now.steps.size(); ++i) {
        Step& step = now.steps[i];
        bool same = i < lastSteps().size() && lastSteps()[i] == step;
        step.bounds = same ? lastSteps()[i].bounds : step.item.mesh ? Painter::bounds(step.item) : step.item.view;
    }
    ChangedAreas changed;
    changed.compare(lastSteps(), now.steps);
    for (const PixelRect& area : changed.areas) paint(picture, now.steps, area);
    if (!changed.areas.empty()) ++shownVersion;
    lastSteps() = std::move(now.steps);
}

void Screen::describe(ClassOf<Screen>& it) {
    it.extends<Object>();
    it.abstract();
    it.staticProperty("width", &Screen::width);
    it.staticProperty("height", &Screen::height);
}
DORVO_CLASS(Screen);

}  // namespace dorvo
