/*
 * Turns the part of a tween's time that has passed into how far it has come. Frequent eases are
 * computed directly; the others are derived from the "in" curve of their family by mirroring it,
 * which relies on the order of the enum.
 */
#include "engine/tween/Ease.h"

#include <cmath>
#include <numbers>

namespace dorvo {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

/// Four arcs, each a quarter as high as the next.
float bounceIn(float part) {
    float time = (1 - part) * 2.75f;
    // An arc is 0 at `middle` - `half` and `middle` + `half`, where it meets its neighbour: the
    // second one spans 1 to 2.
    auto arc = [&](float middle, float half) { return half * half - (time - middle) * (time - middle); };
    return time < 1 ? arc(0, 1) : time < 2 ? arc(1.5f, 0.5f) : time < 2.5f ? arc(2.25f, 0.25f) : arc(2.625f, 0.125f);
}

/// The other two forms of each family are made of this one.
float easedIn(Ease ease, float part) {
    switch (ease) {
        case Ease::inSine: return 1 - std::cos(part * pi / 2);
        case Ease::inCubic: return part * part * part;
        case Ease::inQuart: return std::pow(part, 4.0f);
        case Ease::inQuint: return std::pow(part, 5.0f);
        case Ease::inExpo: return std::exp2(10 * (part - 1));
        case Ease::inCirc: return 1 - std::sqrt(1 - part * part);
        case Ease::inElastic: return std::exp2(10 * (part - 1)) * std::cos((part - 1) * 2 * pi / 0.3f);
        case Ease::inBack: return part * part * (part + 1.70158f * (part - 1));
        case Ease::inBounce: return bounceIn(part);
        default: return part * part;
    }
}

[[gnu::noinline]] float easedByFamily(Ease ease, float part) {
    int number = static_cast<int>(ease);
    // From `inSine` on, each family has three entries in a row: in, out, inOut. `outCubic` is 9,
    // so its form is (9 - 2) % 3 = 1 and its family 8, `inCubic`.
    int form = (number - static_cast<int>(Ease::inSine)) % 3;
    Ease family = static_cast<Ease>(number - form);
    if (form == 0) return easedIn(family, part);
    if (form == 1) return 1 - easedIn(family, 1 - part);
    // Two half-sized curves: with `inOutCubic`, 0.25 gives 0.5³ / 2 = 0.0625, and 0.75 gives 1 -
    // 0.0625.
    return part < 0.5f ? easedIn(family, 2 * part) / 2 : 1 - easedIn(family, 2 - 2 * part) / 2;
}

}  // namespace

/// The common ones take the short way.
float eased(Ease ease, float part) {
    // This keeps the ends exact: `inExpo` by its formula would start at 2^-10, not at 0.
    if (part <= 0 || part >= 1) return part <= 0 ? 0 : 1;
    if (ease == Ease::outQuad || ease == Ease::unset) return part * (2 - part);
    if (ease == Ease::outSine) return std::sin(part * (pi / 2));
    return ease == Ease::linear ? part : easedByFamily(ease, part);
}

}  // namespace dorvo
