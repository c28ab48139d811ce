/*
 * Runs the sound device, whose callback mix sums the voices into each buffer on a thread of SDL's
 * own. play adds voices from other threads, and the lock guards the list between them; heard and
 * held are atomics, so they change without it. open has to come before play, for without a device
 * mix doesn't run and ended voices stay in the list.
 */
#include "engine/sound/SoundMixer.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/sound/SoundVoice.h"

namespace dorvo {
namespace {

std::mutex lock;
std::vector<std::shared_ptr<SoundVoice>> voices;
std::atomic<bool> heard = false, held = false;
SDL_AudioDeviceID device = 0;

void mix(void*, Uint8* bytes, int size) {
    auto* output = reinterpret_cast<float*>(bytes);
    int count = size / static_cast<int>(2 * sizeof(float));
    std::fill_n(output, 2 * count, 0.0f);
    std::lock_guard guard(lock);
    for (const auto& voice : voices) voice->addTo(output, count, heard, held);
    // The list may hold the last reference to a voice, which is then destroyed here, on the
    // device's thread.
    std::erase_if(voices, [](const auto& voice) { return voice->hasEnded(); });
    for (int i = 0; i < 2 * count; ++i) output[i] = std::clamp(output[i], -1.0f, 1.0f);
}

}  // namespace

bool SoundMixer::open() {
    if (device) return true;
    // The converter that SDL has without this hint leaves seams between the pieces of a stream.
    SDL_SetHint(SDL_HINT_AUDIO_RESAMPLING_MODE, "fast");
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    SDL_AudioSpec wanted{}, got{};
    wanted.freq = SoundVoice::rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.callback = mix;
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, 0);
    if (device)
        SDL_PauseAudioDevice(device, 0);
    else
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return device != 0;
}

bool SoundMixer::isOpen() { return device != 0; }

void SoundMixer::close() {
    if (!device) return;
    // Closing waits for a running mix, so afterwards the list is emptied without the lock. Holding
    // the lock here could leave both waiting for good.
    SDL_CloseAudioDevice(std::exchange(device, 0));
    for (const auto& voice : std::exchange(voices, {})) voice->end();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SoundMixer::setPaused(bool paused) { held = paused; }
void SoundMixer::setHeard(bool isHeard) { heard = isHeard; }

void SoundMixer::play(const std::shared_ptr<SoundVoice>& voice) {
    std::lock_guard guard(lock);
    voices.push_back(voice);
}

}  // namespace dorvo
