#pragma once
#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

namespace dorvo {
class SoundSource;
}

namespace dorvo::Murvel {

enum class ERecognizerLanguage { Chinese, Japanese };

/// Tells which vowel a voice is saying, by the middle between the first two peaks of its spectrum. It asks for all its
/// memory when it is made.
class LipSyncRuntimeRecognizer {
public:
    /// The window is made the closest power of two.
    LipSyncRuntimeRecognizer(ERecognizerLanguage language, std::int32_t windowSize, float amplitudeThreshold);

    /// Empty for silence, and for what is too deep to be a vowel.
    std::string_view RecognizeByAudioSource(SoundSource& source);
    /// The vowel for a mean of the formants, in Hz.
    static std::string_view vowelAt(ERecognizerLanguage language, float frequency);

private:
    static constexpr int FILTER_SIZE = 7, FORMANT_COUNT = 2;
    static constexpr float FILTER_DEVIATION_SQUARE = 5;

    ERecognizerLanguage language;
    float amplitudeThreshold;
    std::vector<float> playingAudioSpectrum, smoothedAudioSpectrum, gaussianFilter;
    // They stay until others are found.
    std::array<float, FORMANT_COUNT> peakValues{};
    std::array<std::int32_t, FORMANT_COUNT> peakPositions{};
};

}  // namespace dorvo::Murvel
