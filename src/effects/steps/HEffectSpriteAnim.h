#pragma once
#include "effects/steps/HEffectBase.h"
#include "effects/steps/OwnMaterial.h"

namespace dorvo {

/// Shows the tiles of a sheet one after another, row by row from the top left. Until the first change of tile the
/// material stays as the artist has set it.
class HEffectSpriteAnim : public HEffectBase {
public:
    static void describe(ClassOf<HEffectSpriteAnim>& it);
    /// Backwards it begins one behind the last tile, which a repeating texture shows as the first.
    enum class PLAYMODE { DEFAULT, INVERSE, PINGPONG };

    void onCopied(const Component& original) override {
        _material.followCopy(static_cast<const HEffectSpriteAnim&>(original)._material, sceneObject());
    }
    void onDestroyed() override { _material.destroy(); }

    PLAYMODE playMode = PLAYMODE::DEFAULT;
    std::int32_t tilingX = 2, tilingY = 2;
    float fps = 1;

protected:
    void _Run(float runTime, float frameTime) override;
    void undo() override;

private:
    void showTile(std::int64_t index);

    OwnMaterial _material;
    std::int64_t _lastIndex = 0;
};

}  // namespace dorvo
