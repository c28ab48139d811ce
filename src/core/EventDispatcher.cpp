/*
 * Keeps the listeners of each event name in a ListenerList and calls them when an event is sent. A
 * process-wide index of object, dispatcher and listener is filled by add and pruned by take, so
 * that removeAllOf can go straight from an object to its listeners. Removals requested by callers
 * first take the listeners out and only then report their proxy ids to the scripts. Sending walks
 * a snapshot, so listeners may add and remove others while it runs. Spare dispatchers wait in a
 * list that is used while DorvoEvent::flag2 is set.
 */
#include "core/EventDispatcher.h"

#include <tuple>

#include "core/DorvoDebug.h"
#include "core/DorvoTimeUtils.h"
#include "core/OwnerTag.h"
#include "engine/log/Log.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {
namespace {

/// Where each object listens, so that its end needn't search for it.
using Placement = std::tuple<const Object*, EventDispatcher*, const DorvoEvent*>;
// The object comes first in the key, so that the entries of one object lie side by side and
// removeAllOf can read them as one range.
std::set<Placement>& placements() {
    static auto* all = [] {
        Object::atEnd([] { placements().clear(); });  // from then on listeners forget their objects
        return new std::set<Placement>;               // outlives every dispatcher
    }();
    return *all;
}

// Null means that the listener is tied to no object: add then writes no placement, and tell has no
// destruction to check.
const Object* targetOf(const DorvoEvent& listener) { return listener.mCachedCallback.target().object(); }

bool everybody(const DorvoEvent&) { return true; }

/// Lets the scripts forget their listeners. It comes last, because they may add and remove others meanwhile.
void forget(const ListenerList::Listeners& gone) {
    for (const Ref<DorvoEvent>& one : gone) DorvoCallLuaTool::removeByIdFromCS(one->mCachedCallbackProxyId);
}

/// One listener at work. Listeners that send their own event again go deeper until that fails. Were that error to end
/// only the innermost, each of those around it would try again: so nobody is called until the outermost has returned.
class Hearing {
public:
    Hearing() { ++depth_; }
    ~Hearing() {
        // At 0 the outermost listener has returned, so the next one called starts with a clear
        // mark.
        if (--depth_ == 0) endless_ = false;
    }
    // The depth includes the failing call itself: with a limit of 30, a failure in the 31st nested
    // listener sets the mark, while one at depth 5 is just logged by tell.
    void fail() { endless_ |= depth_ > deep; }
    static bool isEndless() { return endless_; }

private:
    static constexpr int deep = 30;
    static inline int depth_ = 0;
    static inline bool endless_ = false;
};

void tell(DorvoEvent& listener, DorvoEvent& event) {
    const Object* target = targetOf(listener);
    if (Hearing::isEndless() || (target && target->isDestroyed())) return;
    // Built outside the try block, so that the depth still counts this call when the handler below
    // calls fail.
    Hearing hearing;
    try {
        listener.Execute(event);
    } catch (const std::exception& error) {
        std::string sign = listener.sign.value_or("");
        log::exception("listener " + (sign.empty() ? "" : sign + " ") + "of " + listener.name, error);
        hearing.fail();
    }
}

}  // namespace

// Adding --------------------------------------------------------------------------------------------------------------

Ref<DorvoEvent> EventDispatcher::add(const std::string& name, const ListenerList::Identity& identity) {
    // Creates the list for a new name. It can't stay empty, because a listener that isn't found is
    // added below; haveEventListener relies on that.
    ListenerList& listeners = listeners_[name];
    Ref<DorvoEvent> listener = listeners.find(identity);
    if (!listener) {
        listener = create<DorvoEvent>(name);
        listener->mCachedCallback = identity.callback;
        listener->mCachedCallbackProxyId = identity.proxyId;
        listener->sign = identity.sign;
        listeners.add(listener);
        // The index holds raw pointers. take builds the same key again from the listener's
        // callback, so that callback must not change while the listener is registered.
        if (const Object* target = targetOf(*listener)) placements().emplace(target, this, listener.behind());
    }
    // The only field that a repeated add changes; the listener also keeps its place in the order.
    listener->time = DorvoTimeUtils::getNowMillisecond2();
    return listener;
}

Ref<DorvoEvent> EventDispatcher::addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                                  const std::string& sign) {
    // The 0 matches nobody, since Identity compares only ids above 0.
    return add(name, {callback, 0, sign});
}
Ref<DorvoEvent> EventDispatcher::addEventListener(const std::string& name, std::int32_t proxyId,
                                                  const std::string& sign) {
    // Identity holds references: the empty callback made from nullptr lives until this call ends,
    // so add must not keep the Identity itself.
    return add(name, {nullptr, proxyId, sign});
}

// Removing ------------------------------------------------------------------------------------------------------------

template <class Which>
EventDispatcher::Listeners EventDispatcher::take(Names::iterator name, const Which& which) {
    if (name == listeners_.end()) return {};
    Listeners gone = name->second.take(which);
    // For a listener without an object the key isn't in the index, and erasing it does nothing.
    for (const Ref<DorvoEvent>& one : gone) placements().erase({targetOf(*one), this, one.behind()});
    if (name->second.size() == 0) listeners_.erase(name);
    return gone;
}

