#include "engine/sound/SoundMixer.h"

#include <SDL2/SDL.h>

#include <cmath>
#include <mutex>
#include <vector>

#include "engine/log/Log.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundReader.h"

namespace dorvo {
namespace {

constexpr int rate = 44100;

/// A voice and how far it is unpacked.
struct Playing {
    Playing(const SoundClip& clip, double position) : voice(std::make_shared<SoundMixer::Voice>()), reader(clip.file()) {
        reader.seek(std::llround(position * reader.sampleRate()));
        step = static_cast<double>(reader.sampleRate()) / rate;
        block.resize(static_cast<std::size_t>(1024) * reader.channels());
    }

    /// The next sample at the clip's own rate; false at its end.
    bool next() {
        if (used == read) {
            read = reader.read(block.data(), 1024);
            if (read == 0 && voice->loops) reader.seek(0), read = reader.read(block.data(), 1024);
            used = 0;
            if (read <= 0) return false;
        }
        const float* sample = block.data() + used++ * reader.channels();
        for (int side = 0; side < 2; ++side) {
            before[side] = after[side];
            after[side] = sample[reader.channels() > 1 ? side : 0];
        }
        return true;
    }

    /// Adds it to a stretch of the output; false when it has ended.
    bool addTo(float* output, int count) {
        if (voice->isStopped) return false;
        if (voice->isPaused) return true;
        for (int i = 0; i < count; ++i) {
            for (between += step; between >= 1; between -= 1)
                if (!next()) return false;
            float volume = voice->volume, part = static_cast<float>(between);
            for (int side = 0; side < 2; ++side)
                output[2 * i + side] += volume * (before[side] + (after[side] - before[side]) * part);
        }
        return true;
    }

    std::shared_ptr<SoundMixer::Voice> voice;
    SoundReader reader;
    std::vector<float> block;
    std::int64_t used = 0, read = 0;
    double step = 1, between = 0;  // in samples of the clip
    float before[2] = {0, 0}, after[2] = {0, 0};
};

std::mutex lock;
std::vector<std::unique_ptr<Playing>> all;
std::atomic<bool> heard = false;
SDL_AudioDeviceID device = 0;

void mix(void*, Uint8* bytes, int size) {
    std::fill_n(bytes, size, 0);
    auto* output = reinterpret_cast<float*>(bytes);
    int count = size / static_cast<int>(2 * sizeof(float));
    std::lock_guard guard(lock);
    std::erase_if(all, [&](auto& playing) { return !playing->addTo(output, count); });
    for (int i = 0; i < 2 * count; ++i) output[i] = heard ? std::clamp(output[i], -1.0f, 1.0f) : 0;
}

}  // namespace

bool SoundMixer::open() {
    if (device) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    SDL_AudioSpec wanted{}, got{};
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.callback = mix;
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, 0);
    if (device) SDL_PauseAudioDevice(device, 0);
    else SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return device != 0;
}

void SoundMixer::close() {
    if (!device) return;
    SDL_CloseAudioDevice(std::exchange(device, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    all.clear();
}

void SoundMixer::setPaused(bool paused) {
    if (device) SDL_PauseAudioDevice(device, paused);
}
void SoundMixer::setHeard(bool isHeard) { heard = isHeard; }

std::shared_ptr<SoundMixer::Voice> SoundMixer::start(const SoundClip& clip, double position) {
    if (!device) return nullptr;
    auto playing = std::make_unique<Playing>(clip, position);
    std::shared_ptr<Voice> voice = playing->voice;
    std::lock_guard guard(lock);
    all.push_back(std::move(playing));
    return voice;
}

}  // namespace dorvo
