/*
 * Turns what a camera sees, or the canvases that cover the screen, into draw steps in painting
 * order. The constructor settles which renderers are in view and calls the listeners beside them.
 * Later addSteps puts down the clearing and passes command lists, those renderers and the canvases
 * to a Gathering, which keeps a sorting key for each step it adds. Its sort comes last, since a
 * key depends on all the canvases that were added.
 */
#include "engine/drawing/frame/View.h"

#include <algorithm>

#include "engine/drawing/CameraHooks.h"
#include "engine/drawing/CommandList.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/Lightmaps.h"
#include "engine/drawing/renderers/SortingLayers.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectMask.h"

namespace dorvo {
namespace {

/// Where a mask lies on the target, to the pixel, less what the masks above it clip.
PixelRect clipOf(const RectMask* mask, const Camera* camera, PixelRect clip) {
    // Each turn cuts the clip down by one mask, from the innermost outward. Without a mask the
    // clip comes back as it was, and masks that don't overlap leave it empty. Without a camera the
    // corners count as screen pixels already.
    for (; mask; mask = mask->above()) {
        // The box starts inside out, so that the first corner sets all four sides.
        float left = 1e6f, bottom = 1e6f, right = -1e6f, top = -1e6f;
        for (Vector3 corner : static_cast<const RectTransform&>(mask->transform()).worldCorners()) {
            if (camera) corner = camera->worldToScreen(corner);
            left = std::min(left, corner.x), right = std::max(right, corner.x);
            bottom = std::min(bottom, corner.y), top = std::max(top, corner.y);
        }
        clip = clip.inside(pixelsBetween(left, bottom, right, top));
    }
    return clip;
}

bool leavesDepth(const Material& material) {
    return material.shader() && std::ranges::any_of(material.shader()->passes(), &Shader::Pass::depthWrite);
}

/// Adds the steps of one camera, or of none, to a list.
class Gathering {
public:
    // The list may hold steps already, and they stay where they are. Without a camera only
    // addCanvases may be called, as addRenderer needs one.
    Gathering(std::vector<Step>& steps, const Camera* camera, PixelRect view)
        : steps_(steps),
          camera_(camera),
          view_(view),
          toClip_(camera ? camera->worldToClip() : Canvas::screenProjection()),
          eye_(camera ? camera->transform().position() : Vector3(0)) {}

    void addCommands(const CommandList& list) {
        for (const CommandList::Command& command : list.commands())
            if (command.mesh && command.material)
                add(list, command.mesh->geometry(), command.toWorld, *command.material,
                    command.material->texture("_MainTex").get(), {.kind = Kind::solid, .layer = INT32_MIN});
    }

    void addRenderer(Renderer& renderer) {
        // Measured along the camera's forward direction, not straight to the eye, so things side
        // by side on a plane facing the camera count as equally far.
        float distance = glm::dot(renderer.transform().position() - eye_, camera_->transform().forward());
        // A distance that is no number compares with nothing, and the sort needs keys that do.
        if (!std::isfinite(distance)) distance = 0;
        const Canvas::Ground ground = Canvas::groundOf(renderer, *camera_);
        Canvas::Rank rank{renderer.sortingOrder()};
        // On lifted ground the canvas's order decides first and the renderer's own only within it:
        // order 3 on a canvas of order 10 ranks as 10, then 3.
        if (ground.isLifted) rank = {ground.rank.order, rank.order};
        for (const Renderer::Part& part : renderer.parts(*camera_)) {
            if (!part.material) continue;
            int queue = part.material->renderQueue();
            bool isSolid = queue <= Shader::lastSolidQueue;
            Order order{.kind = isSolid ? Kind::solid : Kind::seeThrough,
                        .layer = SortingLayers::rank(renderer.sortingLayer()),
                        .rank = rank,
                        .queue = queue,
                        .byDistance = isSolid ? distance : -distance};
            Matrix toWorld = part.inWorld ? Matrix(1) : renderer.transform().localToWorld();
            Step& step = add(renderer, *part.mesh, toWorld, *part.material, part.texture.get(), order);
            step.sheet = ground.sheet;
            DrawItem& item = step.item;
            if (ground.sheet && leavesDepth(*part.material))  // its target finds it flat, and as deep as its canvas
                item.depthScale = 0, item.depthShift = depthOf(*ground.canvas);
            item.alphaTexture = part.alphaTexture.get();
            item.lightmap = Lightmaps::at(renderer.lightmapIndex).get();
            item.lightmapScaleOffset = renderer.lightmapScaleOffset;
        }
    }

