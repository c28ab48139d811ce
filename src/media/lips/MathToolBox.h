#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace dorvo::Murvel {

/// The arithmetic of spectra.
class MathToolBox {
public:
    /// What lies outside an array: nothing, its first or last element again, or the array again.
    enum class EPaddleType { Zero, Repeat, Loop };
    enum class EWindowType { Rectangular, Triangle, Hamming, Hanning, BlackMan, BlackmanHarris };

    /// A bell whose values add up to 1.
    static std::vector<float> GenerateGaussianFilter(std::int32_t size, float deviationSquare);
    /// `output` is as long as `data`.
    static void Convolute(std::span<const float> data, std::span<const float> filter, EPaddleType edges,
                          std::span<float> output);
    static float GetValueFromArray(std::span<const float> data, std::int64_t index, EPaddleType edges);
    /// The first peaks of the curve through the local maxima, as many as there is room for. A peak counts only once a
    /// later maximum is no higher. The entries for which none is found stay as they are.
    static void FindLocalLargestPeaks(std::span<const float> data, std::span<float> values,
                                      std::span<std::int32_t> positions);

    /// Only `Hamming` is known; the others are all 0.
    static std::vector<float> GenerateWindow(std::int32_t size, EWindowType type);
    /// The magnitudes.
    static std::vector<float> DiscreteCosineTransform(std::span<const float> data);

    /// On a tie the larger one.
    static std::int32_t closestPowerOfTwo(std::int32_t number);
};

}  // namespace dorvo::Murvel
