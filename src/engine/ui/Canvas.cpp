/*
 * Decides what is drawn on canvases, in which order and at what size. `gathered` walks the scene
 * tree and keeps the result until `World::changes` moves on; `shown`, `touchable`, `groundOf` and
 * `fitAll` read from it. In the walk each object inherits its place from its parent: canvases set
 * the camera and the order, masks what cuts it off, and a ground is a layer shared by neighbours
 * in that order. Setters that alter the order therefore call `World::noteChange`. `fit` sizes a
 * topmost canvas to the screen or its camera's view.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/gtc/quaternion.hpp>
#include <unordered_map>

#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/Renderer.h"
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

std::int32_t idOf(const Ref<Transform>& transform) { return transform ? transform->sceneObject().instanceId() : 0; }

}  // namespace

// `order` is the number it is lifted to, `within` the one in force where it stood: out of a canvas
// of 3 and lifted to 100, it gets the rank {100, 3}.
struct Canvas::Lifted {
    std::int32_t object, parent;  // by their ids, since nobody holds them
    std::int32_t order, within;
};

/// What a walk over the tree finds.
struct Canvas::Gathering {
    std::vector<Canvas*> roots;
    std::vector<Shown> shown, touchable;  // the second only while something is lifted
    // A deque, because `shown`, `standing` and each `Place` point at its elements, which adding
    // more must not move.
    std::deque<Ground> grounds;           // in the order of the tree
    std::unordered_map<const Renderer*, const Ground*> standing;

    struct Place {
        Ground now;
        const Ground* ground = nullptr;
        const RectMask* mask = nullptr;
        bool isSeen = false;
    };

    // `place` is a copy, so that what an object changes holds for itself and its children but not
    // for its siblings. An object that is inactive or dying drops out with everything below it.
    void visit(const SceneObject& object, Place place, bool isApart = false) {
        if (!object.isActiveInHierarchy() || object.isDying()) return;
        if (const Lifted* lifted = find(object))
            place.now.rank = {lifted->order, lifted->within}, place.now.isLifted = isApart = true;
        const RectMask* ownMask = nullptr;
        bool separatesChildren = false;
        // Canvases and masks are looked for in a first pass, since they count for graphics that
        // come before them among the components.
        for (const Ref<Component>& component : object.components()) {
            if (!component->isRunning()) continue;
            const ClassInfo& info = component->classInfo();
            if (info.isA(classOf<Canvas>())) {
                auto* canvas = static_cast<Canvas*>(component.behind());
                isApart |= enter(canvas, place);
                separatesChildren |= canvas->separatesChildren;
            } else if (info.isA(classOf<RectMask>())) {
                ownMask = static_cast<const RectMask*>(component.behind());
            }
        }
        // Only now, because `enter` may clear the mask: one on the same object as the canvas
        // counts, whichever of the two comes first.
        if (ownMask) place.mask = ownMask;
        if (isApart) place.ground = &grounds.emplace_back(place.now);
        for (const Ref<Component>& component : object.components())
            if (place.isSeen && component->isRunning()) add(component, place);
        const Transform& transform = object.transform();
        for (int i = 0; i < transform.childCount(); ++i) {
            const std::size_t known = grounds.size();
            visit(transform.child(i)->sceneObject(), place, separatesChildren);
            // What follows a canvas of the same number is drawn in front of that, and so lies on it.
            if (std::any_of(grounds.begin() + known, grounds.end(),
                            [&](auto& one) { return one.rank == place.now.rank; }))
                place.ground = &grounds.emplace_back(place.now);
        }
    }

    /// Whether it has a place of its own.
    bool enter(Canvas* canvas, Place& place) {
        Ground& now = place.now;
        // A topmost canvas always sets the order, a nested one only if it overrides. Inside
        // something lifted to 100, such a canvas of 5 leaves the rank's first number at 100 and
        // sets the second to 5, so that it stays with what was lifted. Masks from further up end
        // here.
        const bool isApart = !now.canvas || canvas->overridesSorting_;
        if (isApart) {
            now.order = (now.isLifted ? now.rank.within : now.rank.order) = canvas->sortingOrder_;
            place.mask = nullptr;
        }
        if (now.canvas) return isApart;
        roots.push_back(canvas);
        now.canvas = canvas;
        now.camera = canvas->camera().get();
        // A camera that was destroyed still counts as set: its page doesn't come forward onto the screen.
        bool needsCamera = canvas->mode_ == Mode::world || (canvas->mode_ == Mode::camera && canvas->camera_.behind());
        place.isSeen = !needsCamera || (now.camera && now.camera->isRunning());
        return true;
    }

    void add(const Ref<Component>& component, const Place& place) {
        const ClassInfo& info = component->classInfo();
        if (info.isA(classOf<Renderer>())) standing[static_cast<Renderer*>(component.behind())] = place.ground;
        if (!info.isA(classOf<Graphic>())) return;
        auto* graphic = static_cast<Graphic*>(component.behind());
        auto* maskable = dynamic_cast<MaskableGraphic*>(graphic);
        shown.push_back({graphic, maskable && maskable->isMaskable() ? place.mask : nullptr, place.ground});
    }

    // The parent must match too: an object that has since been moved elsewhere no longer counts as
    // lifted, though its entry stays.
    static const Lifted* find(const SceneObject& object) {
        for (const Lifted& one : lifted_)
            if (one.object == object.instanceId() && one.parent == idOf(object.transform().parent())) return &one;
        return nullptr;
    }

    /// Back to front by their ranks or orders, the cameras first.
    template <class Key>
    static auto isBehind(Key key) {
        // What has a camera lies behind what has none, a lower depth behind a higher; the key
        // settles the rest.
        return [key](const Ground* a, const Ground* b) {
            if (a->camera != b->camera) {
                if (!a->camera || !b->camera) return b->camera == nullptr;
                if (a->camera->depth() != b->camera->depth()) return a->camera->depth() < b->camera->depth();
            }
            return a->*key < b->*key;
        };
    }

    void sort() {
        // Drawing goes by rank, touching by the canvases' own orders, as if nothing were lifted.
        // The sorts are stable, so that equals keep the order of the tree, the later in front.
        if (!lifted_.empty()) std::ranges::stable_sort(touchable = shown, isBehind(&Ground::order), &Shown::ground);
        std::ranges::stable_sort(shown, isBehind(&Ground::rank), &Shown::ground);
        std::vector<Ground*> pile;
        for (Ground& ground : grounds)
            if (ground.canvas && ground.canvas->mode_ != Mode::world) pile.push_back(&ground);
        std::ranges::stable_sort(pile, isBehind(&Ground::rank));
        // Sheets count from 1 at the back; canvases in the world get none.
        for (std::size_t i = 0; i < pile.size(); ++i) pile[i]->sheet = std::int32_t(i + 1);
    }
};

constinit std::vector<Canvas::Lifted> Canvas::lifted_;

const Canvas::Gathering& Canvas::gathered() {
    static Gathering now;
    // Differs from the count, even at 0 where it wraps round, so that the first call gathers.
    static std::uint32_t asOf = World::changes() - 1;
    if (asOf == World::changes()) return now;
    asOf = World::changes();
    // Pointers into the earlier result end here, so callers must not keep them over a change of
    // the world.
    now = {};
    for (const Ref<SceneObject>& root : World::roots()) now.visit(*root, {});
    now.sort();
    return now;
}

const std::vector<Canvas::Shown>& Canvas::shown() { return gathered().shown; }
const std::vector<Canvas::Shown>& Canvas::touchable() {
    return lifted_.empty() ? gathered().shown : gathered().touchable;
}

Canvas::Ground Canvas::groundOf(const Renderer& renderer, const Camera& camera) {
    const Gathering& now = gathered();
    const auto found = now.standing.find(&renderer);
    return found != now.standing.end() && found->second->camera == &camera ? *found->second : Ground();
}

void Canvas::lift(const SceneObject& object, const Ref<Transform>& parent, std::int32_t order) {
    putDown(object);
    const Canvas* own = object.getAbove<Canvas>();
    // Done before the object is moved: climbs to the canvas whose number is in force where it
    // stands now, the nearest that overrides or the topmost.
    while (own && !own->overridesSorting_ && !own->isRoot())
        own = own->transform().parent()->sceneObject().getAbove<Canvas>();
    lifted_.push_back({object.instanceId(), idOf(parent), order, own ? own->sortingOrder_ : 0});
    World::noteChange();
    object.transform().setParent(parent, true);
}
void Canvas::putDown(const SceneObject& object) {
    if (std::erase_if(lifted_, [&](const Lifted& one) { return one.object == object.instanceId(); }))
        World::noteChange();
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
    if (root.mode_ == Mode::screen) return nullptr;
    // Only a world canvas falls back on the main camera; in camera mode without one, `fit` uses
    // the screen.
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
    // Goes over a copy, since fitting may change the world and a new gathering would replace the
    // list. Setting `isDrawn_` frees those that waited because they override their sorting.
    for (Canvas* canvas : std::vector(gathered().roots)) canvas->isDrawn_ = true, canvas->fit();
}

/// The rectangle of a topmost canvas follows the screen; in the world it keeps what it has. One that overrides its
/// sorting is made for a place on another, and copies are topmost until they are put there: it waits for the drawing.
void Canvas::fit() {
    if (!isRunning() || mode_ == Mode::world || (overridesSorting_ && !isDrawn_) || !isRoot()) return;
    Ref<RectTransform> rect = sceneObject().rectTransform();
    float width = float(Screen::width()), height = float(Screen::height());
    // On a screen of 1920 by 1080 with factor 2 the canvas lies at (960, 540), is 960 by 540 units
    // large and has scale 2.
    Vector3 position(width / 2, height / 2, 0), scale(scaleFactor_, scaleFactor_, 1);
    Quaternion rotation(1, 0, 0, 0);
    if (Ref<Camera> camera = this->camera()) {
        Rect pixels = camera->pixelRect();
        width = pixels.width, height = pixels.height;
        position = camera->viewportToWorld({0.5f, 0.5f, planeDistance_});
        // The height of the view at the plane, in units of the world. With 90 degrees at distance
        // 100 it is 200; for 1000 pixels and factor 2 the scale is then 0.4 and the height 500
        // units, which fill those 200.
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
    // One unit a pixel from the lower left corner, the space in which `fit` places a canvas
    // without a camera.
    return glm::ortho(0.0f, float(Screen::width()), 0.0f, float(Screen::height()), -screenDepth, screenDepth);
}

void Canvas::describe(ClassOf<Canvas>& it) {
    it.extends<Component>();
    it.needs<RectTransform>();
    it.field("renderMode", &Canvas::mode, &Canvas::setMode);
    // Gives the camera as it was set, not `camera()`, which answers for the topmost canvas and may
    // fall back on the main one.
    it.field("worldCamera", +[](Canvas& self) { return self.camera_; }, &Canvas::setCamera);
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
