/*
 * Turns texture coordinates into colours, a group of lanes at a time. For each place `between`
 * finds two columns and two rows with their weights, `pick` fetches the pixels and `mix` blends
 * them; `at` takes the same way with a count of 1. A sampler holds bare pointers into the
 * texture's picture, and `reduced` swaps them for those of a smaller one.
 */
#include "engine/drawing/Sampler.h"

#include <bit>
#include <mutex>

#include "engine/drawing/Texture.h"
#include "engine/drawing/raster/Lanes.h"

namespace dorvo {
namespace {

using namespace lanes;

constexpr Color32 white, transparent{0, 0, 0, 0};

/// The two pixels around a place along one side of a texture, and in 256 parts how far it is to the second.
struct Between {
    Ints first, second;
    Pairs weight;
};

DORVO_INLINE Between between(Floats place, int size, const Sampler& sampler) {
    float toCenter = sampler.isSmooth() ? -127.5f : 0;
    if (!sampler.repeats()) {
        Ints fine = whole(clamp(place * (size * 256.0f) + toCenter, 0, (size - 1) * 256.0f)), first = fine >> 8;
        return {first, first < size - 1 ? first + 1 : first, twice(Colors(fine & 255))};
    }
    // Keeps the conversion to whole numbers in range.
    place = clamp(place, -1e9f, 1e9f);
    place -= floats(whole(place));
    place = place < 0 ? place + 1 : place;
    // The added 256 keeps this positive at the left edge: place 0 of 4 smooth pixels gives 128, so
    // `second` is 0 and `first` is -1, which wraps to 3.
    Ints fine = whole(place * (size * 256.0f) + (toCenter + 256)), second = fine >> 8, first = second - 1;
    first = first < 0 ? first + size : first;
    // A tiny negative place plus 1 rounds to exactly 1, so even `first` can come out as `size`;
    // both then start again at 0.
    return {first < size ? first : Ints{}, second < size ? second : Ints{}, twice(Colors(fine & 255))};
}

DORVO_INLINE Colors pick(const Color32* pixels, Ints at) {
    using Word = std::uint32_t __attribute__((may_alias));
    auto* words = reinterpret_cast<const Word*>(pixels);
    auto place = Colors(at);
    return Colors{words[place[0]], words[place[1]], words[place[2]], words[place[3]],
                  words[place[4]], words[place[5]], words[place[6]], words[place[7]]};
}

DORVO_INLINE Pairs mix(Pairs first, Pairs second, Pairs weight) {
    // The weights add up to 256, so a channel reaches at most 255 * 256 + 128 = 65408, which fits
    // in 16 bits.
    return (first * (256 - weight) + second * weight + 128) >> 8;
}

DORVO_LANES void readLanes(const Sampler& from, const float* u, const float* v, int count, Color32* colors) {
    const Sampler sampler = from;  // its own, so that writing colours doesn't make it read again
    const Color32* pixels = sampler.row(0);
    for (int i = 0; i < count; i += lanes::count) {
        Between x = between(load<Floats>(u + i, count - i), sampler.width(), sampler);
        Between y = between(load<Floats>(v + i, count - i), sampler.height(), sampler);
        Ints below = y.first * sampler.width(), above = y.second * sampler.width();
        Colors a = pick(pixels, below + x.first);
        if (sampler.isSmooth()) {
            Colors b = pick(pixels, below + x.second);
            Colors c = pick(pixels, above + x.first), d = pick(pixels, above + x.second);
            a = joined(mix(mix(redBlue(a), redBlue(b), x.weight), mix(redBlue(c), redBlue(d), x.weight), y.weight),
                       mix(mix(greenAlpha(a), greenAlpha(b), x.weight), mix(greenAlpha(c), greenAlpha(d), x.weight),
                           y.weight));
        }
        // The last group may be only partly filled; `count - i` says how much of it is left.
        store(colors + i, a, count - i);
    }
}

}  // namespace

// The single pixel and the size of 1 by 1 stand in when there is nothing to read, so that reading
// needs no special case.
Sampler::Sampler(const Texture* texture) : texture_(texture), pixels_(texture ? &transparent : &white) {
    if (!texture || texture->picture().isEmpty()) return;
    const Picture& picture = texture->picture();
    pixels_ = picture.row(0), width_ = picture.width(), height_ = picture.height();
    repeats_ = texture->wrap() == Texture::Wrap::repeat;
    smooth_ = texture->filter() != Texture::Filter::point;
    reducible_ = smooth_ && !isOneColor() && texture->isReducible();
}

void Sampler::read(const float* u, const float* v, int count, Color32* colors) const {
    readLanes(*this, u, v, count, colors);
}

Color32 Sampler::at(float u, float v) const {
    Color32 color;
    read(&u, &v, 1, &color);
    return color;
}

int Sampler::halvingsFor(float squaredDensity) const {
    // Written so that a density that is no number also gives 0.
    if (!reducible_ || !(squaredDensity >= 4)) return 0;
    auto whole = static_cast<std::uint32_t>(std::min(squaredDensity, float(1 << mostHalvings * 2)));
    // Half the base-2 logarithm, rounded down: 20 has 5 bits, (5 - 1) / 2 = 2 halvings. The cap of
    // 2 to the 20th gives exactly `mostHalvings`.
    return (int(std::bit_width(whole)) - 1) / 2;
}

Sampler Sampler::reduced(int halvings) const {
    if (halvings == 0 || !reducible_) return *this;
    static std::mutex making;  // the texture makes each size when it is first asked for it
    std::lock_guard lock(making);
    const Picture& picture = texture_->reduced(halvings);
    Sampler smaller = *this;
    smaller.pixels_ = picture.row(0), smaller.width_ = picture.width(), smaller.height_ = picture.height();
    // A reduced sampler answers 0 halvings and returns itself, so it is never reduced twice.
    smaller.reducible_ = false;
    return smaller;
}

}  // namespace dorvo