    void addCanvases() {
        // Neighbours often share a mask, so its clip is kept until another mask comes: for masks
        // A, A, B it is worked out twice. No mask goes with the whole view, which is how both
        // start.
        const RectMask* mask = nullptr;
        PixelRect clip = view_;
        int layer = SortingLayers::rank({});
        for (const Canvas::Shown& shown : Canvas::shown()) {
            Graphic& graphic = *shown.graphic;
            const Canvas::Ground& ground = *shown.ground;
            // A null camera here picks the canvases that have no camera.
            if (ground.camera != camera_ || graphic.mesh().indices.empty()) continue;
            if (camera_ && !camera_->sees(ground.canvas->sceneObject())) continue;
            Color tint = graphic.canvasRenderer().color();
            if (tint.a <= 0) continue;
            // The exchange has already put the new mask in place when clipOf reads it.
            if (std::exchange(mask, shown.mask) != shown.mask) clip = clipOf(mask, camera_, view_);
            Ref<Material> material = graphic.material();
            Ref<Texture> texture = graphic.mainTexture();
            if (clip.isEmpty() || !material || !texture) continue;
            Step& step = add(graphic, graphic.mesh(), graphic.transform().localToWorld(), *material, texture.get(),
                             {.kind = Kind::canvas, .layer = layer, .rank = ground.rank});
            step.sheet = ground.sheet;
            DrawItem& item = step.item;
            item.alphaTexture = graphic.alphaTexture().get();
            item.clip = clip;
            // The material's colour is in the tint already, so the two multiply: alphas of 0.5 and
            // 0.5 give 0.25.
            item.tint = {item.tint.r * tint.r, item.tint.g * tint.g, item.tint.b * tint.b, item.tint.a * tint.a};
            item.onTop = !camera_;
        }
    }

    void sort() {
        countCanvasesBelow();
        if (std::ranges::is_sorted(orders_)) return;
        std::ranges::sort(orders_);
        // The keys cover only the steps added here, at the end of the list. With one clearing and
        // four added steps, the first to move is at 1.
        std::size_t first = steps_.size() - orders_.size();
        std::vector<Step> unsorted(steps_.begin() + first, steps_.end());
        // The steps are read from a copy, because writing in place would overwrite some that are
        // still to be moved.
        for (std::size_t i = 0; i < orders_.size(); ++i) steps_[first + i] = unsorted[orders_[i].added];
    }

private:
    enum class Kind { solid, seeThrough, canvas };
    /// Solid things that came later would hide what one sees through in front of them. So they come first, whatever
    /// their sorting order. Only among the canvases it decides for them too.
    struct Order {
        // The fields compare in the order they are declared, so moving one changes what is drawn
        // first. The last, `added`, differs for each step and settles every tie.
        std::size_t canvasesBelow = 0;
        Kind kind;
        int layer;
        Canvas::Rank rank{};
        int queue = 0;
        float byDistance = 0;
        std::size_t added = 0;
        auto operator<=>(const Order&) const = default;
    };

