#pragma once
#include <map>
#include <optional>

#include "engine/scene/Component.h"

namespace dorvo {

class SceneObject;

/// On an animated object: takes the calls that its clips make, such as "skill1hit" or "playSound", and hands them on.
/// One that comes again in the same frame with the same argument is dropped.
class AnimEvents : public Component {
public:
    static void describe(ClassOf<AnimEvents>& it);
    /// Told the name by which scripts know the event, its argument and the role.
    using EventCallback = Callback<void(const std::string&, const std::string&, const std::string&)>;

    /// Calls an operation on the components of `roleObj` with the value, "@" and the role.
    void sendAppEvent(const std::string& operation, const std::string& value);
    const std::string& getRoleId() const { return roleId; }

    void dropListeners() override { onEvent = nullptr; }

    std::string roleId;
    Ref<SceneObject> roleObj;
    EventCallback onEvent;

private:
    template <std::size_t event>
    void take(std::optional<std::string> argument) {
        deliver(event, argument.value_or(""));
    }
    void deliver(std::size_t event, const std::string& argument);

    std::map<std::size_t, std::pair<std::int64_t, std::string>> last_;  // frame and argument, by event
};

}  // namespace dorvo
