#pragma once
#include <cstdint>
#include <cstring>

// A function marked so is compiled once for each of these kinds of processor. The clone is picked while the program
// loads, when the thread sanitizer isn't ready yet. No error may leave such a function.
#if defined(__x86_64__) && defined(__GNUC__) && !defined(__clang__) && !defined(__SANITIZE_THREAD__)
#define DORVO_WIDEST __attribute__((target_clones("arch=x86-64-v4", "avx2", "default")))
#define DORVO_LANES __attribute__((target_clones("avx2", "default")))
#else
#define DORVO_WIDEST
#define DORVO_LANES
#endif
/// What works on lanes becomes part of the clone that calls it, so lanes never pass from one function to another.
#define DORVO_INLINE [[gnu::always_inline]] inline

/// Eight pixels at a time, each in a lane of its own. Comparing lanes gives all bits where it holds, and `?:` chooses
/// lane by lane.
namespace dorvo::lanes {

inline constexpr int count = 8;
using Floats = float __attribute__((vector_size(32)));
using Ints = std::int32_t __attribute__((vector_size(32)));
/// Red is the lowest byte of each, alpha the highest.
using Colors = std::uint32_t __attribute__((vector_size(32)));
/// Two channels of each pixel, with room for a product.
using Pairs = std::uint16_t __attribute__((vector_size(32)));

inline constexpr Ints numbers{0, 1, 2, 3, 4, 5, 6, 7};

template <class Lanes>
DORVO_INLINE Lanes load(const void* from) {
    Lanes lanes;
    std::memcpy(&lanes, from, sizeof lanes);
    return lanes;
}
template <class Lanes>
DORVO_INLINE void store(void* to, Lanes lanes) {
    std::memcpy(to, &lanes, sizeof lanes);
}
/// The same where the memory may end before the lanes do.
template <class Lanes>
DORVO_INLINE Lanes load(const void* from, int room) {
    if (room >= count) [[likely]]
        return load<Lanes>(from);
    std::uint32_t some[count]{};
    std::memcpy(some, from, room * sizeof *some);
    return load<Lanes>(some);
}
template <class Lanes>
DORVO_INLINE void store(void* to, Lanes lanes, int room) {
    if (room >= count) [[likely]]
        return store(to, lanes);
    std::uint32_t some[count];
    store(some, lanes);
    std::memcpy(to, some, room * sizeof *some);
}

DORVO_INLINE Ints whole(Floats values) { return __builtin_convertvector(values, Ints); }
DORVO_INLINE Floats floats(Ints values) { return __builtin_convertvector(values, Floats); }
DORVO_INLINE Floats larger(Floats a, Floats b) { return a > b ? a : b; }
/// What is no number becomes `low`.
DORVO_INLINE Floats clamp(Floats values, float low, float high) {
    values = larger(values, Floats{} + low);
    return values < high ? values : Floats{} + high;
}
DORVO_INLINE bool any(Ints holds) {
    using Quarters = std::uint64_t __attribute__((vector_size(32)));
    auto quarters = Quarters(holds);
    return (quarters[0] | quarters[1] | quarters[2] | quarters[3]) != 0;
}

DORVO_INLINE Pairs redBlue(Colors colors) { return Pairs(colors) & 255; }
DORVO_INLINE Pairs greenAlpha(Colors colors) { return Pairs(colors) >> 8; }
DORVO_INLINE Colors joined(Pairs redBlue, Pairs greenAlpha) { return Colors(redBlue | greenAlpha << 8); }
/// A small number of each pixel, for both channels of its pair.
DORVO_INLINE Pairs twice(Colors values) { return Pairs(values | values << 16); }
/// Products of two bytes divided by 255 and rounded.
DORVO_INLINE Pairs part(Pairs product) { return (product + 128 + ((product + 128) >> 8)) >> 8; }
DORVO_INLINE Colors times(Colors a, Colors b) {
    return joined(part(redBlue(a) * redBlue(b)), part(greenAlpha(a) * greenAlpha(b)));
}

/// One channel from 0 to 255, and back.
DORVO_INLINE Floats channel(Colors colors, int which) { return floats(Ints(colors >> which * 8 & 255)); }
DORVO_INLINE Colors asChannel(Floats values, int which) {
    return Colors(whole(clamp(values + 0.5f, 0, 255))) << which * 8;
}

}  // namespace dorvo::lanes
