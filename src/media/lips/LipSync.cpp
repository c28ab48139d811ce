/*
 * Drives a character's mouth from a sound source, in one of two ways chosen anew each frame. In
 * Runtime mode a recognizer names the vowel being heard, which goes to the mouth animator and, as
 * a 1 in its slot, to the public blend values. In Baked mode only the playing position is watched,
 * and a jump back starts an animation. The start must have built the recognizer before the first
 * update, and later changes to language, window or threshold wait for another
 * InitializeRecognizer.
 */
#include "media/lips/LipSync.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/sound/SoundSource.h"
#include "media/lips/MathToolBox.h"

namespace dorvo {
namespace Murvel {

void LipSync::setWindowSize(std::int32_t size) {
    // Both limits are powers of two, so rounding can't leave the range: 700 becomes 512, and 768,
    // halfway to 1024, becomes 1024.
    windowSize_ = MathToolBox::closestPowerOfTwo(std::clamp(size, 32, 8192));
}

void LipSync::setAmplitudeThreshold(float threshold) {
    amplitudeThreshold_ = std::max(finite(threshold, "a threshold"), 0.0f);
}

void LipSync::onStart() {
    InitializeRecognizer();
    OnChangeRole();
}

void LipSync::InitializeRecognizer() {
    if (recognizerLanguage == ERecognizerLanguage::Chinese)
        currentVowels = vowelsCN;
    else
        currentVowels = vowelsJP;
    // The slots differ by language, "i" being 3 in Chinese and 1 in Japanese, so old entries must
    // go. The keys are views of the constant vowel tables and stay valid.
    vowelToIndexDict.clear();
    for (std::size_t slot = 0; slot < currentVowels.size(); ++slot) vowelToIndexDict[currentVowels[slot]] = slot;
    if (targetBlendShapeObject) findBlendShapes();
    runtimeRecognizer.emplace(recognizerLanguage, windowSize_, amplitudeThreshold_);
}

void LipSync::findBlendShapes() {
    for (std::size_t slot = 0; slot < currentVowels.size(); ++slot) {
        const bool isNamed = slot < propertyNames.size();
        // A vowel without a name in the list is treated like a shape that the mesh lacks: -1 and a
        // warning.
        propertyIndexs[slot] = isNamed ? targetBlendShapeObject->blendShapeIndex(propertyNames[slot]) : -1;
        if (propertyIndexs[slot] < 0)
            log::warning(toText() + " finds no blend shape for the vowel " + std::string(currentVowels[slot]));
    }
}

void LipSync::OnChangeRole() {
    targetMouth.SetSceneObject(targetRole);
    targetMouth.voiceLong = voiceLong;
}

void LipSync::onUpdate() {
    if (lipSyncMethod == ELipSyncMethod::Runtime)
        followVowels();
    else if (audioSource)
        followClip();
}

void LipSync::followVowels() {
    targetMouth.Update();
    recognizeResult = audioSource ? runtimeRecognizer->RecognizeByAudioSource(*audioSource) : std::string_view();
    targetBlendValues.fill(0);
    // An empty result is no key in the table, so silence leaves all values at 0.
    if (auto slot = vowelToIndexDict.find(recognizeResult); slot != vowelToIndexDict.end())
        targetBlendValues[slot->second] = 1;
    targetMouth.Play(recognizeResult);
}

void LipSync::followClip() {
    const std::int64_t sample = audioSource->sample();
    // While a clip plays on, its position grows, so a smaller one means it has begun again: 300
    // after 44000 starts the animation of that clip.
    if (sample < lastTimeSamples && audioSource->isPlaying() && audioSource->clip() && targetAnimator)
        targetAnimator->crossFade(audioSource->clip()->name() + "_anim", 0);
    lastTimeSamples = sample;
}

void LipSync::releaseHeld() {
    targetMouth = {};
    Component::releaseHeld();
}

void LipSync::describe(ClassOf<LipSync>& it) {
    it.extends<Component>();
    it.field("lipSyncMethod", &LipSync::lipSyncMethod);
    it.field("recognizerLanguage", &LipSync::recognizerLanguage);
    it.field("audioSource", &LipSync::audioSource);
    it.field("targetRole", &LipSync::targetRole);
    it.field("voiceLong", &LipSync::voiceLong);
    it.field("targetAnimator", &LipSync::targetAnimator);
    // This and the next go through their setters, so values written by way of the field are
    // limited too.
    it.field("windowSize", &LipSync::windowSize, &LipSync::setWindowSize);
    it.field("amplitudeThreshold", &LipSync::amplitudeThreshold, &LipSync::setAmplitudeThreshold);
    it.field("targetBlendShapeObject", &LipSync::targetBlendShapeObject);
    it.field("propertyNames", &LipSync::propertyNames);
    it.operation("OnChangeRole", &LipSync::OnChangeRole);
}

}  // namespace Murvel

DORVO_CLASS(Murvel::LipSync);

}  // namespace dorvo
