/*
 * Provides the numeric steps for analysing a spectrum: filters, windows, smoothing, peak search
 * and a cosine transform. The functions keep no state; results go into new vectors or into spans
 * that the caller owns.
 */
#include "media/lips/MathToolBox.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>
#include <numeric>

namespace dorvo::Murvel {

std::vector<float> MathToolBox::GenerateGaussianFilter(std::int32_t size, float deviationSquare) {
    std::vector<float> filter(std::max(size, 0));
    for (std::int32_t i = 0; i < size; ++i) {
        // Distance from the centre, which for an even size lies between two entries: size 7 runs
        // from -3 to 3, size 4 from -1.5 to 1.5.
        const float fromMiddle = float(i) - float(size - 1) / 2;
        filter[i] = std::exp(-fromMiddle * fromMiddle / (2 * deviationSquare));
    }
    // Dividing by the sum keeps the level of a curve that is smoothed with this.
    const float sum = std::accumulate(filter.begin(), filter.end(), 0.0f);
    for (float& value : filter) value /= sum;
    return filter;
}

// The filter is applied in reverse, centred on each element; 7 taps reach 3 to either side. The
// output must not overlap the data, whose earlier elements are still read after their places in
// the output are written.
void MathToolBox::Convolute(std::span<const float> data, std::span<const float> filter, EPaddleType edges,
                            std::span<float> output) {
    const std::int64_t taps = std::ssize(filter);
    for (std::int64_t i = 0; i < std::ssize(data); ++i) {
        float sum = 0;
        for (std::int64_t j = 0; j < taps; ++j)
            sum += GetValueFromArray(data, i - taps / 2 + j, edges) * filter[taps - 1 - j];
        output[i] = sum;
    }
}

float MathToolBox::GetValueFromArray(std::span<const float> data, std::int64_t index, EPaddleType edges) {
    const std::int64_t size = std::ssize(data);
    if (index >= 0 && index < size) return data[index];
    if (size > 0 && edges == EPaddleType::Repeat) return index < 0 ? data.front() : data.back();
    // The remainder of a negative index is negative or 0 in C++, hence the added size: -1 in 5
    // elements gives 4.
    if (size > 0 && edges == EPaddleType::Loop) return data[(index % size + size) % size];
    return 0;
}

// Works on local maxima, not on single values. In 0 1 0 3 0 2 0 they are 1, 3 and 2; 3 rose above
// 1 and 2 doesn't exceed it, so 3 at position 3 is reported. The positions need as much room as
// the values.
void MathToolBox::FindLocalLargestPeaks(std::span<const float> data, std::span<float> values,
                                        std::span<std::int32_t> positions) {
    struct Maximum {
        float value = 0;
        std::int32_t position = 0;
        bool rose = false;  // above the one before
    } last;
    bool isRising = false;
    std::size_t found = 0;
    for (std::int32_t k = 0; k + 1 < std::ssize(data) && found < values.size(); ++k) {
        const bool wasRising = isRising;
        isRising = data[k] < data[k + 1];
        // Only the step from rising to not rising is a maximum, so a plateau counts once, at its
        // first element.
        if (isRising || !wasRising) continue;
        const bool isLarger = last.value < data[k];
        if (!isLarger && last.rose) {
            values[found] = last.value;
            positions[found++] = last.position;
        }
        last = {data[k], k, isLarger};
    }
}

std::vector<float> MathToolBox::GenerateWindow(std::int32_t size, EWindowType type) {
    std::vector<float> window(std::max(size, 0));
    // The divisor is at least 1, which spares a size of 1 a division by zero. For size 5 the
    // middle entry is 0.53836 + 0.46164 = 1.
    for (std::int32_t i = 0; i < size && type == EWindowType::Hamming; ++i)
        window[i] = float(0.53836 - 0.46164 * std::cos(2 * std::numbers::pi * i / std::max(size - 1, 1)));
    return window;
}

std::vector<float> MathToolBox::DiscreteCosineTransform(std::span<const float> data) {
    std::vector<float> magnitudes(data.size());
    for (std::size_t k = 0; k < data.size(); ++k) {
        double sum = 0;
        for (std::size_t n = 0; n < data.size(); ++n)
            sum += data[n] * std::cos(std::numbers::pi / double(data.size()) * double(k) * (double(n) + 0.5));
        // The sign is dropped, so the data can't be restored from this.
        magnitudes[k] = float(std::abs(sum));
    }
    return magnitudes;
}

std::int32_t MathToolBox::closestPowerOfTwo(std::int32_t number) {
    // The upper limit keeps the doubling below within 32 bits, and the lower one keeps bit_floor
    // from returning 0.
    number = std::clamp(number, 1, 1 << 30);
    const auto below = static_cast<std::int32_t>(std::bit_floor(static_cast<std::uint32_t>(number)));
    // Compares twice the excess with the lower power: 11 has 6 < 8 and gives 8, 12 has 8 and gives
    // 16.
    return 2 * (number - below) < below ? below : 2 * below;
}

}  // namespace dorvo::Murvel
