/*
 * Moves a capsule through the colliders around it without letting it rest inside them. move
 * gathers the obstacles once, then advances stride by stride, and after each one pushOut shifts
 * the body out of what it overlaps and takes the blocked part out of the stride. They share a Way,
 * which lives for one move and collects the hits. The transform is set once, after the last
 * stride, and only then are listeners told, so they find the object at its new place.
 */
#include "engine/physics/CharacterController.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/physics/Collision.h"
#include "engine/scene/Running.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

constexpr float skin = 0.01f;
constexpr int mostStrides = 10'000;  // a longer move is cut short
constexpr int mostPushes = 4;        // in a corner each wall pushes it into the next

}  // namespace

/// One move. It goes in strides of half its radius, so it never gets past the middle of anything unseen.
struct CharacterController::Way {
    struct Obstacle {
        std::optional<Overlap> overlapOf(const Shape& body) const {
            // A collider that fills its shape is tested against the shape taken at the start of
            // the move. Others have to look at their triangles.
            return collider->fillsShape() ? overlap(body, shape) : collider->overlapOf(body);
        }

        Ref<Collider> collider;
        Shape shape;
        bool wasHit = false;
    };

    void findObstacles(const Transform& own, float reach) {
        for (Collider* other : Running<Collider>::all()) {
            if (other->isTrigger || other->isDying() || other->isPartOf(own)) continue;
            Shape shape = other->shape();
            if (glm::distance(shape.center, start) < reach + shape.reach()) obstacles.push_back({other, shape});
        }
    }

    Shape body;
    // start and direction stay as they were, while stride loses whatever a surface blocks.
    Vector3 start, direction, stride;
    std::vector<Obstacle> obstacles;
    std::vector<Ref<ControllerColliderHit>> hits;
};

Shape CharacterController::shape() const {
    Shape shape = CapsuleCollider::shape();
    // Only outside callers get the skin. move works with the bare capsule, so it comes to rest
    // with the skin reaching into what it touches.
    shape.radius += skin;
    return shape;
}

std::int32_t CharacterController::move(Vector3 motion) {
    float length = finite(glm::length(motion), "a motion");
    flags_ = 0;
    if (!isRunning()) return 0;
    Shape body = CapsuleCollider::shape();
    // The skin as a lower bound keeps a radius of 0 from dividing by zero.
    float longest = std::max(body.radius, skin) / 2;
    // With radius 0.5 a stride is at most 0.25, so a move of 1 takes 4. No motion still takes one,
    // so that the body is tested and pushed out where it stands.
    int strides = static_cast<int>(std::clamp(std::ceil(length / longest), 1.0f, float(mostStrides)));
    Vector3 direction = length > 0 ? motion / length : Vector3(0);
    // When the number of strides is capped, length / strides would exceed the longest stride and
    // could skip a thin wall, hence the minimum.
    Way way{body, body.center, direction, direction * std::min(length / strides, longest)};
    way.findObstacles(transform(), body.reach() * 2 + length);
    do {
        way.body.center += way.stride;
        pushOut(way);
    } while (--strides > 0 && way.stride != Vector3(0));
    // Adds the shift of the capsule's middle, so its offset from the object is kept.
    transform().setPosition(transform().position() + (way.body.center - way.start));

    std::int32_t flags = flags_;  // a listener may move it again
    for (const Ref<ControllerColliderHit>& hit : way.hits) tell(hit);
    return flags;
}

void CharacterController::pushOut(Way& way) {
    bool wasPushed = true;
    // Ends early after a round in which nothing overlapped.
    for (int round = 0; round < mostPushes && std::exchange(wasPushed, false); ++round)
        for (Way::Obstacle& obstacle : way.obstacles) {
            std::optional<Overlap> where = obstacle.overlapOf(way.body);
            if (!where) continue;
            wasPushed = true;
            std::int32_t side = sideOf(where->normal);
            flags_ |= side;
            // Straight up from the ground, or it would creep down every slope.
            Vector3 out = side == below ? Vector3(0, 1, 0) : where->normal;
            // Going straight up takes more than the depth to get clear: with normal.y 0.8 and
            // depth 0.1 it rises 0.125. sideOf allows slopes of 70 degrees at most, which keeps
            // the divisor well above zero.
            way.body.center += out * (where->depth / glm::dot(out, where->normal));
            // Only motion into the surface is removed: on the ground (0.2, -0.1, 0) becomes (0.2,
            // 0, 0). The rest carries on in later strides, which makes it slide.
            way.stride -= out * std::min(glm::dot(way.stride, out), 0.0f);

            // One hit for each collider in a move, though it may push the body many times.
            if (std::exchange(obstacle.wasHit, true)) continue;
            ControllerColliderHit& hit = *way.hits.emplace_back(create<ControllerColliderHit>());
            hit.controller = this;
            hit.collider = obstacle.collider;
            hit.point = where->point + where->normal * where->depth;
            hit.normal = where->normal;
            hit.moveDirection = way.direction;
            // The straight distance from the start, after this push, and not the length of the
            // path.
            hit.moveLength = glm::distance(way.start, way.body.center);
        }
}

std::int32_t CharacterController::sideOf(Vector3 normal) const {
    // At the default 45 degrees level is about 0.71, so a normal.y of 0.8 is below, -0.8 above and
    // 0 sides. A limit of 0 would demand a normal.y of 1, which rounding can miss.
    float level = std::cos(glm::radians(std::clamp(slopeLimit, 1.0f, 70.0f)));
    return normal.y >= level ? below : normal.y <= -level ? above : sides;
}

void CharacterController::tell(const Ref<ControllerColliderHit>& hit) {
    Ref<SceneObject> object = owner();
    if (!object) return;
    for (const Ref<ControllerListener>& listener : object->getAll<ControllerListener>())
        if (listener) World::guard("controller hit", listener.object(), [&] { listener->onControllerHit(hit); });
}

void CharacterController::describe(ClassOf<CharacterController>& it) {
    it.extends<CapsuleCollider>();
    it.field("slopeLimit", &CharacterController::slopeLimit);
    it.property("collisionFlags", &CharacterController::collisionFlags);
    it.property("isGrounded", &CharacterController::isGrounded);
    it.operation("Move", &CharacterController::move);
}
DORVO_CLASS(CharacterController);

}  // namespace dorvo
