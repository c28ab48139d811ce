/*
 * Keeps what all renderers share: materials by slot, sorting settings and the list of running
 * renderers. Subclasses build their parts from these, with partsOf pairing a mesh's pieces with
 * the slots. Changes to sorting are reported to World, whose change count also decides when the
 * list in all is gathered again.
 */
#include "engine/drawing/renderers/Renderer.h"

#include "engine/drawing/Mesh.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"

namespace dorvo {

void Renderer::setSharedMaterial(const Ref<Material>& material) {
    // An empty list has no front to assign to; other slots keep their materials.
    if (materials_.empty()) materials_.resize(1);
    materials_.front() = material;
}

Ref<Material> Renderer::material() {
    // The copy is reused only while it is still in the first slot. Once another material is set
    // there, the next call copies that one instead.
    if (own_ && sharedMaterial() == own_) return own_;
    if (!sharedMaterial()) return nullptr;
    own_ = dorvo::create<Material>(*sharedMaterial());
    setSharedMaterial(own_);
    return own_;
}

void Renderer::setSortingLayer(const std::string& name) {
    sortingLayer_ = name;
    World::noteChange();
}
void Renderer::setSortingOrder(std::int32_t order) {
    sortingOrder_ = order;
    World::noteChange();
}

std::vector<Renderer::Part> Renderer::partsOf(const Mesh& mesh) const {
    std::vector<Part> parts;
    // The shorter list decides: three sub-meshes with two materials give at most two parts, and an
    // empty slot gives none.
    for (std::size_t slot = 0; slot < std::min(materials_.size(), mesh.subMeshes().size()); ++slot)
        if (const Ref<Material>& material = materials_[slot])
            parts.push_back({&mesh.piece(slot), material, material->texture("_MainTex")});
    return parts;
}

std::vector<Ref<Renderer>> Renderer::all() {
    static std::vector<Renderer*> renderers;
    // One less than the current count, so that the first call finds a difference and gathers the
    // list.
    static std::uint32_t asOf = World::changes() - 1;
    if (asOf != World::changes()) {
        asOf = World::changes();
        // These are plain pointers that keep nothing alive, so the count must change whenever a
        // renderer starts, stops or goes away.
        renderers.clear();
        for (const Ref<SceneObject>& root : World::roots())
            for (const Ref<Renderer>& renderer : root->getBelow<Renderer>())
                if (renderer->isRunning()) renderers.push_back(renderer.get());
    }
    return {renderers.begin(), renderers.end()};
}

void Renderer::describe(ClassOf<Renderer>& it) {
    it.extends<Component>();
    it.field("sharedMaterials", &Renderer::sharedMaterials, &Renderer::setSharedMaterials);
    it.property("sharedMaterial", &Renderer::sharedMaterial, &Renderer::setSharedMaterial);
    // Reading after setting gives a copy of the material that was set, since the getter goes
    // through material().
    it.property("material", &Renderer::material, &Renderer::setSharedMaterial);
    it.field("sortingLayerName", &Renderer::sortingLayer, &Renderer::setSortingLayer);
    it.field("sortingOrder", &Renderer::sortingOrder, &Renderer::setSortingOrder);
    it.field("lightmapIndex", &Renderer::lightmapIndex);
    it.field("lightmapScaleOffset", &Renderer::lightmapScaleOffset);
}
DORVO_CLASS(Renderer);

}  // namespace dorvo
