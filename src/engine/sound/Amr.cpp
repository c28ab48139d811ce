/*
 * Recognises AMR speech by its opening mark and turns it into a WAV file in memory, which
 * SoundClip::load then treats like any other sound. samplesOf walks the frames behind the mark and
 * decodes them one by one; toWav writes a 44-byte header and the samples after it. The decoder
 * lives for one call, so calls share no state.
 */
#include "engine/sound/Amr.h"

#include <opencore-amrnb/interf_dec.h>

#include <array>
#include <memory>
#include <vector>

namespace dorvo {
namespace {

constexpr std::string_view mark = "#!AMR\n";
constexpr std::uint32_t rate = 8000;
constexpr std::size_t frameSamples = 160, mostSamples = rate * 60 * 30;
/// Bytes of a frame, by the mode that its first byte names.
constexpr std::size_t frameSizes[16] = {13, 14, 16, 18, 20, 21, 27, 32, 6, 7, 6, 6, 1, 1, 1, 1};

std::vector<std::int16_t> samplesOf(const Bytes& file) {
    std::unique_ptr<void, void (*)(void*)> decoder(Decoder_Interface_init(), Decoder_Interface_exit);
    std::vector<std::int16_t> samples;
    for (std::size_t at = mark.size(); decoder && at < file.size() && samples.size() < mostSamples;) {
        // The mode is in bits 3 to 6: a first byte of 0x3C gives 7, hence 32 bytes, that byte
        // included.
        std::size_t mode = file[at] >> 3 & 15, size = frameSizes[mode];
        // A frame cut off at the end is dropped, since copying it would read past the file.
        if (size > file.size() - at) break;
        std::array<unsigned char, 64> frame{15 << 3};  // "no data", for the modes that this format doesn't define
        if (mode <= 8) std::copy_n(&file[at], size, frame.begin());
        samples.resize(samples.size() + frameSamples);
        Decoder_Interface_Decode(decoder.get(), frame.data(), &samples[samples.size() - frameSamples], 0);
        at += size;
    }
    return samples;
}

}  // namespace

bool amr::isOne(const Bytes& file) { return view(file).starts_with(mark); }

Bytes amr::toWav(const Bytes& file) {
    std::vector<std::int16_t> samples = samplesOf(file);
    Bytes wav;
    auto word = [&](std::string_view letters) { wav.insert(wav.end(), letters.begin(), letters.end()); };
    auto number = [&](std::size_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) wav.push_back(static_cast<std::uint8_t>(value >> 8 * i));
    };
    // The RIFF size leaves out its own first 8 bytes: 44 less 8 make 36.
    word("RIFF"), number(36 + 2 * samples.size(), 4), word("WAVE");
    word("fmt "), number(16, 4), number(1, 2), number(1, 2);  // plain samples, one channel
    number(rate, 4), number(2 * rate, 4), number(2, 2), number(16, 2);
    word("data"), number(2 * samples.size(), 4);
    for (std::int16_t sample : samples) number(static_cast<std::uint16_t>(sample), 2);
    return wav;
}

}  // namespace dorvo
