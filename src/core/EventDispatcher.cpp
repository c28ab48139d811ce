#include "core/EventDispatcher.h"

#include <algorithm>

#include "core/DorvoDebug.h"
#include "core/DorvoTimeUtils.h"
#include "core/OwnerTag.h"
#include "core/TimeManager.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {
namespace {

bool isSigned(const DorvoEvent& listener, const std::string& sign) { return !sign.empty() && listener.sign == sign; }

bool isSame(const DorvoEvent& known, const DorvoEvent& listener) {
    return isSigned(known, *listener.sign) ||
           (known.mCachedCallback && known.mCachedCallback == listener.mCachedCallback) ||
           (known.mCachedCallbackProxyId > 0 && known.mCachedCallbackProxyId == listener.mCachedCallbackProxyId);
}

using Listeners = std::vector<Ref<DorvoEvent>>;

/// Moves those that leave to `gone`. A dispatch that is under way keeps its own list.
template <class Leaves>
void take(std::shared_ptr<Listeners>& listeners, Listeners& gone, Leaves leaves) {
    auto staying = std::make_shared<Listeners>();
    for (const Ref<DorvoEvent>& one : *listeners) (leaves(*one) ? gone : *staying).push_back(one);
    listeners = staying;
}

/// Lets the scripts forget their listeners. It comes last, because they may add and remove others meanwhile.
void forget(const Listeners& gone) {
    for (const Ref<DorvoEvent>& one : gone) DorvoCallLuaTool::removeByIdFromCS(one->mCachedCallbackProxyId);
}

}  // namespace

Ref<DorvoEvent> EventDispatcher::add(const Ref<DorvoEvent>& listener) {
    std::shared_ptr<Listeners>& listeners = listeners_[listener->name];
    if (!listeners) listeners = std::make_shared<Listeners>();
    listener->time = DorvoTimeUtils::getNowMillisecond2();
    for (const Ref<DorvoEvent>& known : *listeners) {
        if (!isSame(*known, *listener)) continue;
        known->time = listener->time;
        return known;
    }
    if (listeners.use_count() > 1) listeners = std::make_shared<Listeners>(*listeners);
    listeners->push_back(listener);
    return listener;
}

Ref<DorvoEvent> EventDispatcher::addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                                  const std::string& sign) {
    Ref<DorvoEvent> listener = create<DorvoEvent>(name);
    listener->mCachedCallback = callback;
    listener->sign = sign;
    return add(listener);
}
Ref<DorvoEvent> EventDispatcher::addEventListener(const std::string& name, std::int32_t proxyId,
                                                  const std::string& sign) {
    Ref<DorvoEvent> listener = create<DorvoEvent>(name);
    listener->mCachedCallbackProxyId = proxyId;
    listener->sign = sign;
    return add(listener);
}

template <class Leaves>
void EventDispatcher::remove(const std::string& name, Leaves leaves) {
    auto found = listeners_.find(name);
    if (found == listeners_.end()) return;
    Listeners gone;
    take(found->second, gone, leaves);
    forget(gone);
}

template <class Leaves>
void EventDispatcher::removeEverywhere(Leaves leaves) {
    Listeners gone;
    for (auto& [name, listeners] : listeners_) take(listeners, gone, leaves);
    forget(gone);
}

void EventDispatcher::removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                          const std::string& sign) {
    remove(name, [&](const DorvoEvent& listener) {
        bool isIts = isSigned(listener, sign);
        if (isIts) DorvoDebug::Log("removeEventListener,", name, sign);
        return isIts || (callback && listener.mCachedCallback == callback);
    });
}
void EventDispatcher::removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    remove(name, [&](const DorvoEvent& listener) {
        return isSigned(listener, sign) || (proxyId > 0 && listener.mCachedCallbackProxyId == proxyId);
    });
}
void EventDispatcher::removeEventListener(const std::string& name) {
    auto found = listeners_.extract(name);
    if (found) forget(*found.mapped());
}

void EventDispatcher::removeAllEventListener(const std::string& name) {
    if (!name.empty()) return remove(name, [](const DorvoEvent&) { return true; });
    for (auto& [each, listeners] : std::exchange(listeners_, {})) forget(*listeners);
}
void EventDispatcher::removeAllAppEventByDomain(const std::string& domain) {
    if (domain.empty()) return;
    removeEverywhere(
        [&](const DorvoEvent& listener) { return ownertag::isOwnedBy(listener.sign.value_or(""), domain); });
}
void EventDispatcher::removeAllLua() {
    removeEverywhere([](const DorvoEvent& listener) { return ownertag::isFromLua(listener.sign.value_or("")); });
}

std::int32_t EventDispatcher::getEventListenerTotal(const std::string& name) const {
    auto found = listeners_.find(name);
    return found == listeners_.end() ? 0 : static_cast<std::int32_t>(found->second->size());
}

bool EventDispatcher::dispatchEvent(const Ref<DorvoEvent>& event) {
    auto found = listeners_.find(event->name);
    if (found == listeners_.end() || found->second->empty()) return false;
    // Listeners may drop whatever the event hangs on, and change the list.
    Ref<DorvoEvent> sent = event;
    std::shared_ptr<const Listeners> hearing = found->second;
    for (const Ref<DorvoEvent>& listener : *hearing) listener->Execute(*sent);
    return true;
}

void EventDispatcher::startTimer() {
    if (time_n != 0) return;
    TimeManager& timers = *TimeManager::Instance();
    time_n = timers.setInterval({this, &EventDispatcher::clearNoUseEvent}, 60, "EventDispatcher");
    timers.skipPause(time_n, true);
}

void EventDispatcher::clearNoUseEvent(const Arguments&) {
    std::erase_if(listeners_, [](auto& entry) { return entry.second->empty(); });
}

std::vector<std::string> EventDispatcher::logs() {
    clearNoUseEvent();
    std::vector<std::string> lines;
    for (auto& [name, listeners] : listeners_) {
        lines.push_back("++++++" + name + "+++ ui  have +++");
        for (const Ref<DorvoEvent>& listener : *listeners) lines.push_back(listener->sign.value_or(""));
    }
    return lines;
}

void EventDispatcher::describe(ClassOf<EventDispatcher>& it) {
    it.extends<Object>();
    it.variable("eventDis_cache", &EventDispatcherCache::eventDis_cache);
}

constinit std::vector<Ref<EventDispatcher>> EventDispatcherCache::eventDis_cache;

Ref<EventDispatcher> EventDispatcherCache::getEvt() {
    if (!DorvoEvent::flag2 || eventDis_cache.empty()) return create<EventDispatcher>();
    Ref<EventDispatcher> spare = eventDis_cache.front();
    eventDis_cache.erase(eventDis_cache.begin());
    return spare;
}

bool EventDispatcherCache::delEvt(const Ref<EventDispatcher>& dispatcher) {
    if (DorvoEvent::flag2) eventDis_cache.push_back(dispatcher);
    return DorvoEvent::flag2;
}
DORVO_CLASS(EventDispatcher);

}  // namespace dorvo
