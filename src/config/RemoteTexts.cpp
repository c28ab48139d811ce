/*
 * Rewrites one field in place: true becomes "1", false "0", and an object is dropped. Values of
 * other kinds stay untouched.
 */
#include "config/RemoteTexts.h"

#include "engine/log/Log.h"

namespace dorvo {

void makeRemoteText(Dictionary& fields, const std::string& name) {
    const Value value = fields.get(name);
    if (value.kind() == Value::Kind::flag) {
        fields.set(name, value == Value(true) ? "1" : "0");
    } else if (value.kind() == Value::Kind::object) {
        log::warning("ClientConfig: " + name + " is no text, and is passed over");
        fields.remove(name);
    }
}

}  // namespace dorvo
