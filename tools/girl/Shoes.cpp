/*
 * Builds three pairs of shoes. For each side a Shoe ties the sculpture to that leg and then
 * mirrors the forms it is given, so shapes are written once, for the right foot. Bows and balls go
 * straight to the sculpture, which is why at() returns places that are already mirrored.
 */
#include "Parts.h"

namespace dorvo::girl {
namespace {

/// Makes one shoe of a pair: the forms are those of the right one.
class Shoe {
public:
    Shoe(Sculpture& it, float side) : it_(it), side_(side) { it.hold = by(onSide(legL, side)); }

    void add(const Form& form, int around, int along, Color32 color) {
        it_.add(onSide(form, side_), around, along, color);
    }
    void addFoot(Color32 upper, Color32 sole) {
        // From the ground up the middle of the rings moves from z = -0.03 back to 0.003, so the
        // toes reach forward and the top sits over the ankle.
        const Form foot = turned({{0, 0.044f, 0.078f, -0.03f},
                                  {0.03f, 0.046f, 0.078f, -0.03f},
                                  {0.06f, 0.042f, 0.06f, -0.014f},
                                  {0.084f, 0.038f, 0.039f, 0.003f}});
        const Form worn = placed(foot, {0.056f, 0, 0}, {0, -8, 0});
        add(worn, 16, 6, upper);
        add(piping(worn, 0.1f, 0.009f), 16, 4, sole);
        add(piping(worn, 1, 0.003f), 16, 3, upper);
    }
    /// From a place along the leg down.
    void addShaft(float from, float wider, Color32 color, Color32 cuff, float cuffRadius) {
        const Form shaft = around(leg(), from, 1, wider);
        add(shaft, 12, 6, color);
        add(piping(shaft, 0, cuffRadius), 12, 5, cuff);
    }
    // x moves out as z goes forward, since 0.14 is about the tangent of the foot's 8° turn: z =
    // -0.069 gives 0.056 + 0.0097 = 0.0657.
    Vector3 at(float height, float z) const { return {side_ * (0.056f - z * 0.14f), height, z}; }

private:
    Sculpture& it_;
    float side_;
};

void trainers(Sculpture& it) {
    const Color32 sky = rgb(0x7fcdf2);
    for (float side : {-1.0f, 1.0f}) {
        Shoe shoe(it, side);
        shoe.addFoot(sky, white);
        shoe.addShaft(0.56f, 0.004f, white, white, 0.004f);
        // At 0.0055 the stripes stand 0.0015 outside the shaft, or the two surfaces would
        // coincide.
        for (float stripe : {0.59f, 0.63f}) shoe.add(around(leg(), stripe, stripe + 0.018f, 0.0055f), 12, 1, sky);
        it.addBow(shoe.at(0.072f, -0.069f), 0.024f, white, {35, 0, 0});
    }
}

void flats(Sculpture& it) {
    const Color32 red = rgb(0xee4f66);
    for (float side : {-1.0f, 1.0f}) {
        Shoe shoe(it, side);
        shoe.addFoot(red, rgb(0xb8384e));
        shoe.addShaft(0.79f, 0.004f, white, white, 0.009f);
        it.addBall(shoe.at(0.06f, -0.077f), 0.011f, gold);
    }
}

void boots(Sculpture& it) {
    const Color32 leather = rgb(0xb57b58);
    for (float side : {-1.0f, 1.0f}) {
        Shoe shoe(it, side);
        shoe.addFoot(leather, rgb(0x7a4f3c));
        shoe.addShaft(0.6f, 0.007f, leather, rgb(0xfff4e6), 0.014f);
        // Higher buttons sit further forward: z is -0.032 at the height 0.12 and -0.042 at 0.22.
        for (float height : {0.12f, 0.17f, 0.22f}) it.addBall(shoe.at(height, -0.02f - height * 0.1f), 0.007f, gold);
    }
}

}  // namespace

std::vector<Part> shoes() { return {{"trainers", trainers}, {"flats", flats}, {"boots", boots}}; }

}  // namespace dorvo::girl
