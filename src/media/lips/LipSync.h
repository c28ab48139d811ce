#pragma once
#include <array>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "media/lips/LipSyncRuntimeRecognizer.h"
#include "media/lips/MouthAnimator.h"

namespace dorvo {
class SkinnedMeshRenderer;
}

namespace dorvo::Murvel {

enum class ELipSyncMethod { Runtime, Baked };

/// Lets a character's mouth follow a voice that comes without data for it; `LipPlayer` is for those that have some. It
/// is placed and set in the character's template.
///
/// - `Runtime`: it listens for vowels, and the animator of `targetRole` has a state for each.
/// - `Baked`: whenever the clip begins anew, `targetAnimator` plays the state "<clip>_anim".
class LipSync : public Component {
public:
    static void describe(ClassOf<LipSync>& it);

    // The vowels by their slots.
    static constexpr int MAX_BLEND_VALUE_COUNT = 10;
    static constexpr std::string_view vowelsCN[] = {"a", "e", "eh", "i", "o", "u", "v", "-i", "i-", "r"};
    static constexpr std::string_view vowelsJP[] = {"a", "i", "u", "e", "o"};
    /// Those of the language that it was started with.
    std::span<const std::string_view> CurrentVowels() const { return currentVowels; }

    /// Takes over language, window, threshold and blend shapes.
    void InitializeRecognizer();
    /// Takes over `targetRole` and `voiceLong`.
    void OnChangeRole();

    std::int32_t windowSize() const { return windowSize_; }
    /// The closest power of two from 32 to 8192.
    void setWindowSize(std::int32_t size);
    /// What the spectrum must add up to, or it is silence.
    float amplitudeThreshold() const { return amplitudeThreshold_; }
    void setAmplitudeThreshold(float threshold);

    void onStart() override;
    void onUpdate() override;
    void releaseHeld() override;

    ELipSyncMethod lipSyncMethod = ELipSyncMethod::Runtime;
    ERecognizerLanguage recognizerLanguage = ERecognizerLanguage::Chinese;
    Ref<SoundSource> audioSource;
    Ref<SceneObject> targetRole;
    float voiceLong = 0.3f;  // how long a mouth is held, in seconds
    Ref<Animator> targetAnimator;

    // For whoever moves the mouth by blend shapes. Each list goes by the vowels' slots.
    Ref<SkinnedMeshRenderer> targetBlendShapeObject;
    std::vector<std::string> propertyNames;
    std::array<std::int32_t, MAX_BLEND_VALUE_COUNT> propertyIndexs{};  // -1 for a shape that the mesh lacks
    std::array<float, MAX_BLEND_VALUE_COUNT> targetBlendValues{};      // 1 for the vowel of this frame
    std::string_view recognizeResult;                                  // that vowel; empty without one

private:
    void findBlendShapes();
    void followVowels();
    void followClip();

    std::int32_t windowSize_ = 1024;
    float amplitudeThreshold_ = 0.01f;
    std::span<const std::string_view> currentVowels;
    std::map<std::string_view, std::size_t> vowelToIndexDict;
    std::optional<LipSyncRuntimeRecognizer> runtimeRecognizer;
    MouthAnimator targetMouth;
    std::int64_t lastTimeSamples = 0;
};

}  // namespace dorvo::Murvel
