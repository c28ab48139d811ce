/*
 * Keeps the mesh of a graphic up to date and tells whether a point hits it. Setters only mark;
 * rebuild or rebuildIfSeen later compares the mark, the rectangle and isOutdated, has buildMesh
 * fill the mesh and lets the modifiers change it. Layout is marked apart from the vertices,
 * through LayoutPass.
 */
#include "engine/ui/Graphic.h"

#include <algorithm>

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/MeshModifier.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/events/HitFilter.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {
namespace {

bool objects(const Ref<Component>& component, Vector2 point, const Camera* camera) {
    auto* filter = dynamic_cast<HitFilter*>(component.get());
    // Stays true when the filter fails before it answers, so a failure is no objection.
    bool isHit = true;
    if (filter) World::guard("hit filter", component.behind(), [&] { isHit = filter->isHit(point, camera); });
    return !isHit;
}

}  // namespace

Ref<Material> Graphic::material() const { return material_ ? material_ : defaultMaterial(); }
void Graphic::setMaterial(const Ref<Material>& material) {
    if (material == material_) return;
    material_ = material;
    markVerticesDirty();
}

void Graphic::setColor(Color color) {
    if (color == color_) return;
    color_ = finite(color, "color");
    markVerticesDirty();
}

Ref<Texture> Graphic::mainTexture() const { return Texture2D::white(); }

RectTransform& Graphic::rectTransform() const { return static_cast<RectTransform&>(transform()); }
// Looked up at the first call and remembered from then on, hence mutable.
CanvasRenderer& Graphic::canvasRenderer() const {
    if (!canvasRenderer_) canvasRenderer_ = sceneObject().add<CanvasRenderer>();  // answers the one that is there
    return *canvasRenderer_;
}
Canvas* Graphic::canvas() const { return sceneObject().getAbove<Canvas>(); }

bool Graphic::isHit(Vector2 point, const Camera* camera) const {
    if (!rectTransform().contains(point, camera)) return false;
    bool standsApart = false;  // drawn in an order of its own, it isn't clipped by what is above
    // A filter may destroy what is walked over, so the reference is asked again before the step to
    // the parent, and the components are copied.
    for (Ref<Transform> at(&transform()); at && !standsApart; at = at ? at->parent() : nullptr)
        for (const Ref<Component>& component : std::vector(at->sceneObject().components())) {
            if (!component || !component->isRunning()) continue;
            if (objects(component, point, camera)) return false;
            auto* canvas = dynamic_cast<Canvas*>(component.get());
            // Ends the walk only after this object's last component: filters beside the overriding
            // canvas still have their say, those further up don't.
            standsApart |= canvas && canvas->overridesSorting();
        }
    return true;
}

// The flag is set before the listeners run. They are copied, since one may add or remove
// listeners.
void Graphic::markVerticesDirty() {
    verticesDirty_ = true;
    for (const Callback<void()>& listener : std::vector(dirtyListeners_)) listener();
}
void Graphic::markLayoutDirty() {
    if (isRunning()) LayoutPass::mark(transform());
}
void Graphic::markAllDirty() {
    markLayoutDirty();
    markVerticesDirty();
}

// Doesn't ask isRunning as markLayoutDirty does: a graphic that goes away changes the layout as
// well.
void Graphic::onEnabled() { LayoutPass::mark(transform()); }
void Graphic::onDisabled() { LayoutPass::mark(transform()); }

void Graphic::listenToDirtyVertices(const Callback<void()>& listener) {
    if (isDestroyed()) return;
    // One that is already in the list isn't added again, so it hears each marking once.
    if (std::find(dirtyListeners_.begin(), dirtyListeners_.end(), listener) == dirtyListeners_.end())
        dirtyListeners_.push_back(listener);
}
void Graphic::stopListeningToDirtyVertices(const Callback<void()>& listener) { std::erase(dirtyListeners_, listener); }

bool Graphic::rebuild() {
    Rect rect = rectTransform().rect();
    // Goes through the marking, so that listeners hear of a new rectangle too.
    if (rect != builtRect_) markVerticesDirty();
    // The flag is cleared before the mesh is built: a marking made meanwhile survives until the
    // next rebuild. isOutdated is only asked when nothing was marked.
    if (!std::exchange(verticesDirty_, false) && !isOutdated()) return false;
    builtRect_ = rect;
    mesh_.clear();
    buildMesh(mesh_);
    // Modifiers work in the order of the components, each on what the one before it left.
    for (const Ref<Component>& component : std::vector(sceneObject().components()))
        if (auto* modifier = dynamic_cast<MeshModifier*>(component.get()))
            if (component->isRunning()) modifier->modifyMesh(mesh_);
    mesh_.changed();
    return true;
}

bool Graphic::rebuildIfSeen(const RectMask* mask) {
    // The same tests as in rebuild, made first so that an unchanged graphic doesn't have its masks
    // searched.
    if (!verticesDirty_ && rectTransform().rect() == builtRect_ && !isOutdated()) return false;
    if (!isHiddenBy(mask)) return rebuild();
    // Keeps the graphic due, even if only its rectangle had changed, so later calls ask the masks
    // again until it is seen. Set directly, since listeners need not hear of it.
    verticesDirty_ = true;
    // An empty mesh isn't reported as changed again in each frame that it stays hidden.
    if (!mesh_.vertices.empty()) mesh_.clear(), mesh_.changed();
    return false;
}

bool Graphic::isHiddenBy(const RectMask* mask) const {
    // Without a reach nothing is known about where the mesh ends, so it counts as visible.
    std::optional<Rect> area = mask ? reach() : std::nullopt;
    for (; area && mask; mask = mask->above())
        if (mask->hides(*area, transform())) return true;
    return false;
}

void Graphic::buildMesh(VertexList& mesh) { mesh.addRect(rectTransform().rect(), color_); }

void Graphic::describe(ClassOf<Graphic>& it) {
    it.extends<Component>();
    it.needs<RectTransform>();
    it.needs<CanvasRenderer>();
    it.field("color", &Graphic::color, &Graphic::setColor);
    // Reads the member and not material(), so that none stays none and the default isn't taken for
    // its own.
    it.field("material", +[](Graphic& self) { return self.material_; }, &Graphic::setMaterial);
    it.field("raycastTarget", &Graphic::isHitTarget, &Graphic::setHitTarget);
    it.property("defaultMaterial", &Graphic::defaultMaterial);
    it.property("mainTexture", &Graphic::mainTexture);
    it.property("canvas", +[](Graphic& self) { return Ref<Canvas>(self.canvas()); });
    it.property("canvasRenderer", +[](Graphic& self) { return Ref<CanvasRenderer>(&self.canvasRenderer()); });
    it.property("rectTransform", +[](Graphic& self) { return Ref<RectTransform>(&self.rectTransform()); });
    it.operation("SetVerticesDirty", &Graphic::markVerticesDirty);
    it.operation("SetLayoutDirty", &Graphic::markLayoutDirty);
    it.operation("SetAllDirty", &Graphic::markAllDirty);
    it.operation("SetNativeSize", &Graphic::setNativeSize);
}

void MaskableGraphic::setMaskable(bool maskable) {
    // The mesh doesn't depend on this, so no vertices are marked.
    maskable_ = maskable;
    World::noteChange();
}

void MaskableGraphic::describe(ClassOf<MaskableGraphic>& it) {
    it.extends<Graphic>();
    it.field("maskable", &MaskableGraphic::isMaskable, &MaskableGraphic::setMaskable);
}
DORVO_CLASS(Graphic);
DORVO_CLASS(MaskableGraphic);

}  // namespace dorvo
