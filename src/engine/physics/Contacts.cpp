/*
 * Works out in each physics step which colliders overlap and tells the listeners beside them what
 * began, goes on or ended. findBodies takes the shapes, findNeighbours narrows them down to pairs
 * whose boxes meet, and overlapBetween settles each pair exactly. step compares the result with
 * that of the step before, kept in lasting, and tellAll passes each difference on. A pair in which
 * both sides listen yields two contacts, one as each sees it.
 */
#include "engine/physics/Contacts.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/vector_relational.hpp>
#include <tuple>
#include <vector>

#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/scene/Running.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

using Phase = ContactListener::Phase;

/// As one of the two sees it.
struct Contact {
    // Says whether two steps saw the same contact. When isTrigger flips between them the key
    // changes, so the listener gets an exit of the old kind and an enter of the new.
    auto key() const { return std::tuple(own.behind(), other.behind(), isTrigger); }

    Ref<SceneObject> object;  // its listeners outlive the collider
    Ref<Collider> own, other;
    bool isTrigger;
    Overlap where;
};
// The contacts of the latest step. An exit is told from here, with the point and normal that were
// last found.
std::vector<Contact> lasting;

/// Between two meshes the box around the smaller one stands for it.
std::optional<Overlap> overlapBetween(const Collider& own, const Shape& ownShape, const Collider& other,
                                      const Shape& otherShape) {
    if (own.fillsShape()) return other.fillsShape() ? overlap(ownShape, otherShape) : other.overlapOf(ownShape);
    // Of two meshes, own is the box only if it is strictly smaller. Otherwise the other one is,
    // and own's triangles are searched.
    if (!other.fillsShape() && ownShape.reach() < otherShape.reach()) return other.overlapOf(ownShape);
    std::optional<Overlap> where = own.overlapOf(otherShape);
    // Here the other shape was tested against own, so the normal points away from own and has to
    // be turned round.
    if (where) where->normal = -where->normal;
    return where;
}

/// A collider, with how far it reaches along the world's axes.
struct Body {
    explicit Body(Collider& collider, std::size_t place) : collider(&collider), place(place), shape(collider.shape()) {
        // Each half edge adds its part to every world axis: halves (1, 0, 0) and (0, 2, 0) with
        // radius 0.5 reach 1.5, 2.5 and 0.5.
        Vector3 reach(shape.radius);
        for (Vector3 half : shape.halves) reach += glm::abs(half);
        lowest = shape.center - reach, highest = shape.center + reach;
    }
    bool meets(const Body& other) const {
        return glm::all(glm::lessThanEqual(lowest, other.highest)) &&
               glm::all(glm::lessThanEqual(other.lowest, highest));
    }

    Collider* collider;
    std::size_t place;  // among all that run
    Shape shape;
    Vector3 lowest, highest;
    bool listens = false;
};

std::vector<Body> findBodies() {
    std::vector<Body> bodies;
    const std::vector<Collider*>& colliders = Running<Collider>::all();
    auto listens = [](const Collider* one) { return !one->isDying() && one->sceneObject().get<ContactListener>(); };
    // Without a listener no shape is computed at all.
    if (std::ranges::none_of(colliders, listens)) return bodies;
    for (std::size_t i = 0; i < colliders.size(); ++i) {
        if (colliders[i]->isDying()) continue;
        Body& body = bodies.emplace_back(*colliders[i], i);
        body.listens = listens(colliders[i]);
        // A NaN among the bounds would break the order that the sort by lowest.x relies on.
        if (!isFinite(body.lowest) || !isFinite(body.highest)) bodies.pop_back();
    }
    return bodies;
}

