/*
 * Estimates a vowel from the sound that a source is playing. The spectrum is summed to rule out
 * silence, smoothed, and searched for its first two peaks, whose mean frequency is then looked up
 * in a table for the language. The buffers are reused from call to call, and so are the peaks when
 * fewer than two are found.
 */
#include "media/lips/LipSyncRuntimeRecognizer.h"

#include <numeric>
#include <span>

#include "engine/sound/SoundSource.h"
#include "media/lips/MathToolBox.h"

namespace dorvo::Murvel {
namespace {

struct Vowel {
    std::string_view name;
    float floor;  // in Hz: it is what lies above
};
// Floors must ascend in both tables, as vowelAt keeps the last one that is passed.
constexpr Vowel chinese[] = {{"-i", 200}, {"u", 250}, {"i-", 300}, {"v", 400}, {"i", 450},
                             {"eh", 550}, {"o", 650}, {"a", 750},  {"e", 850}, {"r", 950}};
constexpr Vowel japanese[] = {{"i", 0}, {"u", 250}, {"e", 300}, {"o", 450}, {"a", 600}};

}  // namespace

// The smoothed spectrum takes its size from the other one, which must therefore be declared before
// it.
LipSyncRuntimeRecognizer::LipSyncRuntimeRecognizer(ERecognizerLanguage language, std::int32_t windowSize,
                                                   float amplitudeThreshold)
    : language(language),
      amplitudeThreshold(amplitudeThreshold),
      playingAudioSpectrum(MathToolBox::closestPowerOfTwo(windowSize)),
      smoothedAudioSpectrum(playingAudioSpectrum.size()),
      gaussianFilter(MathToolBox::GenerateGaussianFilter(FILTER_SIZE, FILTER_DEVIATION_SQUARE)) {}

std::string_view LipSyncRuntimeRecognizer::RecognizeByAudioSource(SoundSource& source) {
    if (!source.isPlaying() || !source.clip()) return {};
    source.spectrumData(playingAudioSpectrum);
    const float amplitudeSum = std::accumulate(playingAudioSpectrum.begin(), playingAudioSpectrum.end(), 0.0f);
    if (amplitudeSum < amplitudeThreshold) return {};
    MathToolBox::Convolute(playingAudioSpectrum, gaussianFilter, MathToolBox::EPaddleType::Repeat,
                           smoothedAudioSpectrum);
    MathToolBox::FindLocalLargestPeaks(smoothedAudioSpectrum, peakValues, peakPositions);
    // In whole Hz: the floors were chosen with that.
    const std::int64_t frequencyUnit = source.clip()->sampleRate() / 2 / std::ssize(playingAudioSpectrum);
    // At 48000 Hz and a window of 1024, a step is 23 Hz. Peaks at 20 and 40 give 460 and 920,
    // whose mean of 690 is "o" in Chinese and "a" in Japanese.
    const float formantArray[] = {float(frequencyUnit * peakPositions[0]), float(frequencyUnit * peakPositions[1])};
    return vowelAt(language, (formantArray[0] + formantArray[1]) / 2);
}

std::string_view LipSyncRuntimeRecognizer::vowelAt(ERecognizerLanguage language, float frequency) {
    using Vowels = std::span<const Vowel>;
    const Vowels currentVowelFormantCeilValues =
        language == ERecognizerLanguage::Chinese ? Vowels(chinese) : Vowels(japanese);
    std::string_view found;
    // The floor itself is excluded: 450 in Chinese is still "v", and 200 gives an empty name.
    for (const Vowel& vowel : currentVowelFormantCeilValues)
        if (vowel.floor < frequency) found = vowel.name;
    return found;
}

}  // namespace dorvo::Murvel
