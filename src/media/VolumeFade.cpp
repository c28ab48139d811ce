/*
 * Works out one step per frame at the start, then adds it until the target is reached or passed.
 */
#include "media/VolumeFade.h"

#include <algorithm>
#include <cmath>

#include "config/DorvoEngConfig.h"
#include "engine/object/Finite.h"
#include "engine/sound/SoundSource.h"

namespace dorvo {
namespace {

float rounded(double number) { return static_cast<float>(std::round(number * 10'000) / 10'000); }

}  // namespace

void VolumeFade::start(const SoundSource& source, float volume, float seconds) {
    float target = rounded(finite(volume, "volume")), now = source.volume();
    float frames = static_cast<float>(DorvoEngConfig::targetFrameRate) * seconds;
    // Asking again for the target that is already on its way doesn't restart the fade.
    if (target == fadeInVol || target == now || now <= 0 || !(frames > 0)) return;
    // From 0.5 to 1 in 60 frames is 0.0083 a frame; the rounding makes it 61 steps.
    fadeStep = std::clamp(rounded((target - now) / frames), -1.0f, 1.0f);
    // A step that rounds to 0 would never arrive, so no fade runs then.
    fadeInVol = fadeStep == 0 ? 0 : target;
}

void VolumeFade::step(SoundSource& source) {
    if (fadeInVol <= 0 || !source.clip()) return;
    if (fadeStep > 0 ? source.volume() >= fadeInVol : source.volume() <= fadeInVol)
        cancel();
    else
        source.setVolume(source.volume() + fadeStep);
}

}  // namespace dorvo
