/*
 * Dyes a body and puts decals on it by setting numbered properties on the materials of its skins.
 * `initMaterial` collects these materials, and until it has found some the setters do nothing.
 * Decals take a longer way: the three slots are kept in `decals_`, drawn together into `DecalRT`,
 * and that one texture is given to the materials. `onStart` makes the texture, so decals need both
 * steps. A copy gets a texture and materials of its own.
 */
#include "scene/roles/TextureDiyManager.h"

#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/renderers/Renderer.h"
#include "scene/roles/TextureDiyMerger.h"

namespace dorvo {

void TextureDiyManager::onStart() {
    // A copied character has been here already through `onCopied`; a second texture would replace
    // the one its materials show.
    if (DecalRT) return;
    using Format = RenderTexture::Format;
    const Format format = RenderTexture::supports(Format::rgb565) ? Format::rgb565 : Format::standard;
    DecalRT = dorvo::create<RenderTexture>(128, 128, 0, format);
    DecalRT->setWrap(Texture::Wrap::repeat);
}

void TextureDiyManager::initMaterial() {
    if (skinName.empty()) return;
    // Collected once, and not while nothing is found, so an empty list never counts as done.
    if (const std::vector<Ref<Renderer>> found = skins(); !material && !found.empty()) {
        material.emplace();  // a character that isn't dressed yet can ask again
        for (const Ref<Renderer>& skin : found) material->push_back(skin->sharedMaterial());
    }
    if (!material) return;
    // Runs on each call, also for materials that were collected earlier.
    for (const Ref<Material>& one : *material)
        if (one) one->enableKeyword("TL_BODY_DIY");
}

std::vector<Ref<Renderer>> TextureDiyManager::skins() const {
    std::vector<Ref<Renderer>> found;
    // The names are looked up from the parent, because the skins are siblings of this object and
    // not below it.
    const Ref<Transform> parent = transform().parent();
    for (const std::string& name : skinName) {
        const Ref<Transform> skin = parent ? parent->find(name) : nullptr;
        Renderer* renderer = skin ? skin->sceneObject().get<Renderer>() : nullptr;
        // Renderers without a material are left out here, so callers may use `sharedMaterial()`
        // without asking.
        if (renderer && renderer->sharedMaterial()) found.emplace_back(renderer);
    }
    return found;
}

/// A copied character has the same look, and changes apart from the first.
void TextureDiyManager::onCopied(const Component& original) {
    const auto& from = static_cast<const TextureDiyManager&>(original);
    // An original that wasn't set up has no dyed look to separate from.
    if (!from.material || !from.DecalRT) return;
    decals_ = from.decals_;
    onStart();
    // The same decals are drawn into the copy's own texture, so a later change on either character
    // leaves the other's decals alone.
    TextureDiyMerger::MergeDecal(DecalRT, decals_[0], decals_[1], decals_[2]);
    for (const Ref<Renderer>& skin : skins()) {
        const Ref<Material> own = dorvo::create<Material>(*skin->sharedMaterial());
        // Only where a decal texture was set already; it would otherwise still be the original's.
        if (own->texture("_MaskDecalDiyTex")) own->set("_MaskDecalDiyTex", DecalRT);
        skin->setSharedMaterial(own);
    }
}

void TextureDiyManager::setInAll(const std::string& property, const Value& value) {
    // Both callers have made sure that `material` holds a list.
    for (const Ref<Material>& one : *material)
        if (one) one->set(property, value);
}

void TextureDiyManager::setInAll(const std::string& property, std::int32_t slot, const Value& value) {
    // The slot is part of the property's name: "_MaskBaseDiyColor" and 2 give
    // "_MaskBaseDiyColor2".
    if (material && isSlot(slot)) setInAll(property + std::to_string(slot), value);
}

void TextureDiyManager::setDecalTex(std::int32_t slot, const Ref<Texture2D>& decal) {
    if (!material || !isSlot(slot) || !DecalRT || !decal) return;
    // Slots count from 1 and the array from 0, so slot 3 is `decals_[2]`. All three are then drawn
    // again, as they share one texture.
    decals_[slot - 1] = decal;
    TextureDiyMerger::MergeDecal(DecalRT, decals_[0], decals_[1], decals_[2]);
    setInAll("_MaskDecalDiyTex", DecalRT);
}

// The slot is a template argument because a lambda that is turned into a plain function pointer
// can't capture it.
template <int slot>
void TextureDiyManager::describeSlot(ClassOf<TextureDiyManager>& it, const std::array<const char*, 4>& names) {
    it.operation(names[0], +[](TextureDiyManager& self, Color color) { self.setBaseDiyColor(slot, color); });
    it.operation(names[1], +[](TextureDiyManager& self, Color color) { self.setDecalColor(slot, color); });
    it.operation(names[2], +[](TextureDiyManager& self, float scale) { self.setDecalUVScale(slot, scale); });
    it.operation(names[3], +[](TextureDiyManager& self, Ref<Texture2D> decal) { self.setDecalTex(slot, decal); });
}

void TextureDiyManager::describe(ClassOf<TextureDiyManager>& it) {
    it.extends<Component>();
    it.operation("initMaterial", &TextureDiyManager::initMaterial);
    it.operation("setBaseDiyColor", &TextureDiyManager::setBaseDiyColor);
    it.operation("setDecalColor", &TextureDiyManager::setDecalColor);
    it.operation("setDecalUVScale", &TextureDiyManager::setDecalUVScale);
    it.operation("setDecalTex", &TextureDiyManager::setDecalTex);
    describeSlot<1>(it, {"setBaseDiyColor1", "setDecalColor1", "setDecalUVScale1", "setDecalTex1"});
    describeSlot<2>(it, {"setBaseDiyColor2", "setDecalColor2", "setDecalUVScale2", "setDecalTex2"});
    describeSlot<3>(it, {"setBaseDiyColor3", "setDecalColor3", "setDecalUVScale3", "setDecalTex3"});
    it.property("material", &TextureDiyManager::material);
    it.field("skinName", &TextureDiyManager::skinName);
    it.holds(&TextureDiyManager::DecalRT, &TextureDiyManager::decals_);
}
DORVO_CLASS(TextureDiyManager);

}  // namespace dorvo
