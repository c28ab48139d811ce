/*
 * Keeps the sprites of one template as a list and looks them up by name in a table made from it.
 * The table is built by the first getSprite with a name that comes after a list was set, and is
 * then kept. A new list doesn't touch a table that exists, so parser(true) has to follow it before
 * names are looked up again.
 */
#include "ui/atlases/UIAtlas.h"

#include <algorithm>

#include "core/DorvoDebug.h"
#include "engine/drawing/Sprite.h"
#include "engine/object/Collections.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

bool isThere(const Ref<Sprite>& sprite) { return sprite != nullptr; }

}  // namespace

std::string UIAtlas::getLowAtlasName() const { return text::toLower(atlasName); }

void UIAtlas::setSprites(const std::vector<Ref<Sprite>>& sprites) {
    sprites_ = sprites;
    hasSprites_ = true;
}

// A list that was set but is empty passes, since all_of holds for no elements; before setSprites
// the answer is false.
bool UIAtlas::haveValue() const { return hasSprites_ && std::ranges::all_of(sprites_, isThere); }

void UIAtlas::parser(bool force) {
    if (force) sprite_map = nullptr;
    if (sprite_map || !hasSprites_) return;
    sprite_map = create<Dictionary>();
    for (const Ref<Sprite>& sprite : sprites_) {
        // A gap in the list has no name to file it under; haveValue is what reports it.
        if (!sprite) continue;
        if (sprite_map->find(sprite->name()))
            DorvoDebug::loadLog("atlas same ", atlasName, atlasPath);
        else
            sprite_map->set(sprite->name(), sprite);
    }
}

Ref<Sprite> UIAtlas::getSprite(const std::string& name) {
    if (name.empty()) return nullptr;
    parser();
    // The table is still null when no list was ever set, as parser then returns early.
    return sprite_map ? sprite_map->get(name).as<Sprite>() : nullptr;
}

Ref<Sprite> UIAtlas::getSpriteOrFirst(const std::string& name) {
    // Only an empty name falls back on the first sprite; an unknown one gives null, as in
    // getSprite.
    if (!name.empty()) return getSprite(name);
    auto first = std::ranges::find_if(sprites_, isThere);
    return first == sprites_.end() ? nullptr : *first;
}

void UIAtlas::describe(ClassOf<UIAtlas>& it) {
    it.extends<Component>();
    it.operation("getLowAtlasName", &UIAtlas::getLowAtlasName);
    it.operation(
        "getSprite", +[](UIAtlas& self, std::optional<std::string> name) { return self.getSprite(name.value_or("")); });
    it.operation("parser", +[](UIAtlas& self, std::optional<bool> force) { self.parser(force.value_or(false)); });
    it.operation("haveValue", &UIAtlas::haveValue);
    it.operation("Dispose", +[](UIAtlas&) {});  // it goes with the resource that brought it
    it.field("atlasPath", &UIAtlas::atlasPath);
    it.field("atlasName", &UIAtlas::atlasName);
    it.field("sprites", &UIAtlas::sprites, &UIAtlas::setSprites);
    it.property("sprite_map", &UIAtlas::sprite_map);
    it.holds(&UIAtlas::sprites_);
}
DORVO_CLASS(UIAtlas);

}  // namespace dorvo
