#include "engine/drawing/frame/View.h"

#include <algorithm>
#include <set>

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
    for (; mask; mask = mask->above()) {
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

/// Adds the steps of one camera, or of none, to a list.
class Gathering {
public:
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
        float distance = glm::dot(renderer.transform().position() - eye_, camera_->transform().forward());
        if (!std::isfinite(distance)) distance = 0;
        std::optional<Canvas::Ground> ground = Canvas::groundOf(renderer);
        if (ground && ground->camera != camera_) ground.reset();
        Canvas::Rank rank{renderer.sortingOrder()};
        if (ground && ground->isLifted) rank = {ground->first.order, rank.order};
        for (const Renderer::Part& part : renderer.parts(*camera_)) {
            if (!part.material) continue;
            int queue = part.material->renderQueue();
            bool isSolid = queue <= Shader::lastSolidQueue;
            Order order{.kind = isSolid ? Kind::solid : Kind::seeThrough,
                        .layer = SortingLayers::rank(renderer.sortingLayer()),
                        .rank = rank,
                        .queue = queue,
                        .byDistance = isSolid ? distance : -distance};
            if (ground) standing_.push_back({orders_.size(), *ground});
            Matrix toWorld = part.inWorld ? Matrix(1) : renderer.transform().localToWorld();
            DrawItem& item = add(renderer, *part.mesh, toWorld, *part.material, part.texture.get(), order);
            item.alphaTexture = part.alphaTexture.get();
            item.lightmap = Lightmaps::at(renderer.lightmapIndex).get();
            item.lightmapScaleOffset = renderer.lightmapScaleOffset;
        }
    }

    void addCanvases() {
        const RectMask* mask = nullptr;
        PixelRect clip = view_;
        for (const Canvas::Shown& shown : Canvas::shown()) {
            Graphic& graphic = *shown.graphic;
            if (shown.camera != camera_ || graphic.mesh().indices.empty()) continue;
            if (camera_ && !camera_->sees(shown.canvas->sceneObject())) continue;
            Color tint = graphic.canvasRenderer().color();
            if (tint.a <= 0) continue;
            if (std::exchange(mask, shown.mask) != shown.mask) clip = clipOf(mask, camera_, view_);
            Ref<Material> material = graphic.material();
            Ref<Texture> texture = graphic.mainTexture();
            if (clip.isEmpty() || !material || !texture) continue;
            DrawItem& item =
                add(graphic, graphic.mesh(), graphic.transform().localToWorld(), *material, texture.get(),
                    {.turn = Order::Turn::last, .kind = Kind::canvas, .layer = defaultLayer_, .rank = shown.rank});
            item.alphaTexture = graphic.alphaTexture().get();
            item.clip = clip;
            item.tint = {item.tint.r * tint.r, item.tint.g * tint.g, item.tint.b * tint.b, item.tint.a * tint.a};
            item.onTop = !camera_;
        }
    }

    void sort() {
        std::vector<Place> canvases;  // back to front
        for (const Order& one : orders_)
            if (one.kind == Kind::canvas) canvases.push_back(one.place());
        for (const Standing& one : standing_) canvases.push_back({defaultLayer_, one.ground.first});
        if (!standing_.empty()) std::ranges::sort(canvases);
        for (Order& one : orders_)
            one.canvasesBelow = std::ranges::lower_bound(canvases, one.place()) - canvases.begin();
        if (!standing_.empty()) forgetDepths(canvases);

        if (std::ranges::is_sorted(orders_)) return;
        std::ranges::sort(orders_);
        std::size_t first = steps_.size() - orders_.size();
        std::vector<Step> unsorted(steps_.begin() + first, steps_.end());
        for (std::size_t i = 0; i < orders_.size(); ++i) steps_[first + i] = unsorted[orders_[i].added];
    }

private:
    enum class Kind { solid, seeThrough, canvas };
    using Place = std::pair<int, Canvas::Rank>;  // the sorting layer first
    /// Solid things that came later would hide what one sees through in front of them. So they come first, whatever
    /// their sorting order. Only among the canvases it decides for them too.
    struct Order {
        std::size_t canvasesBelow = 0;
        enum class Turn { first, clearing, hidingAgain, last } turn = Turn::first;
        Kind kind;
        int layer;
        Canvas::Rank rank{};
        int queue = 0;
        float byDistance = 0;
        std::size_t added = 0;
        auto operator<=>(const Order&) const = default;
        Place place() const { return {layer, rank}; }
    };
    /// A part of a renderer that stands on a canvas.
    struct Standing {
        std::size_t added;
        Canvas::Ground ground;
    };

    /// What is solid hides nothing that lies in front of its canvas: before that the depths are cleared. What stands on
    /// a canvas further in front comes after it, and what isn't on any canvas goes on hiding what is behind it.
    void forgetDepths(const std::vector<Place>& canvases) {
        auto placeOf = [&](const Canvas::Rank& rank) -> std::size_t {
            return std::ranges::lower_bound(canvases, Place(defaultLayer_, rank)) - canvases.begin();
        };
        const std::size_t first = steps_.size() - orders_.size(), count = orders_.size();
        std::vector<std::size_t> hidesUntil(count, SIZE_MAX);
        std::set<std::size_t> clearings, solidGrounds;
        for (const Standing& one : standing_) {
            if (!leavesDepth(steps_[first + one.added])) continue;
            solidGrounds.insert(placeOf(one.ground.first));
            std::size_t end = std::max(placeOf(one.ground.end), orders_[one.added].canvasesBelow);
            hidesUntil[one.added] = end;
            if (end < canvases.size()) clearings.insert(end);
        }
        for (const Standing& one : standing_) {
            std::size_t ground = placeOf(one.ground.first);
            auto next = clearings.upper_bound(ground);
            if (next == clearings.begin()) continue;
            std::size_t clearing = *std::prev(next);
            Order& order = orders_[one.added];
            // What one sees through in front of something solid stays there.
            if (order.canvasesBelow == clearing || (order.canvasesBelow < clearing && solidGrounds.contains(ground)))
                order.canvasesBelow = clearing, order.turn = Order::Turn::last;
        }
        for (std::size_t clearing : clearings) {
            const Order now{.canvasesBelow = clearing, .turn = Order::Turn::clearing, .kind = Kind::solid};
            auto hideAgain = [&](Step step) {
                if (!leavesDepth(step)) return;
                step.onlyDepth = true;
                addStep(step, {.canvasesBelow = clearing, .turn = Order::Turn::hidingAgain, .kind = Kind::solid});
            };
            addStep(Step::clearing(view_, {}), now);
            for (std::size_t i = firstSinceClearing(first); i < first; ++i) hideAgain(steps_[i]);
            for (std::size_t i = 0; i < count; ++i)
                if (orders_[i] < now && hidesUntil[i] > clearing) hideAgain(steps_[first + i]);
        }
    }

    static bool leavesDepth(const Step& step) {
        const Material* material = step.item.material;
        return material && material->shader() &&
               std::ranges::any_of(material->shader()->passes(), &Shader::Pass::depthWrite);
    }
    /// Of what earlier cameras have drawn, whose depths still hold.
    std::size_t firstSinceClearing(std::size_t end) const {
        while (end > 0 && (steps_[end - 1].item.mesh || !steps_[end - 1].item.view.covers(view_))) --end;
        return end;
    }

    DrawItem& add(const Object& owner, const VertexList& mesh, const Matrix& toWorld, const Material& material,
                  const Texture* texture, Order order) {
        addStep({{&mesh, &material, texture, nullptr, toClip_ * toWorld, toWorld, eye_, view_, view_,
                  material.color("_Color"), material.textureScaleOffset("_MainTex")},
                 {},
                 &owner},
                order);
        return steps_.back().item;
    }
    void addStep(const Step& step, Order order) {
        steps_.push_back(step);
        order.added = orders_.size();
        orders_.push_back(order);
    }

    std::vector<Step>& steps_;
    std::vector<Order> orders_;  // of the steps that it has added
    std::vector<Standing> standing_;
    const int defaultLayer_ = SortingLayers::rank({});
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
            if (bounds && !frustum.touches(*bounds)) return;
            seen_.push_back(renderer);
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
    if (camera_->clear == Camera::Clear::depth)
        steps.push_back(Step::clearing(rect(), {}));
    else if (camera_->clear != Camera::Clear::nothing)
        steps.push_back(Step::clearing(rect(), camera_->background));
    Gathering gathering(steps, camera_.get(), rect());
    for (const Ref<CommandList>& list : camera_->commandLists())
        if (list) gathering.addCommands(*list);
    for (const Ref<Renderer>& renderer : seen_)
        if (renderer->isRunning()) World::guard("drawing", renderer.get(), [&] { gathering.addRenderer(*renderer); });
    gathering.addCanvases();
    gathering.sort();
}

void View::addScreenCanvases(std::vector<Step>& steps) {
    Gathering(steps, nullptr, Screen::target().all()).addCanvases();
}

}  // namespace dorvo
