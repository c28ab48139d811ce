/*
 * Passes animation events on to Lua. `setAnimEvent` finds the `AnimEvents` and gives each of its
 * callback slots a forwarder, which adds the event's script name and ends in `callBindFun`, where
 * the stored proxy id joins the call.
 */
#include "effects/cutscenes/AnimEventsCallback.h"

#include <utility>

#include "effects/cutscenes/AnimEvents.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {

template <std::size_t kind>
void AnimEventsCallback::forward(const std::string& argument, const std::string& roleId) {
    callBindFun(AnimEvents::kinds[kind].toScripts, argument, roleId);
}

std::vector<AnimEventsCallback::Forwarder> AnimEventsCallback::forwarders() {
    // Makes one forwarder for each index, in the order of `kinds`. Both loops over this list count
    // along with it, so the order must stay the same.
    auto listed = []<std::size_t... kind>(std::index_sequence<kind...>) {
        return std::vector<Forwarder>{&AnimEventsCallback::forward<kind>...};
    };
    return listed(std::make_index_sequence<AnimEvents::kindCount>());
}

void AnimEventsCallback::setAnimEvent(std::int32_t proxyId, const std::string& sceneName) {
    proxyid = proxyId;
    scene = sceneName;
    // Searched for only until it is found; later calls reuse it and bind the slots again.
    if (Ref<Transform> cam = evt ? nullptr : transform().find("cam")) evt = cam->sceneObject().get<AnimEvents>();
    if (!evt) return;
    for (std::size_t kind = 0; Forwarder forwarder : forwarders()) evt->callbacks[kind++] = {this, forwarder};
}

void AnimEventsCallback::setAnimClear() {
    // `evt` itself is kept, so `setAnimEvent` can bind again without a search.
    if (evt) evt->callbacks = {};
}

void AnimEventsCallback::callBindFun(const std::string& event, const std::string& argument, const std::string& roleId) {
    DorvoCallLuaTool::callLua("DorvoLuaHooks.setAnimEvent", proxyid, event, argument, roleId);
}

void AnimEventsCallback::describe(ClassOf<AnimEventsCallback>& it) {
    it.extends<Component>();
    it.operation("setAnimEvent", &AnimEventsCallback::setAnimEvent);
    it.operation("setAnimClear", &AnimEventsCallback::setAnimClear);
    it.operation("callBindFun", &AnimEventsCallback::callBindFun);
    for (std::size_t kind = 0; Forwarder forwarder : forwarders())
        it.operation(AnimEvents::kinds[kind++].toScripts, forwarder);
    it.property("proxyid", &AnimEventsCallback::proxyid);
    it.property("scene", &AnimEventsCallback::scene);
    it.holds(&AnimEventsCallback::evt);
}
DORVO_CLASS(AnimEventsCallback);

}  // namespace dorvo
