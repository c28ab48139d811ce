/*
 * Reads timed mouth shapes from text and moves a face's blend shapes through them in step with a
 * sound. Play fills the sorted keys and the list of shapes, and every late update looks up the key
 * for the clip's position and lets each listed shape approach its weight. The shape list decides
 * which blend shapes are touched at all, so it has to outlive the last use of a face.
 */
#include "media/lips/LipPlayer.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/object/Text.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

constexpr float fullWeight = 100;
constexpr float secondsToOpen = 0.08f;

// One sample that reaches the threshold is enough, so a wave crossing zero elsewhere in the block
// doesn't count as silence.
bool isAudible(SoundSource& source) {
    std::array<float, 512> samples;  // a whole wave of the deepest voice
    source.outputData(samples);
    return std::ranges::any_of(samples, [](float sample) { return std::abs(sample) >= LipPlayer::minThreshold; });
}

}  // namespace

void LipPlayer::Play(const std::string& data, const Ref<SoundClip>& clip, float delay) {
    // This comes first because it needs the old shape list to reset what the last line moved.
    Stop();
    if (!face) face = Ref<SkinnedMeshRenderer>(sceneObject().get<SkinnedMeshRenderer>());
    if (!face) return;
    clip_ = clip;
    read(data, finite(delay, "delay"));
}

void LipPlayer::read(const std::string& data, float delay) {
    for (const std::string& line : text::split(data, "\n")) {
        std::vector<std::string> words = text::split(text::trim(line), " ");
        std::erase(words, "");
        const std::optional<float> time = words.empty() ? std::nullopt : text::to<float>(words[0]);
        // A missing weight means full, but one that can't be read drops the whole line.
        const std::optional<float> weight = words.size() > 2 ? text::to<float>(words[2]) : fullWeight;
        if (!time || !weight || !std::isfinite(*time) || !std::isfinite(*weight)) continue;
        const std::int32_t shape = words.size() > 1 ? face->blendShapeIndex(words[1]) : -1;
        keys_.push_back({*time + delay, shape, std::clamp(*weight, 0.0f, fullWeight)});
        if (shape >= 0 && std::ranges::count(shapes_, shape) == 0) shapes_.push_back(shape);
    }
    // Stable, so of two keys with the same time the later line of the data wins in currentKey.
    std::ranges::stable_sort(keys_, {}, &Key::time);
}

void LipPlayer::Stop() {
    // Before the list is cleared, or the shapes would stay as they are.
    closeMouth();
    clip_ = nullptr;
    keys_.clear();
    shapes_.clear();
}

bool LipPlayer::isSounding() const { return audioSource && audioSource->isPlaying(); }

const LipPlayer::Key* LipPlayer::currentKey() {
    if (!isSounding() || audioSource->clip() != clip_ || !isAudible(*audioSource)) return nullptr;
    // The last key not after the current time: with keys at 0.10, 0.32 and 0.55, a time of 0.40
    // gives 0.32, and 0.05 gives none.
    auto next = std::ranges::upper_bound(keys_, static_cast<float>(audioSource->time()), {}, &Key::time);
    return next == keys_.begin() ? nullptr : &next[-1];
}

/// After the updates: the source has moved on by then. It goes by real time, as the voice does.
void LipPlayer::onLateUpdate() {
    if (!face || shapes_.empty()) return;
    const Key* key = currentKey();
    // The furthest a weight may go in this frame: 16 ms allow 100 * 0.016 / 0.08 = 20.
    const float step = fullWeight * static_cast<float>(Clock::realDelta()) / secondsToOpen;
    for (std::int32_t shape : shapes_) {
        // Shapes other than the key's head for 0, so one fades out while the next fades in.
        const float now = face->blendShapeWeight(shape), wanted = key && key->shape == shape ? key->weight : 0;
        face->setBlendShapeWeight(shape, std::clamp(wanted, now - step, now + step));
    }
}

void LipPlayer::closeMouth() {
    if (!face) return;
    for (std::int32_t shape : shapes_) face->setBlendShapeWeight(shape, 0);
}

void LipPlayer::describe(ClassOf<LipPlayer>& it) {
    it.extends<Component>();
    it.field("audioSource", &LipPlayer::audioSource);
    it.field("face", &LipPlayer::face);
    it.operation("Play", &LipPlayer::Play);
    it.operation("Stop", &LipPlayer::Stop);
    it.variable("minThreshold", &minThreshold);
    it.holds(&LipPlayer::clip_);
}
DORVO_CLASS(LipPlayer);

}  // namespace dorvo
