/*
 * Builds four dresses over the torso and arm of the body. A dress starts with the pieces that
 * follow the torso and the arms, then changes `hold` for its skirt, because a piece moves with the
 * hold that is set when it is added. Trimmings take their place from the form they sit on, through
 * `spotOn`, `band` or `piping`, and lie a few thousandths further out than the cloth below, so
 * that the layers do not cut into each other.
 */
#include "Parts.h"

namespace dorvo::girl {
namespace {

Hold skirtHold() { return between(hips, 0.86f, skirt, 0.7f); }

/// Each side goes with its leg, which would step through it otherwise.
Hold tightSkirtHold() {
    return [](Vector3 at) {
        // The legs' share grows downwards and away from the middle. At height 0.71 and 0.07 or
        // more aside it is 0.5; at x = 0 it is 0, so it doesn't matter there which leg `onSide`
        // picks.
        const float part = eased(0.8f, 0.62f, at.y) * eased(0, 0.07f, std::abs(at.x));
        return BoneWeight{{hips, std::uint32_t(onSide(legL, at.x))}, {1 - part, part}};
    };
}

// Leaves the torso's hold set for what follows. The form is handed back so that the caller can
// trim its upper edge, which lies at v = 1.
Form addBodice(Sculpture& it, const Height& top, const Paint& paint) {
    it.hold = torsoHold();
    const Form bodice = band(torso(), 0.83f, top, 0.004f);
    it.add(bodice, 20, 9, paint);
    return bodice;
}

// Goes with whatever hold is set, so it must be called before the skirt's hold. At 0.013 it clears
// the bodice, which lies at 0.004.
void addBelt(Sculpture& it, Color32 color) { it.add(band(torso(), 0.845f, 0.885f, 0.013f), 20, 1, color); }

void addPuffedSleeves(Sculpture& it, float size, Color32 color, Color32 cuff) {
    for (float side : {-1.0f, 1.0f}) {
        it.hold = by(onSide(armL, side));
        it.add(onSide(ball({0.14f, 1.025f, 0}, {size, size * 1.15f, size}, {0, 0, 28}), side), 12, 8, color);
        // Ends at 0.37 of the arm, at a height of about 0.975. That is above 0.945, where the
        // forearm begins to pull at the skin, so the upper arm's bone alone can carry the sleeve.
        const Form sleeve = around(arm(), 0, 0.37f, 0.005f);
        it.add(onSide(sleeve, side), 10, 6, color);
        it.add(onSide(piping(sleeve, 1, 0.008f), side), 12, 5, cuff);
    }
    // Belts and bows that are added next rely on this hold.
    it.hold = torsoHold();
}

/// In rows that are set off against each other.
void addFlowers(Sculpture& it, const Form& cloth, std::vector<float> heights, int inRow, float size, Color32 petals,
                Color32 heart) {
    // With five in a row, the first row starts at -180 degrees and goes on in steps of 72; the
    // second starts at -144, in the gaps.
    for (std::size_t row = 0; row < heights.size(); ++row)
        for (int i = 0; i < inRow; ++i)
            it.addFlower(spotOn(cloth, (i + row % 2 * 0.5f) * 360 / inRow - 180, heights[row], 0.004f), size, petals,
                         heart);
}

void sailor(Sculpture& it) {
    const Color32 blue = rgb(0x4f7fd6), navy = rgb(0x3a5fb0);
    addBodice(it, 1.06f, white);
    // A V in front, a square behind.
    auto neck = [](float degrees) { return std::lerp(1.03f, 1.108f, std::min(std::abs(degrees) / 50, 1.0f)); };
    // The collar's lower edge, with 0 degrees in front: it climbs from 1.0 to 1.056 at 70 degrees,
    // stays level over the shoulder, and drops to 0.99 between 105 and 130.
    auto rim = [](float degrees) {
        const float aside = std::abs(degrees);
        return aside < 90 ? std::lerp(1.0f, 1.056f, std::min(aside / 70, 1.0f))
                          : std::lerp(1.056f, 0.99f, eased(105, 130, aside));
    };
    const Form collar = band(torso(), rim, neck, 0.011f);
    it.add(collar, 36, 4, blue);
    it.add(piping(collar, 0.2f, 0.003f), 36, 3, white);
    it.addBow({0, 1.0f, -0.105f}, 0.062f, rgb(0xfa6478));
    addPuffedSleeves(it, 0.049f, white, blue);
    addBelt(it, navy);
    it.hold = skirtHold();
    const Form pleats = turned(
        {{0.86f, 0.098f, 0.08f, 0}, {0.78f, 0.145f, 0.125f, 0}, {0.66f, 0.195f, 0.175f, 0}, {0.53f, 0.235f, 0.215f, 0}},
        {16, 0.04f});
    // 64 steps for 16 pleats make four to a pleat, enough for its crest and its valley. The color
    // repeats the cosine of the folds, so navy gathers in the valleys.
    it.add(pleats, 64, 5,
           [=](Vector3 at) { return mixed(blue, navy, eased(0, -1, std::cos(std::atan2(at.x, -at.z) * 16)) * 0.8f); });
    it.add(band(pleats, 0.558f, 0.574f, 0.003f), 64, 1, white);
    it.add(piping(pleats, 1, 0.004f), 64, 3, navy);
}

void qipao(Sculpture& it) {
    const Color32 red = rgb(0xe8435a), blossom = rgb(0xffe9e0);
    const Form bodice = addBodice(it, 1.128f, red);
    it.add(band(torso(), 1.05f, 1.128f, 0.005f), 20, 8, red);  // finer, or her shoulders would come through
    it.add(piping(bodice, 1, 0.004f), 20, 4, gold);
    it.add(tube([](float along) {
               return Vector4(spotOn(torso(), along * -62, 1.1f - std::sqrt(std::abs(along)) * 0.1f, 0.007f).position,
                              0.0035f);
           }),
           4, 10, gold);
    // The buttons follow the curve of the piping above: at -18 degrees, 1.1 - sqrt(18 / 62) * 0.1
    // gives 1.046.
    for (Vector2 button : {Vector2(0, 1.095f), Vector2(-18, 1.046f), Vector2(-42, 1.018f)})
        it.addBall(spotOn(torso(), button.x, button.y, 0.009f).position, 0.008f, gold);
    it.addFlower(spotOn(torso(), 24, 0.97f, 0.009f), 0.024f, blossom, gold);
    addPuffedSleeves(it, 0.044f, red, gold);
    it.hold = tightSkirtHold();
    const Form sheath = turned({{0.87f, 0.096f, 0.078f, 0},
                                {0.79f, 0.124f, 0.098f, 0},
                                {0.68f, 0.142f, 0.11f, 0},
                                {0.54f, 0.146f, 0.114f, 0},
                                {0.4f, 0.158f, 0.124f, 0}});
    it.add(sheath, 24, 8, red);
    it.add(piping(sheath, 1, 0.006f), 24, 4, gold);
    addFlowers(it, sheath, {0.46f, 0.59f, 0.72f}, 5, 0.028f, blossom, gold);
}

void sundress(Sculpture& it) {
    const Color32 yellow = rgb(0xffd95e);
    it.add(piping(addBodice(it, 1.03f, yellow), 1, 0.007f), 20, 4, white);
    for (float side : {-1.0f, 1.0f}) {
        auto over = [](float degrees, float height) {
            return Vector4(spotOn(torso(), degrees, height, 0.003f).position, 0.009f);
        };
        const Path strap =
            through({over(34, 1.025f), over(42, 1.07f), over(90, 1.095f), over(138, 1.07f), over(146, 1.025f)});
        // The strap is half as thick as it is wide. The point inside the shoulder turns its flat
        // side towards the body.
        it.add(onSide(tube(strap, 0.5f, {0.06f, 0.98f, 0}), side), 6, 10, yellow);
    }
    addBelt(it, white);
    it.addBow({0, 0.872f, 0.108f}, 0.085f, white, {42, 180, 0});
    it.hold = skirtHold();
    const Form bell = turned(
        {{0.86f, 0.098f, 0.08f, 0}, {0.78f, 0.16f, 0.14f, 0}, {0.64f, 0.22f, 0.2f, 0}, {0.47f, 0.255f, 0.235f, 0}},
        {8, 0.05f});
    it.add(bell, 48, 7, yellow);
    // The frill starts at 0.5, narrower than the bell is there, so its upper edge is hidden
    // inside; it shows below the bell's hem at 0.47.
    it.add(turned({{0.5f, 0.225f, 0.205f, 0}, {0.435f, 0.255f, 0.235f, 0}}, {24, 0.04f}), 96, 1, white);
    addFlowers(it, bell, {0.53f, 0.63f, 0.73f}, 8, 0.026f, white, rgb(0xffa23e));
}

void gown(Sculpture& it) {
    const Color32 rose = rgb(0xff8fb8), pale = rgb(0xffd3e3);
    it.add(piping(addBodice(it, 1.04f, rose), 1, 0.008f), 20, 4, white);
    addPuffedSleeves(it, 0.056f, pale, white);
    for (int i = 0; i < 14; ++i) {
        // Bead 0 sits at the back at height 1.106, bead 7 in front at 1.09, as the row dips by
        // 0.016 towards the front.
        const float degrees = i * 360.0f / 14 - 180;
        it.addBall(spotOn(torso(), degrees, 1.106f - eased(90, 0, std::abs(degrees)) * 0.016f, 0.006f).position, 0.009f,
                   white);
    }
    addBelt(it, white);
    it.addBow({0, 0.872f, -0.108f}, 0.055f, gold, {50, 0, 0});
    it.hold = skirtHold();
    const Form bell = turned({{0.86f, 0.098f, 0.08f, 0},
                              {0.76f, 0.19f, 0.175f, 0},
                              {0.56f, 0.285f, 0.27f, 0},
                              {0.32f, 0.345f, 0.33f, 0},
                              {0.11f, 0.375f, 0.36f, 0}},
                             {12, 0.035f});
    it.add(bell, 60, 8, [=](Vector3 at) { return mixed(rose, rgb(0xffb0cd), eased(0.5f, 0.1f, at.y)); });
    it.add(piping(bell, 1, 0.016f), 60, 4, white);
    // 0.05236 is three times a degree in radians, so the lower edge makes six arcs: it hangs to
    // 0.46 at 0, 60 and 120 degrees and rises to 0.58 at 30, 90 and 150.
    const Form drape = band(
        bell, 0.855f, [](float degrees) { return 0.58f - 0.12f * std::abs(std::cos(degrees * 0.05236f)); }, 0.012f);
    it.add(drape, 60, 6, pale);
    it.add(piping(drape, 1, 0.008f), 60, 3, white);
    // From -150 in steps of 60, which are the six points where the drape is gathered up.
    for (float degrees = -150; degrees < 180; degrees += 60)
        it.addFlower(spotOn(bell, degrees, 0.58f, 0.026f), 0.032f, white, gold);
}

}  // namespace

std::vector<Part> dresses() { return {{"sailor", sailor}, {"qipao", qipao}, {"sun", sundress}, {"gown", gown}}; }

}  // namespace dorvo::girl
