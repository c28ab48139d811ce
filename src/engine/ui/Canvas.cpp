#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>
#include <tuple>

#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectMask.h"

namespace dorvo {
namespace {

/// How far a canvas that no camera sees reaches before and behind its plane. What is further away isn't drawn.
constexpr float screenDepth = 1000;

/// Walks the tree and notes every graphic with what it stands under.
struct Gathering {
    struct Place {
        Canvas* canvas = nullptr;   // the nearest
        Canvas* ground = nullptr;   // the nearest with a sorting order of its own
        const RectMask* mask = nullptr;
    };
    struct Found {
        Canvas::Shown shown;
        std::tuple<float, std::int32_t> order;
    };
    std::vector<Found> all;

    static std::tuple<float, std::int32_t> orderOf(const Canvas& ground) {
        Ref<Camera> camera = ground.camera();
        return {camera ? camera->depth() : std::numeric_limits<float>::infinity(), ground.sortingOrder()};
    }

    void visit(const SceneObject& object, Place place) {
        if (!object.isActiveInHierarchy() || object.isDying()) return;
        for (const Ref<Component>& component : object.components()) {
            const ClassInfo& info = component->classInfo();
            if (!component->isRunning()) continue;
            if (info.isA(classOf<Canvas>())) {
                auto* canvas = static_cast<Canvas*>(component.behind());
                if (!place.canvas || canvas->overridesSorting()) place.ground = canvas, place.mask = nullptr;
                place.canvas = canvas;
            } else if (info.isA(classOf<RectMask>())) {
                place.mask = static_cast<const RectMask*>(component.behind());
            }
        }
        if (place.canvas)
            for (const Ref<Component>& component : object.components()) {
                if (!component->isRunning() || !component->classInfo().isA(classOf<Graphic>())) continue;
                auto* graphic = static_cast<Graphic*>(component.behind());
                auto* maskable = dynamic_cast<MaskableGraphic*>(graphic);
                const RectMask* mask = maskable && maskable->isMaskable() ? place.mask : nullptr;
                all.push_back({{graphic, place.canvas, mask}, orderOf(*place.ground)});
            }
        const Transform& transform = object.transform();
        for (int i = 0; i < transform.childCount(); ++i) visit(transform.child(i)->sceneObject(), place);
    }
};

}  // namespace

const std::vector<Canvas::Shown>& Canvas::shown() {
    static std::vector<Shown> shown;
    static std::uint32_t asOf = World::changes() - 1;
    if (asOf != World::changes()) {
        asOf = World::changes();
        Gathering gathering;
        for (const Ref<SceneObject>& root : World::roots()) gathering.visit(*root, {});
        std::stable_sort(gathering.all.begin(), gathering.all.end(), [](auto& a, auto& b) { return a.order < b.order; });
        shown.clear();
        for (const Gathering::Found& found : gathering.all) shown.push_back(found.shown);
    }
    return shown;
}

const Canvas& Canvas::root() const {
    const Canvas* root = this;
    if (!isDestroyed())
        for (Ref<Transform> above = transform().parent(); above; above = above->parent())
            if (auto* canvas = above->sceneObject().get<Canvas>()) root = canvas;
    return *root;
}

Ref<Camera> Canvas::camera() const {
    const Canvas& root = this->root();
    return root.mode_ == Mode::screen ? nullptr : root.camera_;
}
void Canvas::setMode(Mode mode) {
    mode_ = mode;
    World::noteChange();
    fit();
}
void Canvas::setCamera(const Ref<Camera>& camera) {
    camera_ = camera;
    World::noteChange();
    fit();
}
void Canvas::setPlaneDistance(float distance) {
    planeDistance_ = distance;
    fit();
}
void Canvas::setScaleFactor(float factor) {
    scaleFactor_ = factor > 0 ? factor : 1;
    fit();
}

std::int32_t Canvas::sortingOrder() const { return sortingOrder_; }
void Canvas::setSortingOrder(std::int32_t order) {
    sortingOrder_ = order;
    World::noteChange();
}
void Canvas::setOverridesSorting(bool overrides) {
    overridesSorting_ = overrides;
    World::noteChange();
}

void Canvas::fitAll() {
    for (const Ref<SceneObject>& root : World::roots())
        for (const Ref<Canvas>& canvas : root->getBelow<Canvas>()) canvas->fit();
}

/// The rectangle of a topmost canvas follows the screen; in the world it keeps what it has.
void Canvas::fit() {
    if (!isRunning() || mode_ == Mode::world || !isRoot()) return;
    Ref<RectTransform> rect = sceneObject().rectTransform();
    float width = float(Screen::width()), height = float(Screen::height());
    Vector3 position(width / 2, height / 2, 0);
    float scale = scaleFactor_;
    if (Ref<Camera> camera = this->camera()) {
        Rect pixels = camera->pixelRect();
        width = pixels.width, height = pixels.height;
        position = camera->viewportToWorld({0.5f, 0.5f, planeDistance_});
        float seen = camera->orthographic ? camera->orthographicSize * 2
                                          : 2 * planeDistance_ * std::tan(glm::radians(camera->fieldOfView) / 2);
        scale *= height > 0 ? seen / height : 1;
        if (rect->rotation() != camera->transform().rotation()) rect->setRotation(camera->transform().rotation());
    }
    Vector2 size = Vector2(width, height) / scaleFactor_;
    if (rect->sizeDelta() == size && rect->position() == position && rect->localScale() == Vector3(scale)) return;
    rect->setAnchorMin(Vector2(0));
    rect->setAnchorMax(Vector2(0));
    rect->setPivot(Vector2(0.5f));
    rect->setSizeDelta(size);
    rect->setLocalScale(Vector3(scale));
    rect->setPosition(position);
}

Matrix Canvas::screenProjection() {
    return glm::ortho(0.0f, float(Screen::width()), 0.0f, float(Screen::height()), -screenDepth, screenDepth);
}

void Canvas::describe(ClassOf<Canvas>& it) {
    it.extends<Component>();
    it.needs<RectTransform>();
    it.field("renderMode", &Canvas::mode, &Canvas::setMode);
    it.field("worldCamera", +[](Canvas& self) { return self.camera_; }, &Canvas::setCamera);
    it.field("planeDistance", &Canvas::planeDistance, &Canvas::setPlaneDistance);
    it.field("sortingOrder", &Canvas::sortingOrder, &Canvas::setSortingOrder);
    it.field("overrideSorting", &Canvas::overridesSorting, &Canvas::setOverridesSorting);
    it.field("pixelPerfect", &Canvas::pixelPerfect_);
    it.field("overridePixelPerfect", &Canvas::overridePixelPerfect_);
    it.property("scaleFactor", &Canvas::scaleFactor, &Canvas::setScaleFactor);
    it.property("isRootCanvas", &Canvas::isRoot);
}

}  // namespace dorvo
