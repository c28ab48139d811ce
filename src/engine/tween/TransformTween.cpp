/*
 * Animates a transform's position, angles or scale. Each factory stores a plan, which runs when
 * the tween is first shown and reads the object as it is then; the way it returns serves from
 * there on. Straight ways are written to the object directly, while shakes and punches go through
 * an excursion, which adds an offset for the drawing and takes it back.
 */
#include "engine/tween/TransformTween.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <vector>

#include "engine/time/Clock.h"

namespace dorvo {
namespace {

using Moved = TransformTween::Property;

Vector3 read(const Transform& object, Moved property) {
    switch (property) {
        case Moved::position: return object.position();
        case Moved::localPosition: return object.localPosition();
        case Moved::localAngles: return object.localEulerAngles();
        default: return object.localScale();
    }
}

void write(Transform& object, Moved property, Vector3 value) {
    switch (property) {
        case Moved::position: return object.setPosition(value);
        case Moved::localPosition: return object.setLocalPosition(value);
        case Moved::localAngles: return object.setLocalEulerAngles(value);
        case Moved::scale: return object.setLocalScale(value);
    }
}

int swingsOf(std::int32_t vibrato, float duration) {
    // Ten swings a second over 0.5 seconds make 5. At least 2 are needed for one offset between
    // the two zeros, and the product is clamped as a double, before the cast to int could
    // overflow.
    return static_cast<int>(std::clamp(vibrato * static_cast<double>(duration), 2.0, 10'000.0));
}

Ref<Tween> swing(const Ref<Transform>& target, Moved property, std::vector<Vector3> offsets, float duration) {
    offsets.insert(offsets.begin(), Vector3(0));
    offsets.emplace_back(0);
    // The plan captures the parts and not a finished Swing, which holds a unique_ptr:
    // std::function needs something that can be copied.
    return create<TransformTween>(target, duration,
                                  [=](Transform&) { return TransformTween::Swing{property, offsets}; });
}

void show(const TransformTween::Swing& swing, Transform& object, float part) {
    float place = std::clamp(part, 0.0f, 1.0f) * static_cast<float>(swing.offsets.size() - 1);
    // With 5 offsets, part 0.6 gives place 2.4: index 2, and 40% of the way to offset 3. At part 1
    // the place is 4, and the limit of 3 keeps index + 1 within the list.
    std::size_t index = std::min(static_cast<std::size_t>(place), swing.offsets.size() - 2);
    Vector3 offset = glm::mix(swing.offsets[index], swing.offsets[index + 1], place - static_cast<float>(index));
    if (offset == Vector3(0)) return swing.excursion->end();
    // The offset is added to what the property holds when the excursion leaves, not to a value
    // noted at the start, so other movements of the object are kept.
    swing.excursion->lead(object, [property = swing.property, offset](Transform& away) {
        write(away, property, read(away, property) + offset);
    });
}

}  // namespace

TransformTween::TransformTween(const Ref<Transform>& target, float duration, Plan plan)
    : Tween(target, duration), plan_(std::move(plan)) {}

void TransformTween::show(float part) {
    if (const Line* line = std::get_if<Line>(&way_)) [[likely]]
        return write(target<Transform>(), line->property, glm::mix(line->start, line->end, part));
    showOtherWay(part);
}

void TransformTween::kill() {
    // A killed tween isn't shown again, so the object has to be brought back here.
    if (const Swing* swing = std::get_if<Swing>(&way_)) swing->excursion->end();
    Tween::kill();
}

[[gnu::noinline]] void TransformTween::showOtherWay(float part) {
    if (const Swing* swing = std::get_if<Swing>(&way_)) return dorvo::show(*swing, target<Transform>(), part);
    // show() has dealt with Line, so this is a Show. While it is empty, the plan hasn't run: it
    // fills `way_`, and show() starts over with the result.
    if (const Show* shown = std::get_if<Show>(&way_); *shown) return (*shown)(target<Transform>(), part);
    way_ = plan_(target<Transform>());
    show(part);
}

Ref<Tween> TransformTween::to(const Ref<Transform>& target, Property property, Vector3 end, float duration) {
    return create<TransformTween>(target, duration,
                                  [=](Transform& first) -> Way { return Line{property, read(first, property), end}; });
}

Ref<Tween> TransformTween::rotate(const Ref<Transform>& target, Vector3 angles, float duration, RotateMode mode,
                                  Vector3 knownStart) {
    return create<TransformTween>(target, duration, [=](Transform& first) -> Way {
        Quaternion own = first.localRotation(), inWorld = first.rotation();
        // Multiplied on the right, the turn is about the object's own axes; on the left, as below,
        // about the world's. The angles are scaled before they become a quaternion, so 720 degrees
        // really are two turns.
        if (mode == RotateMode::localAxisAdd)
            return
                [=](Transform& object, float part) { object.setLocalRotation(own * fromEulerAngles(angles * part)); };
        if (mode == RotateMode::worldAxisAdd)
            return [=](Transform& object, float part) { object.setRotation(fromEulerAngles(angles * part) * inWorld); };
        // A quaternion and its negative are the same rotation, hence the absolute value.
        bool isKnown = std::abs(glm::dot(own, fromEulerAngles(knownStart))) > 0.999999f;
        Vector3 start = isKnown ? knownStart : first.localEulerAngles(), way = angles - start;
        if (mode == RotateMode::fast)
            for (int axis = 0; axis < 3; ++axis) way[axis] = std::remainder(way[axis], 360.0f);
        return Line{Moved::localAngles, start, start + way};
    });
}

Ref<Tween> TransformTween::shake(const Ref<Transform>& target, Property property, const Shaking& shaking,
                                 float duration) {
    int swings = swingsOf(shaking.vibrato, duration);
    std::vector<Vector3> offsets;
    float angle = Random::between(0, 360);
    // One offset fewer than swings, because the zeros at both ends complete the stretches: 5
    // swings have 4 offsets. Fading out, these have strengths 1, 0.8, 0.6 and 0.4.
    for (int i = 0; i < swings - 1; ++i) {
        angle += 180 + Random::between(-shaking.randomness, shaking.randomness);
        float turn = glm::radians(angle), left = shaking.fadeOut ? 1 - static_cast<float>(i) / swings : 1;
        offsets.push_back(Vector3(std::cos(turn), std::sin(turn), i % 2 ? -1 : 1) * shaking.strength * left);
    }
    return swing(target, property, offsets, duration);
}

Ref<Tween> TransformTween::punchScale(const Ref<Transform>& target, Vector3 punch, std::int32_t vibrato,
                                      float elasticity, float duration) {
    int swings = swingsOf(vibrato, duration);
    std::vector<Vector3> offsets;
    // With 5 swings and an elasticity of 0.5 the factors are 1, -0.4, 0.6 and -0.2.
    for (int i = 0; i < swings - 1; ++i)
        offsets.push_back(punch * (1 - static_cast<float>(i) / swings) *
                          (i % 2 ? -std::clamp(elasticity, 0.0f, 1.0f) : 1));
    return swing(target, Moved::scale, offsets, duration);
}

void TransformTween::describe(ClassOf<TransformTween>& it) { it.extends<Tween>(); }
DORVO_CLASS(TransformTween);

}  // namespace dorvo
