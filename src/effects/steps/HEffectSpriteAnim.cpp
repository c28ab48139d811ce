/*
 * Plays a sheet of tiles by moving the main texture's offset. A run turns its time into a step and
 * the step into a tile, and showTile touches the material only when that tile differs from the
 * last one.
 */
#include "effects/steps/HEffectSpriteAnim.h"

#include <utility>

#include "engine/drawing/Material.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void HEffectSpriteAnim::_Run(float runTime, float) {
    if (tilingX < 1 || tilingY < 1) return;
    // 64 bits, so that the product of two large tilings does not overflow.
    std::int64_t step = Value(runTime * fps).int32(), tiles = std::int64_t(tilingX) * tilingY;
    // In a sheet of 2 by 2, step 5 is in the second round, so PINGPONG shows tile 4 - 1 = 3.
    bool backwards = playMode == PLAYMODE::INVERSE || (playMode == PLAYMODE::PINGPONG && step / tiles % 2 == 1);
    showTile(backwards ? tiles - step % tiles : step % tiles);
}

/// Or a second play would begin with the last tile of the first.
void HEffectSpriteAnim::undo() { showTile(0); }

void HEffectSpriteAnim::showTile(std::int64_t index) {
    if (std::exchange(_lastIndex, index) == index || tilingX < 1 || tilingY < 1) return;
    // Taken at the first change of tile and, if there was none, looked for again at the next.
    if (!_material) _material = OwnMaterial(sceneObject());
    if (!_material) return;
    Vector2 size = 1.0f / Vector2(tilingX, tilingY);
    // Rows count from the top but the offset from the bottom: in 2 by 2, tile 3 is at (0.5, 0).
    _material.setOffset(
        {size.x * static_cast<float>(index % tilingX), 1 - size.y * static_cast<float>(index / tilingX + 1)});
    _material->setTextureScale("_MainTex", size);
}

void HEffectSpriteAnim::describe(ClassOf<HEffectSpriteAnim>& it) {
    it.extends<HEffectBase>();
    it.field("playMode", &HEffectSpriteAnim::playMode);
    it.field("tilingX", &HEffectSpriteAnim::tilingX);
    it.field("tilingY", &HEffectSpriteAnim::tilingY);
    it.field("fps", &HEffectSpriteAnim::fps);
    it.holds(&HEffectSpriteAnim::_material);
}
DORVO_CLASS(HEffectSpriteAnim);

}  // namespace dorvo