    void countCanvasesBelow() {
        auto place = [](const Order& one) { return std::pair(one.layer, one.rank); };
        std::vector<std::pair<int, Canvas::Rank>> canvases;  // back to front, as they were added
        for (const Order& one : orders_)
            if (one.kind == Kind::canvas) canvases.push_back(place(one));
        // Counts the canvases strictly below. With canvases of orders 0, 0 and 5 in one layer, a
        // renderer of order 3 gets 2, as does the last canvas, and its kind then puts it before
        // that canvas. One of order 5 also goes before it, one of order 6 after it. The search
        // needs the canvases in ascending order.
        for (Order& one : orders_)
            one.canvasesBelow = std::ranges::lower_bound(canvases, place(one)) - canvases.begin();
    }

    /// How deep a canvas lies in the view.
    float depthOf(const Canvas& canvas) const {
        Vector4 place = toClip_ * Vector4(canvas.transform().position(), 1);
        // A canvas in front of the near plane or beyond the far one is held at that end of the
        // depth range.
        return std::clamp(place.z / place.w, -1.0f, 1.0f);
    }

    Step& add(const Object& owner, const VertexList& mesh, const Matrix& toWorld, const Material& material,
              const Texture* texture, Order order) {
        // Steps and keys grow together, one for one. The step points to its mesh and material, so
        // both must outlive it. The returned reference holds only until the next step is added,
        // which may move the list.
        steps_.push_back({{&mesh, &material, texture, nullptr, toClip_ * toWorld, toWorld, eye_, view_, view_,
                           material.color("_Color"), material.textureScaleOffset("_MainTex")},
                          {},
                          &owner});
        order.added = orders_.size();
        orders_.push_back(order);
        return steps_.back();
    }

    std::vector<Step>& steps_;
    std::vector<Order> orders_;  // of the steps that it has added
    const Camera* camera_;
    PixelRect view_;
    Matrix toClip_;
    Vector3 eye_;
};

}  // namespace

View::View(const Ref<Camera>& camera, const std::vector<Ref<Renderer>>& renderers) : camera_(camera) {
    Frustum frustum(camera->worldToClip());
    for (const Ref<Renderer>& renderer : renderers) {
        if (!renderer->isRunning() || !camera->sees(renderer->sceneObject())) continue;
        World::guard("drawing", renderer.get(), [&] {
            std::optional<BoundingSphere> bounds = renderer->bounds();
            // A renderer without bounds can't be tested, so it counts as seen.
            if (bounds && !frustum.touches(*bounds)) return;
            seen_.push_back(renderer);
            // Goes through a copy, since a listener may add or remove components.
            for (const Ref<Component>& component : std::vector(renderer->sceneObject().components()))
                if (auto* listener = dynamic_cast<WillRenderListener*>(component.get());
                    listener && component->isRunning())
                    World::guard("onWillRender", component.get(), [&] { listener->onWillRender(*camera); });
        });
    }
}

PixelRect View::rect() const {
    Rect pixels = camera_->pixelRect();
    return pixelsBetween(pixels.x, pixels.y, pixels.right(), pixels.top());
}

void View::addSteps(std::vector<Step>& steps) const {
    // The clearing goes in before the Gathering exists and has no key, so sorting can't move it
    // behind what is drawn.
    if (camera_->clear == Camera::Clear::depth)
        steps.push_back(Step::clearing(rect(), {}));
    else if (camera_->clear != Camera::Clear::nothing)
        steps.push_back(Step::clearing(rect(), camera_->background));
    Gathering gathering(steps, camera_.get(), rect());
    for (const Ref<CommandList>& list : camera_->commandLists())
        if (list) gathering.addCommands(*list);
    // Asked again, because a listener may have stopped a renderer since it was found.
    for (const Ref<Renderer>& renderer : seen_)
        if (renderer->isRunning()) World::guard("drawing", renderer.get(), [&] { gathering.addRenderer(*renderer); });
    gathering.addCanvases();
    gathering.sort();
}

void View::addScreenCanvases(std::vector<Step>& steps) {
    // Not sorted: these steps keep the order in which Canvas::shown gives them.
    Gathering(steps, nullptr, Screen::target().all()).addCanvases();
}

}  // namespace dorvo
