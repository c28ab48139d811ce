/*
 * Builds a WAV file in memory from a function that gives each sample.
 */
#pragma once
#include <cstring>
#include <functional>

#include "engine/object/Value.h"

namespace dorvo::testing {

/// A WAV file with one channel of 16 bits.
inline Bytes wave(int samples, int rate, const std::function<int(int)>& sample) {
    Bytes file(44 + 2 * samples);
    // Copies the low bytes of the value, which is the order WAV wants on a little-endian machine.
    auto put = [&](int at, std::uint32_t value, int bytes) { std::memcpy(file.data() + at, &value, bytes); };
    std::memcpy(file.data(), "RIFF....WAVEfmt ", 16);
    // Overwrites the dots: 100 samples give 236 here and 200 for the data.
    put(4, 36 + 2 * samples, 4), put(16, 16, 4), put(20, 1, 2), put(22, 1, 2), put(24, rate, 4), put(28, 2 * rate, 4);
    put(32, 2, 2), put(34, 16, 2);
    std::memcpy(file.data() + 36, "data", 4);
    put(40, 2 * samples, 4);
    for (int i = 0; i < samples; ++i) put(44 + 2 * i, sample(i), 2);
    return file;
}

}  // namespace dorvo::testing
