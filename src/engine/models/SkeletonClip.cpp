/*
 * Works out what a skeleton's clip gives at one moment. For each channel, eachField finds the
 * component to move below the animated object, samples the keys with BoneChannel::at, and hands
 * over the result in the form that this kind of field takes. Nothing is stored between calls, so
 * one clip can serve several objects.
 */
#include "engine/models/SkeletonClip.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/gtx/spline.hpp>

#include "engine/models/SkinnedMeshRenderer.h"

namespace dorvo {
namespace {

// Keys hold x, y, z, w, while the constructor takes w first. Cubic curves leave unit length
// between their keys, hence the normalizing.
Quaternion asRotation(Vector4 parts) { return glm::normalize(Quaternion(parts.w, parts.x, parts.y, parts.z)); }

Value valueOf(const BoneChannel& channel, float time) {
    const Vector4 value = channel.at(time);
    // Keys count from 0 to 1, renderers from 0 to 100: 0.25 becomes 25.
    if (channel.moves == BoneChannel::Moves::blendShape) return value.x * 100;
    return channel.moves == BoneChannel::Moves::rotation ? Value(asRotation(value)) : Value(Vector3(value));
}

}  // namespace

Vector4 BoneChannel::at(float time) const {
    auto value = [this](std::size_t key) { return values[between == Between::cubic ? key * 3 + 1 : key]; };
    // The first key behind the time. With times 0, 1, 2 and time 1.5, next is 2, last is 1 and
    // part is 0.5. A time right on a key counts as past it, so span is above 0 even where two keys
    // share a time.
    const std::size_t next = std::ranges::upper_bound(times, time) - times.begin();
    if (next == 0) return value(0);
    const std::size_t last = next - 1;
    if (next == times.size() || between == Between::step) return value(last);
    const float span = times[next] - times[last], part = (time - times[last]) / span;
    // The slopes are per unit of time, but the curve runs from 0 to 1, so they are multiplied by
    // the span. Key 2 has its value at 7, between its slopes at 6 and 8.
    if (between == Between::cubic)
        return glm::hermite(value(last), values[last * 3 + 2] * span, value(next), values[next * 3] * span, part);
    if (moves != Moves::rotation) return glm::mix(value(last), value(next), part);
    Quaternion turned = glm::slerp(asRotation(value(last)), asRotation(value(next)), part);
    return {turned.x, turned.y, turned.z, turned.w};
}

float SkeletonClip::length() const {
    float length = AnimationClip::length();
    // Relies on each channel having at least one key.
    for (const BoneChannel& channel : channels) length = std::max(length, channel.times.back());
    return length;
}

void SkeletonClip::eachField(const SceneObject& object, float time, const TakeField& take) const {
    for (const BoneChannel& channel : channels) {
        Ref<Component> moved = object.transform().find(channel.path);
        // The path leads to a transform, but blend shapes belong to the renderer beside it. A
        // channel that finds no target is skipped.
        if (moved && channel.moves == BoneChannel::Moves::blendShape)
            moved = moved->sceneObject().get<SkinnedMeshRenderer>();
        if (moved) take({std::move(moved), channel.moves, channel.blendShape}, valueOf(channel, time));
    }
    AnimationClip::eachField(object, time, take);
}

void SkeletonClip::describe(ClassOf<SkeletonClip>& it) { it.extends<AnimationClip>(); }
DORVO_CLASS(SkeletonClip);

}  // namespace dorvo
