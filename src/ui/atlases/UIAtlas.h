#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Dictionary;
class Sprite;

/// The sprites that come together in one template, by name.
class UIAtlas : public Component {
public:
    static void describe(ClassOf<UIAtlas>& it);

    /// Its key in the registries.
    std::string getLowAtlasName() const;
    /// By its exact name; none when there is no such sprite.
    Ref<Sprite> getSprite(const std::string& name);
    /// The same, but the first one that is there for an empty name.
    Ref<Sprite> getSpriteOrFirst(const std::string& name);
    /// Makes the table of names; `force` also where there is one. Of two sprites with one name the first counts.
    void parser(bool force = false);
    /// Whether it has a list of sprites, and none is missing in that.
    bool haveValue() const;
    const std::vector<Ref<Sprite>>& sprites() const { return sprites_; }
    void setSprites(const std::vector<Ref<Sprite>>& sprites);

    std::string atlasPath, atlasName;
    std::string resourceId;  // the resource that brought it, for the registry; empty when that knows nothing of it

private:
    std::vector<Ref<Sprite>> sprites_;
    bool hasSprites_ = false;  // an empty list is one
    Ref<Dictionary> sprite_map;
};

}  // namespace dorvo
