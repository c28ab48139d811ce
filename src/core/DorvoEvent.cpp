/*
 * Delivers events to listeners in native code and in scripts, and keeps the recent ones for
 * scripts to fetch. `Execute` runs on the listener's record and gets the sent event as its
 * argument. It prefers the callback and turns to the proxy id only without one. On the proxy way a
 * script is usually told just a number from `cacheEvent`, and gets the event by passing that to
 * `getCurrEvent`.
 */
#include "core/DorvoEvent.h"

#include "core/DorvoBehaviour.h"
#include "core/DorvoDebug.h"
#include "engine/script/ScriptFunction.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {
namespace {

/// What the callback would do, without making a list of values first: most listeners are the scripts'.
void tellScript(const ScriptFunction& listener, DorvoEvent& event) {
    // If the call can't be begun, nothing may be pushed, so the test comes first.
    ScriptCall call(listener);
    if (!call) return;
    call.push(event);
    call.run();
}

}  // namespace

// `constinit` makes the empty list ready before any initializer that runs at start-up could touch
// it.
constinit std::vector<Ref<DorvoEvent>> DorvoEvent::cachelist;

DorvoEvent::DorvoEvent(const std::string& name, const Value& data, const Value& data2)
    : name(name), data(data), data2(data2) {}

void DorvoEvent::Execute(DorvoEvent& event) {
    if (mCachedCallback) {
        // What stands behind the callback decides: a script function takes the short way, and a
        // `DorvoBehaviour` may refuse through `doEventListener`, which leaves only a warning. Any
        // other target is called directly.
        Object* target = mCachedCallback.target().behind();
        if (target && target->classInfo().isA(classOf<ScriptFunction>()))
            return tellScript(static_cast<ScriptFunction&>(*target), event);
        if (target && target->classInfo().isA(classOf<DorvoBehaviour>()) &&
            !static_cast<DorvoBehaviour*>(target)->doEventListener()) {
            DorvoDebug::LogWarning("DorvoEvent,", event.name);
            return;
        }
        mCachedCallback(event);
    } else if (mCachedCallbackProxyId > 0) {
        // This reference also keeps the event alive during the script call when it is passed
        // itself.
        Ref<DorvoEvent> sent(&event);
        if (flag1)
            DorvoCallLuaTool::callLua("LuaDataProxy.callFunc_event", mCachedCallbackProxyId, cacheEvent(sent));
        else
            DorvoCallLuaTool::callLua("LuaDataProxy.callFunc_event", mCachedCallbackProxyId, sent);
    }
}

std::int32_t DorvoEvent::cacheEvent(const Ref<DorvoEvent>& event) {
    // The number alone isn't enough: an event that was pushed out still carries its old one, so
    // the list is searched for the event itself. If it is gone, it gets a new number below.
    if (flag3 && event->index > 0)
        for (const Ref<DorvoEvent>& recent : cachelist)
            if (recent == event) return event->index;
    event->index = ++cacheEvt_total;
    // The check comes before the new event is added, so with `max_total` 10 the list settles at
    // 11. One event at most goes per call, so lowering the limit doesn't shrink the list at once.
    // Taking a negative limit as 0 keeps `erase` from running on an empty list.
    if (static_cast<std::int32_t>(cachelist.size()) > std::max(max_total, 0)) cachelist.erase(cachelist.begin());
    cachelist.push_back(event);
    return event->index;
}

Ref<DorvoEvent> DorvoEvent::getCurrEvent(std::int32_t index) {
    for (const Ref<DorvoEvent>& recent : cachelist)
        if (recent->index == index) return recent;
    return nullptr;
}

void DorvoEvent::describe(ClassOf<DorvoEvent>& it) {
    it.extends<Object>();
    it.constructor<std::string>();
    it.constructor<std::string, Value>();
    it.constructor<std::string, Value, Value>();
    it.operation("Execute", &DorvoEvent::Execute);
    it.function("getCurrEvent", &DorvoEvent::getCurrEvent);
    it.function("EventCallback", &ScriptFunction::bind);
    it.property("mCachedCallback", &DorvoEvent::mCachedCallback);
    it.property("mCachedCallbackProxyId", &DorvoEvent::mCachedCallbackProxyId);
    it.property("index", &DorvoEvent::index);
    it.property("time", &DorvoEvent::time);
    it.property("name", &DorvoEvent::name);
    it.property("data", &DorvoEvent::data);
    it.property("data2", &DorvoEvent::data2);
    it.property("data3", &DorvoEvent::data3);
    it.property("data4", &DorvoEvent::data4);
    it.property("data5", &DorvoEvent::data5);
    it.property("data6", &DorvoEvent::data6);
    it.property("data7", &DorvoEvent::data7);
    it.property("data8", &DorvoEvent::data8);
    it.property("data9", &DorvoEvent::data9);
    it.property("target", &DorvoEvent::target);
    it.property("target2", &DorvoEvent::target2);
    it.property("parent", &DorvoEvent::parent);
    it.property("sign", &DorvoEvent::sign);
    it.variable("flag1", &DorvoEvent::flag1);
    it.variable("flag2", &DorvoEvent::flag2);
    it.variable("flag3", &DorvoEvent::flag3);
    it.variable("max_total", &DorvoEvent::max_total);
    it.variable("cacheEvt_total", &DorvoEvent::cacheEvt_total);
    it.variable("cachelist", &DorvoEvent::cachelist);
}
DORVO_CLASS(DorvoEvent);

}  // namespace dorvo