template <class Which>
EventDispatcher::Listeners EventDispatcher::takeEverywhere(const Which& which) {
    Listeners gone;
    // The iterator steps on before take runs, because take may erase the entry it came from. Other
    // iterators of a map survive that.
    for (auto name = listeners_.begin(); name != listeners_.end();)
        for (Ref<DorvoEvent>& one : take(name++, which)) gone.push_back(std::move(one));
    return gone;
}

void EventDispatcher::removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                          const std::string& sign) {
    Listeners gone = take(listeners_.find(name), ListenerList::Identity{callback, 0, sign});
    // Logs those that carry the given sign; one that went because of its callback alone goes
    // unmentioned.
    for (const Ref<DorvoEvent>& one : gone)
        if (!sign.empty() && one->sign == sign) DorvoDebug::Log("removeEventListener,", name, sign);
    forget(gone);
}
void EventDispatcher::removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    forget(take(listeners_.find(name), ListenerList::Identity{nullptr, proxyId, sign}));
}
void EventDispatcher::removeEventListener(const std::string& name) { forget(take(listeners_.find(name), &everybody)); }

void EventDispatcher::removeAllEventListener(const std::string& name) {
    if (name.empty())
        forget(takeEverywhere(&everybody));
    else
        removeEventListener(name);
}
void EventDispatcher::removeAllAppEventByDomain(const std::string& domain) {
    // An empty owner would otherwise match a sign whose second part is empty: "bag_" leaves ""
    // after its first "_", which equals the empty domain.
    if (domain.empty()) return;
    forget(takeEverywhere([&](const DorvoEvent& one) { return ownertag::isOwnedBy(one.sign.value_or(""), domain); }));
}
void EventDispatcher::removeAllLua() {
    forget(takeEverywhere([](const DorvoEvent& one) { return ownertag::isFromLua(one.sign.value_or("")); }));
}

void EventDispatcher::removeAllOf(const Object& target) {
    // Copied out first, since each removal below erases from the index that this loop walks.
    std::vector<Placement> own;
    for (auto one = placements().lower_bound({&target, nullptr, nullptr});
         one != placements().end() && std::get<0>(*one) == &target; ++one)
        own.push_back(*one);
    for (auto [object, dispatcher, listener] : own)
        dispatcher->removeEventListener(listener->name, listener->mCachedCallback);
}

// Unlike the removals above, this doesn't report to the scripts. The destructor runs it too, so
// that no entry of the index still points to a dispatcher that is gone.
void EventDispatcher::releaseHeld() { takeEverywhere(&everybody); }

// Sending -------------------------------------------------------------------------------------------------------------

std::int32_t EventDispatcher::getEventListenerTotal(const std::string& name) const {
    auto found = listeners_.find(name);
    return found == listeners_.end() ? 0 : static_cast<std::int32_t>(found->second.size());
}

bool EventDispatcher::dispatchEvent(const Ref<DorvoEvent>& event) {
    DorvoEvent& sent = *event;  // a listener may empty that reference; the event itself lasts the frame
    auto found = listeners_.find(sent.name);
    if (found == listeners_.end()) return false;
    // From here on the map entry isn't used again: a listener may remove the last one of this
    // name, and the entry with it. The shared list stays alive until the loop ends.
    std::shared_ptr<const Listeners> listeners = found->second.all();
    for (const Ref<DorvoEvent>& listener : *listeners) tell(*listener, sent);
    // Tells that listeners were registered, even if tell skipped them or they failed.
    return true;
}

std::vector<std::string> EventDispatcher::logs() const {
    std::vector<std::string> lines;
    for (auto& [name, listeners] : listeners_) {
        lines.push_back("++++++" + name + "+++ ui  have +++");
        for (const Ref<DorvoEvent>& listener : *listeners.all()) lines.push_back(listener->sign.value_or(""));
    }
    return lines;
}

void EventDispatcher::describe(ClassOf<EventDispatcher>& it) {
    it.extends<Object>();
    it.variable("eventDis_cache", &EventDispatcherCache::eventDis_cache);
}

constinit std::vector<Ref<EventDispatcher>> EventDispatcherCache::eventDis_cache;

// Takes the spare that has waited longest. With the flag off, spares stay in the list untouched
// and a new dispatcher is made.
Ref<EventDispatcher> EventDispatcherCache::getEvt() {
    if (!DorvoEvent::flag2 || eventDis_cache.empty()) return create<EventDispatcher>();
    Ref<EventDispatcher> spare = eventDis_cache.front();
    eventDis_cache.erase(eventDis_cache.begin());
    return spare;
}

// The dispatcher goes in as it is, together with any listeners still on it. getEvt may hand it to
// somebody else at once, which is why its giver must let go of it.
bool EventDispatcherCache::delEvt(const Ref<EventDispatcher>& dispatcher) {
    if (DorvoEvent::flag2) eventDis_cache.push_back(dispatcher);
    return DorvoEvent::flag2;
}
DORVO_CLASS(EventDispatcher);

}  // namespace dorvo
