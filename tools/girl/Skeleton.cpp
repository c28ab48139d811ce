/*
 * Holds the bones, the rules that bind vertices to them and the motions that turn them. A Hold
 * maps a place to two bones with weights that add up to 1. A motion maps a bone and a part of its
 * time, from 0 to 1, to angles, and a second function tells how far the hips rise.
 */
#include "Skeleton.h"

#include "scene/roles/RoleHeadData.h"

namespace dorvo::girl {

static const std::string faceGroup = RoleHeadData::bonePath_prefix;

// The order must be that of the Bone numbers, which index it, with the bones of the face at the
// end. Places are those in the whole figure, not relative to the parent. The legs have no parent,
// so the feet stay put when the hips rise or sway.
const Joint joints[boneCount] = {
    {"hips", -1, {0, 0.76f, 0}},
    {"chest", hips, {0, 0.88f, 0}},
    {"head", chest, {0, 1.14f, 0}},
    {"skirt", hips, {0, 0.85f, 0}},
    {"armL", chest, {-0.12f, 1.05f, 0}},
    {"armR", chest, {0.12f, 1.05f, 0}},
    {"forearmL", armL, {-0.19f, 0.91f, 0.005f}},
    {"forearmR", armR, {0.19f, 0.91f, 0.005f}},
    {"legL", -1, {-0.058f, 0.72f, 0}},
    {"legR", -1, {0.058f, 0.72f, 0}},
    {"tailL", head, {-0.25f, 1.39f, 0.05f}},
    {"tailR", head, {0.25f, 1.39f, 0.05f}},
    {faceGroup + "mouth", head, {0, 1.205f, -0.178f}},
    {faceGroup + "chin", head, {0, 1.14f, -0.1f}},
    {faceGroup + "cheekL", head, {-0.15f, 1.21f, -0.11f}},
    {faceGroup + "cheekR", head, {0.15f, 1.21f, -0.11f}},
    {faceGroup + "eyeL", head, {-0.092f, 1.31f, -0.178f}},
    {faceGroup + "eyeR", head, {0.092f, 1.31f, -0.178f}},
    {faceGroup + "nose", head, {0, 1.255f, -0.193f}},
};

// For the head this is hips/chest/head.
std::string pathOf(int bone) {
    return (joints[bone].parent < 0 ? "" : pathOf(joints[bone].parent) + "/") + joints[bone].name;
}

Hold by(Bone bone) { return between(bone, 0, bone, 1); }

Hold between(Bone one, float oneHeight, Bone other, float otherHeight) {
    return [=](Vector3 position) {
        // With the same bone twice the part is 0, so the first entry carries the full weight.
        const float part = one == other ? 0 : eased(oneHeight, otherHeight, position.y);
        return BoneWeight{{std::uint32_t(one), std::uint32_t(other)}, {1 - part, part}};
    };
}

Hold byFace() {
    return [](Vector3 position) {
        auto distanceTo = [&](int bone) { return glm::distance(position, joints[bone].position); };
        int nearest = firstOfFace;
        for (int bone = firstOfFace; bone < boneCount; ++bone)
            if (distanceTo(bone) < distanceTo(nearest)) nearest = bone;
        // The nearest bone of the face has full weight within 0.04; from 0.1 on the head holds the
        // place alone.
        const float part = eased(0.1f, 0.04f, distanceTo(nearest));
        return BoneWeight{{head, std::uint32_t(nearest)}, {1 - part, part}};
    };
}

namespace {

float wave(float turns) { return std::sin(turns * 6.2831853f); }

Vector3 standing(Bone bone, float part) {
    // These make whole turns between 0 and 1, so the last pose equals the first and the loop has
    // no jump. The late wave trails the sway by 0.12 of the cycle, or 0.72 of the 6 seconds.
    const float breath = wave(part * 2), sway = wave(part), late = wave(part - 0.12f);
    switch (bone) {
        case hips: return {0, sway * 2, sway * 0.8f};
        case chest: return {breath * 1.2f, 0, -sway * 1.2f};
        case head: return {5 - breath, late * 3, -3 + late * 3};
        case skirt: return {0, late * 2, -late * 1.2f};
        case armL: return {3, 0, 5 - breath * 1.5f};
        case armR: return {3, 0, -5 + breath * 1.5f};
        case forearmL: return {12, 0, -breath * 2};
        case forearmR: return {12, 0, breath * 2};
        case tailL: return {0, 0, 2 - wave(part - 0.25f) * 4};
        case tailR: return {0, 0, 2 - wave(part - 0.3f) * 4};
        default: return Vector3(0);
    }
}

Vector3 waving(Bone bone, float part) {
    // Rises over the first fifth and falls over the last, so the clip begins and ends in the pose
    // that idle starts with.
    const float raised = eased(0, 0.2f, part) * eased(1, 0.8f, part);
    const Vector3 rest = standing(bone, 0);
    switch (bone) {
        case chest: return rest + Vector3(0, 0, 4) * raised;
        case head: return rest + Vector3(2, 0, 12) * raised;
        case armR: return rest + Vector3(0, 42, 62) * raised;
        case forearmR: return rest + Vector3(0, 0, 62 + wave(part * 4) * 20) * raised;
        case tailL:
        case tailR: return rest + Vector3(0, 0, -10 + wave(part * 2) * 3) * raised;
        default: return rest;
    }
}

Vector3 walking(Bone bone, float part) {
    // Each arm swings against the leg on its side. Bones without a case of their own hold the
    // first pose of standing().
    const float step = wave(part);
    switch (bone) {
        case legL: return {step * 16, 0, 0};
        case legR: return {-step * 16, 0, 0};
        case armL: return {-step * 22, 0, 0};
        case armR: return {step * 22, 0, 0};
        case skirt: return {0, step * 8, 0};
        case tailL:
        case tailR: return {-8 + wave(part * 2) * 5, 0, 0};
        default: return standing(bone, 0);
    }
}

}  // namespace

// In the walk the hips are highest at part 0, when the legs pass each other, and lowest at ¼, when
// they are furthest apart, so they bob twice in a cycle.
std::vector<Motion> motions() {
    return {{"idle", 6, true, standing, [](float part) { return wave(part * 2) * 0.003f; }},
            {"show", 2, false, waving, [](float) { return 0.0f; }},
            {"walk", 0.9f, true, walking, [](float part) { return wave(part * 2 + 0.25f) * 0.008f; }}};
}

}  // namespace dorvo::girl
