/*
 * Fades an animator to the vowels that get past a time gate: Update adds up the frames, and Play
 * compares that sum, fades and sets it back to zero.
 */
#include "media/lips/MouthAnimator.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "media/lips/LipSync.h"

namespace dorvo {

bool MouthAnimator::SetSceneObject(const Ref<SceneObject>& role) {
    if (!role) return false;
    _ani = Ref<Animator>(role->get<Animator>());
    return static_cast<bool>(_ani);
}

void MouthAnimator::Update() {
    if (_ani) played += static_cast<float>(Clock::delta());
}

void MouthAnimator::Play(std::string_view voice) {
    // At 0.3 another vowel passes from 0.2 s and a repeat from 0.3 s.
    if (!_ani || played < (voice == lastWord ? voiceLong : voiceLong * 2 / 3)) return;
    if (std::ranges::count(Murvel::LipSync::vowelsCN, voice) == 0) return;  // the Japanese ones are among them
    lastWord = voice;
    log::information(lastWord + text::of(static_cast<float>(Clock::delta())));
    _ani->crossFade(lastWord, voiceLong / 2);
    played = 0;
}

}  // namespace dorvo
