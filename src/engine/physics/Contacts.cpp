#include "engine/physics/Contacts.h"

#include <algorithm>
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
    bool isSame(const Contact& that) const {
        return own.behind() == that.own.behind() && other.behind() == that.other.behind() &&
               isTrigger == that.isTrigger;
    }

    Ref<SceneObject> object;  // its listeners outlive the collider
    Ref<Collider> own, other;
    bool isTrigger;
    Overlap where;
};
std::vector<Contact> lasting;

/// Between two meshes the box around the smaller one stands for it.
std::optional<Overlap> overlapBetween(const Collider& own, const Shape& ownShape, const Collider& other,
                                      const Shape& otherShape) {
    if (own.fillsShape()) return other.fillsShape() ? overlap(ownShape, otherShape) : other.overlapOf(ownShape);
    if (!other.fillsShape() && ownShape.reach() < otherShape.reach()) return other.overlapOf(ownShape);
    std::optional<Overlap> where = own.overlapOf(otherShape);
    if (where) where->normal = -where->normal;
    return where;
}

std::vector<Contact> findAll() {
    std::vector<Contact> found;
    const std::vector<Collider*>& colliders = Running<Collider>::all();
    std::vector<Shape> shapes;
    for (std::size_t i = 0; i < colliders.size(); ++i) {
        Collider* own = colliders[i];
        if (own->isDying() || !own->sceneObject().get<ContactListener>()) continue;
        if (shapes.empty())
            for (Collider* collider : colliders) shapes.push_back(collider->shape());
        for (std::size_t k = 0; k < colliders.size(); ++k) {
            Collider* other = colliders[k];
            if (other->isDying() || &other->sceneObject() == &own->sceneObject()) continue;
            if (std::optional<Overlap> where = overlapBetween(*own, shapes[i], *other, shapes[k]))
                found.push_back({own->owner(), own, other, own->isTrigger || other->isTrigger, *where});
        }
    }
    return found;
}

void tell(ContactListener& listener, const Contact& contact, Phase phase) {
    if (contact.isTrigger) return listener.onTrigger(phase, contact.other);
    Ref<Collision> collision = create<Collision>();
    collision->collider = contact.other;
    collision->point = contact.where.point;
    collision->normal = contact.where.normal;
    listener.onCollision(phase, collision);
}

void tellAll(const Contact& contact, Phase phase) {
    if (!contact.object) return;
    for (const Ref<Component>& component : std::vector(contact.object->components()))
        if (auto* listener = dynamic_cast<ContactListener*>(component.get()); listener && component->isRunning())
            World::guard("contact", component.behind(), [&] { tell(*listener, contact, phase); });
}

bool isAmong(const std::vector<Contact>& contacts, const Contact& contact) {
    return std::ranges::any_of(contacts, [&](const Contact& one) { return one.isSame(contact); });
}

}  // namespace

void Contacts::step() {
    [[maybe_unused]] static bool isEmptied = (Object::atEnd([] { lasting.clear(); }), true);
    std::vector<Contact> before = std::exchange(lasting, findAll());
    for (const Contact& contact : before)
        if (!isAmong(lasting, contact)) tellAll(contact, Phase::exit);
    for (const Contact& contact : lasting) tellAll(contact, isAmong(before, contact) ? Phase::stay : Phase::enter);
}

}  // namespace dorvo
