#pragma once
#include <string>

#include "Forms.h"
#include "engine/drawing/Mesh.h"

namespace dorvo::girl {

/// Left and right are the viewer's. A right one follows its left one.
// clang-format off
enum Bone { hips, chest, head, skirt, armL, armR, forearmL, forearmR, legL, legR, tailL, tailR,
// Those that shape her face. No motion moves them.
mouth, chin, cheekL, cheekR, eyeL, eyeR, nose, boneCount };
// clang-format on
inline constexpr Bone firstOfFace = mouth;
inline Bone onSide(Bone left, float side) { return Bone(left + (side > 0)); }

/// At rest no bone is turned.
struct Joint {
    std::string name;  // with "/" where empty objects stand between it and its parent
    int parent;
    Vector3 position;  // in the world
};
extern const Joint joints[boneCount];
std::string pathOf(int bone);

/// The bones that move a place.
using Hold = std::function<BoneWeight(Vector3 position)>;
Hold by(Bone bone);
/// One bone at one height, the other at another, and both between.
Hold between(Bone one, float oneHeight, Bone other, float otherHeight);
/// The head, and the bone of her face that is nearest.
Hold byFace();

struct Motion {
    std::string name;
    float seconds;
    bool loops;
    /// How a bone is turned, in degrees, and how far the hips rise; `part` goes from 0 to 1.
    Vector3 (*turn)(Bone bone, float part);
    float (*rise)(float part);
};
/// She breathes, waves and walks.
std::vector<Motion> motions();

}  // namespace dorvo::girl
