#pragma once
#include <optional>
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

/// A message under its name, on its way to the commands. From a connection, its body is the received record.
class Notification : public Object {
public:
    static void describe(ClassOf<Notification>& it);
    Notification(std::string name, Value body, std::optional<std::string> type = {})
        : name(std::move(name)), body(std::move(body)), type(std::move(type)) {}

    /// Makes it another message, without a type.
    void renew(const std::string& newName, Value newBody);

    const std::string& getName() const { return name; }
    const Value& getBody() const { return body; }
    void setBody(const Value& value) { body = value; }
    const std::optional<std::string>& getType() const { return type; }
    void setType(const std::optional<std::string>& text) { type = text; }
    std::string toText() const override;

private:
    std::string name;
    Value body;
    std::optional<std::string> type;
};

}  // namespace dorvo
