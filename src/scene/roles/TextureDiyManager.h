#pragma once
#include <array>

#include "engine/scene/Component.h"

namespace dorvo {

class Material;
class RenderTexture;
class Renderer;
class Texture2D;

/// Lets players dye the three regions of a body and put a decal on each. Slots count from 1; any other number does
/// nothing, and nothing happens before `initMaterial`.
class TextureDiyManager : public Component {
public:
    static void describe(ClassOf<TextureDiyManager>& it);
    void onStart() override;
    void onCopied(const Component& original) override;

    /// Collects the first material of each sibling in `skinName`, unless it has some, and switches them to be dyed.
    void initMaterial();

    void setBaseDiyColor(std::int32_t slot, Color color) { setInAll("_MaskBaseDiyColor", slot, color); }
    void setDecalColor(std::int32_t slot, Color color) { setInAll("_MaskDecalDiyColor", slot, color); }
    void setDecalUVScale(std::int32_t slot, float scale) { setInAll("_MaskDecalDiyUVScale", slot, scale); }
    /// From its first frame on. None leaves the slot as it is.
    void setDecalTex(std::int32_t slot, const Ref<Texture2D>& decal);

    std::vector<std::string> skinName;
    std::optional<std::vector<Ref<Material>>> material;
    Ref<RenderTexture> DecalRT;

private:
    static bool isSlot(std::int32_t slot) { return slot >= 1 && slot <= 3; }
    template <int slot>
    static void describeSlot(ClassOf<TextureDiyManager>& it, const std::array<const char*, 4>& names);
    /// What it dyes: one renderer for each name that there is.
    std::vector<Ref<Renderer>> skins() const;
    void setInAll(const std::string& property, const Value& value);
    void setInAll(const std::string& property, std::int32_t slot, const Value& value);

    std::array<Ref<Texture2D>, 3> decals_;
};

}  // namespace dorvo
