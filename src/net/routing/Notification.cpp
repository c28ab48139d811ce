/*
 * Carries a name, a body and an optional type from the sender to the commands, and can be refilled
 * through `renew` to serve for another message. Whoever keeps the object beyond its handling may
 * therefore find other contents in it.
 */
#include "net/routing/Notification.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void Notification::renew(const std::string& newName, Value newBody) {
    name = newName;
    body = std::move(newBody);
    // Without this the new message would show the type of the one before.
    type.reset();
}

std::string Notification::toText() const {
    // A missing body or type is written as "null", so an empty text can be told from none.
    return "Notification Name: " + name + "\nBody:" + (body.isNone() ? "null" : body.toText()) +
           "\nType:" + type.value_or("null");
}

void Notification::describe(ClassOf<Notification>& it) {
    it.extends<Object>();
    it.constructor<std::string, Value, std::optional<std::string>>();
    it.operation("getName", &Notification::getName);
    it.operation("getBody", &Notification::getBody);
    it.operation("setBody", &Notification::setBody);
    it.operation("getType", &Notification::getType);
    it.operation("setType", &Notification::setType);
    it.operation("toString", &Notification::toText);
    it.holds(&Notification::body);
}
DORVO_CLASS(Notification);

}  // namespace dorvo
