#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/World.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectMask.h"

namespace dorvo {
namespace {

/// How far a canvas that no camera sees reaches before and behind its plane, in design units. What is further away
/// isn't drawn.
constexpr float screenDepth = 1000;

}  // namespace

/// What a walk over the tree finds.
struct Canvas::Gathering {
    std::vector<Canvas*> roots;
    std::vector<Shown> shown;

    struct Place {
        Canvas* canvas = nullptr;  // the topmost
        const RectMask* mask = nullptr;
        Camera* camera = nullptr;
        std::int32_t order = 0;
        bool isSeen = false;
    };

    void visit(const SceneObject& object, Place place) {
        if (!object.isActiveInHierarchy() || object.isDying()) return;
        const RectMask* ownMask = nullptr;
        for (const Ref<Component>& component : object.components()) {
            if (!component->isRunning()) continue;
            const ClassInfo& info = component->classInfo();
            if (info.isA(classOf<Canvas>()))
                enter(static_cast<Canvas*>(component.behind()), place);
            else if (info.isA(classOf<RectMask>()))
                ownMask = static_cast<const RectMask*>(component.behind());
        }
        if (ownMask) place.mask = ownMask;
        for (const Ref<Component>& component : object.components()) {
            if (!place.isSeen || !component->isRunning() || !component->classInfo().isA(classOf<Graphic>())) continue;
            auto* graphic = static_cast<Graphic*>(component.behind());
            auto* maskable = dynamic_cast<MaskableGraphic*>(graphic);
            const RectMask* mask = maskable && maskable->isMaskable() ? place.mask : nullptr;
            shown.push_back({graphic, place.canvas, mask, place.camera, place.order});
        }
        const Transform& transform = object.transform();
        for (int i = 0; i < transform.childCount(); ++i) visit(transform.child(i)->sceneObject(), place);
    }

    void enter(Canvas* canvas, Place& place) {
        if (!place.canvas || canvas->overridesSorting_) place.order = canvas->sortingOrder_, place.mask = nullptr;
        if (place.canvas) return;
        roots.push_back(canvas);
        place.canvas = canvas;
        place.camera = canvas->camera().get();
        // A camera that was destroyed still counts as set: its page doesn't come forward onto the screen.
        bool needsCamera = canvas->mode_ == Mode::world || (canvas->mode_ == Mode::camera && canvas->camera_.behind());
        place.isSeen = !needsCamera || (place.camera && place.camera->isRunning());
    }
};

const Canvas::Gathering& Canvas::gathered() {
    static Gathering now;
    static std::uint32_t asOf = World::changes() - 1;
    if (asOf == World::changes()) return now;
    asOf = World::changes();
    now = {};
    for (const Ref<SceneObject>& root : World::roots()) now.visit(*root, {});
    std::stable_sort(now.shown.begin(), now.shown.end(), [](const Shown& a, const Shown& b) {
        if (a.camera != b.camera) {
            if (!a.camera || !b.camera) return b.camera == nullptr;
            if (a.camera->depth() != b.camera->depth()) return a.camera->depth() < b.camera->depth();
        }
        return a.order < b.order;
    });
    return now;
}

const std::vector<Canvas::Shown>& Canvas::shown() { return gathered().shown; }

const Canvas& Canvas::root() const {
    const Canvas* root = this;
    if (!isDestroyed())
        for (Ref<Transform> above = transform().parent(); above; above = above->parent())
            if (auto* canvas = above->sceneObject().get<Canvas>()) root = canvas;
    return *root;
}

Ref<Camera> Canvas::camera() const {
    const Canvas& root = this->root();
    if (root.mode_ == Mode::screen) return nullptr;
    return root.mode_ == Mode::world && !root.camera_ ? Camera::main() : root.camera_;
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
    planeDistance_ = finite(distance, "planeDistance");
    fit();
}
void Canvas::setScaleFactor(float factor) {
    factor = finite(factor, "scaleFactor") > 0 ? factor : 1;
    if (factor == scaleFactor_) return;
    scaleFactor_ = factor;
    fit();
    if (!owner()) return;
    // Texts are drawn as sharply as the screen can show them.
    for (const Ref<Graphic>& graphic : sceneObject().getBelow<Graphic>(true)) graphic->markVerticesDirty();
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
    for (Canvas* canvas : std::vector(gathered().roots)) canvas->fit();
}

/// The rectangle of a topmost canvas follows the screen; in the world it keeps what it has.
void Canvas::fit() {
    if (!isRunning() || mode_ == Mode::world || !isRoot()) return;
    Ref<RectTransform> rect = sceneObject().rectTransform();
    float width = float(Screen::width()), height = float(Screen::height());
    Vector3 position(width / 2, height / 2, 0), scale(scaleFactor_, scaleFactor_, 1);
    Quaternion rotation(1, 0, 0, 0);
    if (Ref<Camera> camera = this->camera()) {
        Rect pixels = camera->pixelRect();
        width = pixels.width, height = pixels.height;
        position = camera->viewportToWorld({0.5f, 0.5f, planeDistance_});
        float seen = camera->orthographic ? camera->orthographicSize * 2
                                          : 2 * planeDistance_ * std::tan(glm::radians(camera->fieldOfView) / 2);
        scale = Vector3(scaleFactor_ * (height > 0 ? seen / height : 1));
        rotation = camera->transform().rotation();
    }
    Vector2 size = Vector2(width, height) / scaleFactor_;
    // Placing it leaves tiny errors. Without regard for them everything on it would move in every frame.
    bool isPlaced = glm::distance(rect->position(), position) < 1e-3f * scale.x + 1e-6f * glm::length(position) &&
                    std::abs(glm::dot(rect->rotation(), rotation)) > 1 - 1e-6f;
    if (isPlaced && rect->sizeDelta() == size && rect->localScale() == scale) return;
    rect->fit(size, position, rotation, scale);
}

Matrix Canvas::screenProjection() {
    return glm::ortho(0.0f, float(Screen::width()), 0.0f, float(Screen::height()), -screenDepth, screenDepth);
}

void Canvas::describe(ClassOf<Canvas>& it) {
    it.extends<Component>();
    it.needs<RectTransform>();
    it.field("renderMode", &Canvas::mode, &Canvas::setMode);
    it.field(
        "worldCamera", +[](Canvas& self) { return self.camera_; }, &Canvas::setCamera);
    it.field("planeDistance", &Canvas::planeDistance, &Canvas::setPlaneDistance);
    it.field("sortingOrder", &Canvas::sortingOrder, &Canvas::setSortingOrder);
    it.field("overrideSorting", &Canvas::overridesSorting, &Canvas::setOverridesSorting);
    it.field("pixelPerfect", &Canvas::pixelPerfect);
    it.field("overridePixelPerfect", &Canvas::overridesPixelPerfect);
    it.property("scaleFactor", &Canvas::scaleFactor, &Canvas::setScaleFactor);
    it.property("isRootCanvas", &Canvas::isRoot);
}
DORVO_CLASS(Canvas);

}  // namespace dorvo
