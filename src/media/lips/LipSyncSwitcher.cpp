/*
 * Chooses, from the playing time of a sound, which face a LipSync is given. The turn is kept
 * between frames and moved forward or back until it fits the time, so seeking works too.
 */
#include "media/lips/LipSyncSwitcher.h"

#include <algorithm>

#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/object/ClassOf.h"
#include "engine/sound/SoundSource.h"
#include "media/lips/LipSync.h"

namespace dorvo {
namespace Murvel {

void LipSyncSwitcher::onStart() {
    currentProgress = 0;
    float earliest = 0;
    // Raises each end to at least the one before, in place: 2, 1, 5 becomes 2, 2, 5. The search
    // below relies on that order.
    for (float& key : keyTimePoints) key = earliest = std::max(key, earliest);
}

void LipSyncSwitcher::onUpdate() {
    const auto turns = static_cast<std::int32_t>(std::min(keyTimePoints.size(), targetIndexs.size()));
    if (!audioSource || !lipSync || targets.empty() || turns == 0) return;
    const double time = audioSource->time();
    std::int32_t& turn = currentProgress;
    // The lists can be changed while it runs, so the old turn may lie past their end. With ends at
    // 2 and 5, a time of 3 moves turn 0 to 1.
    turn = std::clamp(turn, 0, turns - 1);
    while (turn < turns - 1 && time > keyTimePoints[turn]) ++turn;
    while (turn > 1 && time < keyTimePoints[turn - 1]) --turn;  // the first turn doesn't come again
    lipSync->targetBlendShapeObject = targets[std::clamp<std::int64_t>(targetIndexs[turn], 0, std::ssize(targets) - 1)];
}

void LipSyncSwitcher::describe(ClassOf<LipSyncSwitcher>& it) {
    it.extends<Component>();
    it.field("audioSource", &LipSyncSwitcher::audioSource);
    it.field("lipSync", &LipSyncSwitcher::lipSync);
    it.field("targets", &LipSyncSwitcher::targets);
    it.field("keyTimePoints", &LipSyncSwitcher::keyTimePoints);
    it.field("targetIndexs", &LipSyncSwitcher::targetIndexs);
    it.readOnly("currentProgress", &LipSyncSwitcher::currentProgress);
}

}  // namespace Murvel

DORVO_CLASS(Murvel::LipSyncSwitcher);

}  // namespace dorvo
