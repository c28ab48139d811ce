#pragma once
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {
class SkinnedMeshRenderer;
class SoundSource;
}  // namespace dorvo

namespace dorvo::Murvel {

class LipSync;

/// For a clip in which several speak: as it plays on, this hands the lip sync the face of whoever's turn it is.
class LipSyncSwitcher : public Component {
public:
    static void describe(ClassOf<LipSyncSwitcher>& it);
    void onStart() override;
    void onUpdate() override;

    Ref<SoundSource> audioSource;
    Ref<LipSync> lipSync;
    std::vector<Ref<SkinnedMeshRenderer>> targets;
    std::vector<float> keyTimePoints;        // where each turn ends, in seconds; the last one never does
    std::vector<std::int32_t> targetIndexs;  // whose each turn is
    std::int32_t currentProgress = 0;        // the turn
};

}  // namespace dorvo::Murvel
