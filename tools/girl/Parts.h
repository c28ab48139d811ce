#pragma once
#include "Sculpture.h"

namespace dorvo::girl {

inline constexpr Color32 skinColor = rgb(0xffe6d6), white = rgb(0xffffff), gold = rgb(0xffd25e);

/// The picture of her face is a square of this side, which stands on this height.
inline constexpr float faceSide = 0.5f, faceBottom = 1.11f;

// What clothes are fitted to. The limbs are the right ones.
Form torso();
Path arm();
Path leg();
Hold torsoHold();
Hold armHold(float side);
/// A part of a limb, a little wider.
Form around(const Path& limb, float from, float to, float wider);

/// Each has its files under its name.
struct Part {
    const char* name;
    void (*sculpt)(Sculpture& it);
};
std::vector<Part> bodyParts();
std::vector<Part> hairs();
std::vector<Part> dresses();
std::vector<Part> hats();
std::vector<Part> shoes();

}  // namespace dorvo::girl