/// Each listener with what is near it, in the order in which they were switched on. The bodies are passed from left to
/// right, so that each is compared only with those that reach so far.
std::vector<std::pair<const Body*, const Body*>> findNeighbours(std::vector<Body>& bodies) {
    // The pairs point into bodies, so the caller must keep that vector unchanged while it uses
    // them.
    std::vector<std::pair<const Body*, const Body*>> pairs;
    std::ranges::sort(bodies, {}, [](const Body& one) { return one.lowest.x; });
    std::vector<const Body*> listeners, others;
    for (const Body& body : bodies) {
        auto compareWith = [&](std::vector<const Body*>& passed) {
            // Bodies come by rising lowest.x, so one that ends before this one begins can't meet a
            // later one either. With spans 0 to 2, 1 to 3 and 2.5 to 4, the first is dropped when
            // the third comes.
            std::erase_if(passed, [&](const Body* one) { return one->highest.x < body.lowest.x; });
            for (const Body* one : passed) {
                if (!one->meets(body) || &one->collider->sceneObject() == &body.collider->sceneObject()) continue;
                if (one->listens) pairs.emplace_back(one, &body);
                if (body.listens) pairs.emplace_back(&body, one);
            }
        };
        compareWith(listeners);
        // Two bodies that both don't listen are never compared, which keeps a large silent scene
        // cheap.
        if (body.listens) compareWith(others);
        (body.listens ? listeners : others).push_back(&body);
    }
    // The sweep finds pairs in an order that changes as things move. Sorting by place makes the
    // order of calls independent of position.
    std::ranges::sort(pairs, {}, [](const auto& pair) { return std::pair(pair.first->place, pair.second->place); });
    return pairs;
}

std::vector<Contact> findAll() {
    std::vector<Contact> found;
    std::vector<Body> bodies = findBodies();
    for (auto [own, other] : findNeighbours(bodies))
        if (std::optional<Overlap> where = overlapBetween(*own->collider, own->shape, *other->collider, other->shape))
            found.push_back({own->collider->owner(), own->collider, other->collider,
                             own->collider->isTrigger || other->collider->isTrigger, *where});
    return found;
}

void tell(ContactListener& listener, const Contact& contact, Phase phase) {
    if (contact.isTrigger) return listener.onTrigger(phase, contact.other);
    // Made anew for each listener and phase, so none shares its record with another.
    Ref<Collision> collision = create<Collision>();
    collision->collider = contact.other;
    collision->point = contact.where.point;
    collision->normal = contact.where.normal;
    listener.onCollision(phase, collision);
}

void tellAll(const Contact& contact, Phase phase) {
    if (!contact.object) return;
    // Goes through a copy, since a listener may add or remove components. isRunning is asked just
    // before each call, so one that an earlier listener switched off is left out.
    for (const Ref<Component>& component : std::vector(contact.object->components()))
        if (auto* listener = dynamic_cast<ContactListener*>(component.get()); listener && component->isRunning())
            World::guard("contact", component.behind(), [&] { tell(*listener, contact, phase); });
}

auto keysOf(const std::vector<Contact>& contacts) {
    std::vector<decltype(lasting.front().key())> keys;
    for (const Contact& one : contacts) keys.push_back(one.key());
    // Sorted for the binary searches in step.
    std::ranges::sort(keys);
    return keys;
}

}  // namespace

void Contacts::step() {
    // The static is set up in the first step only, so the clearing is registered once.
    [[maybe_unused]] static bool isEmptied = (Object::atEnd([] { lasting.clear(); }), true);
    // The new contacts are in place before any listener is called.
    std::vector<Contact> before = std::exchange(lasting, findAll());
    // Both lists of keys are taken before the first call, so what listeners do can't change a
    // phase in this step.
    const auto keysBefore = keysOf(before), keysNow = keysOf(lasting);
    // Every exit comes before the first enter or stay. A key found only before is an exit, one
    // found only now an enter, and one in both a stay.
    for (const Contact& contact : before)
        if (!std::ranges::binary_search(keysNow, contact.key())) tellAll(contact, Phase::exit);
    for (const Contact& contact : lasting)
        tellAll(contact, std::ranges::binary_search(keysBefore, contact.key()) ? Phase::stay : Phase::enter);
}

}  // namespace dorvo
