#include "engine/models/SkeletonClip.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/gtx/spline.hpp>

#include "engine/models/SkinnedMeshRenderer.h"

namespace dorvo {
namespace {

Quaternion asRotation(Vector4 parts) { return glm::normalize(Quaternion(parts.w, parts.x, parts.y, parts.z)); }

void lead(Transform& bone, const BoneChannel& channel, Vector4 value, float weight) {
    switch (channel.moves) {
        case BoneChannel::Moves::position:
            return bone.setLocalPosition(glm::mix(bone.localPosition(), Vector3(value), weight));
        case BoneChannel::Moves::scale:
            return bone.setLocalScale(glm::mix(bone.localScale(), Vector3(value), weight));
        case BoneChannel::Moves::rotation:
            return bone.setLocalRotation(weight < 1 ? glm::slerp(bone.localRotation(), asRotation(value), weight)
                                                    : asRotation(value));
        case BoneChannel::Moves::blendShape:
            if (auto* skin = bone.sceneObject().get<SkinnedMeshRenderer>())
                skin->setBlendShapeWeight(channel.blendShape,
                                          glm::mix(skin->blendShapeWeight(channel.blendShape), value.x * 100, weight));
    }
}

}  // namespace

Vector4 BoneChannel::at(float time) const {
    auto value = [this](std::size_t key) { return values[between == Between::cubic ? key * 3 + 1 : key]; };
    const std::size_t next = std::ranges::upper_bound(times, time) - times.begin();
    if (next == 0) return value(0);
    const std::size_t last = next - 1;
    if (next == times.size() || between == Between::step) return value(last);
    const float span = times[next] - times[last], part = (time - times[last]) / span;
    if (between == Between::cubic)
        return glm::hermite(value(last), values[last * 3 + 2] * span, value(next), values[next * 3] * span, part);
    if (moves != Moves::rotation) return glm::mix(value(last), value(next), part);
    Quaternion turned = glm::slerp(asRotation(value(last)), asRotation(value(next)), part);
    return {turned.x, turned.y, turned.z, turned.w};
}

float SkeletonClip::length() const {
    float length = AnimationClip::length();
    for (const BoneChannel& channel : channels) length = std::max(length, channel.times.back());
    return length;
}

void SkeletonClip::apply(const SceneObject& object, float time, float weight) const {
    for (const BoneChannel& channel : channels)
        if (Ref<Transform> bone = object.transform().find(channel.path)) lead(*bone, channel, channel.at(time), weight);
    AnimationClip::apply(object, time, weight);
}

void SkeletonClip::describe(ClassOf<SkeletonClip>& it) { it.extends<AnimationClip>(); }
DORVO_CLASS(SkeletonClip);

}  // namespace dorvo
