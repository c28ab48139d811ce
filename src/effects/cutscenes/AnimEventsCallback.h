#pragma once
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class AnimEvents;

/// Turns each event of the `AnimEvents` on its child "cam" into a call of "DorvoLuaHooks.setAnimEvent".
class AnimEventsCallback : public Component {
public:
    static void describe(ClassOf<AnimEventsCallback>& it);

    /// Before the role's clips play.
    void setAnimEvent(std::int32_t proxyId, const std::string& scene);
    void setAnimClear();
    void callBindFun(const std::string& event, const std::string& argument, const std::string& roleId);

    void dropListeners() override { setAnimClear(); }

    std::int32_t proxyid = 0;
    std::string scene;

private:
    /// The operation that hands on one kind of event. It has the name by which the scripts know that.
    template <std::size_t kind>
    void forward(const std::string& argument, const std::string& roleId);
    using Forwarder = void (AnimEventsCallback::*)(const std::string&, const std::string&);
    static std::vector<Forwarder> forwarders();

    Ref<AnimEvents> evt;
};

}  // namespace dorvo
