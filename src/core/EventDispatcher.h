#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/ListenerList.h"

namespace dorvo {

/// The listeners of one object, by event name. They hear an event in the order of their registration.
///
/// A dispatch reaches those who were registered when it began: one added meanwhile waits for the next event, one
/// removed meanwhile still hears this one, unless the engine has destroyed its object.
class EventDispatcher : public Object {
public:
    static void describe(ClassOf<EventDispatcher>& it);
    ~EventDispatcher() override { EventDispatcher::releaseHeld(); }
    void releaseHeld() override;

    // Adding a callback, a script's proxy id or a non-empty sign that is there already only renews that listener, which
    // keeps its own callback and sign.
    Ref<DorvoEvent> addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                     const std::string& sign = {});
    Ref<DorvoEvent> addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {});
    // Removes those that match the sign and those that match the callback or the id.
    void removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                             const std::string& sign = {});
    void removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {});
    void removeEventListener(const std::string& name);
    /// All of one name, or of every name when it is empty.
    void removeAllEventListener(const std::string& name = {});
    /// Those whose sign names this owner.
    void removeAllAppEventByDomain(const std::string& domain);
    /// Those that the scripts registered.
    void removeAllLua();
    /// On every dispatcher, those whose callback is an operation of this object.
    static void removeAllOf(const Object& target);

    bool haveEventListener(const std::string& name) const { return listeners_.contains(name); }
    std::int32_t getEventListenerTotal(const std::string& name) const;

    /// Whether anybody was there to hear it. An error of a listener is logged, and the others still hear the event.
    bool dispatchEvent(const Ref<DorvoEvent>& event);

    std::vector<std::string> logs() const;

private:
    using Listeners = ListenerList::Listeners;
    using Names = std::map<std::string, ListenerList>;
    Ref<DorvoEvent> add(const std::string& name, const ListenerList::Identity& identity);
    template <class Which>
    Listeners take(Names::iterator name, const Which& which);
    template <class Which>
    Listeners takeEverywhere(const Which& which);

    Names listeners_;  // a name goes with its last listener
};

/// Spare dispatchers, kept only while the scripts ask for it.
class EventDispatcherCache {
public:
    static Ref<EventDispatcher> getEvt();
    /// Whether it was kept. Then whoever gave it must forget it.
    static bool delEvt(const Ref<EventDispatcher>& dispatcher);
    static std::int32_t getCount() { return static_cast<std::int32_t>(eventDis_cache.size()); }

private:
    friend class EventDispatcher;
    static std::vector<Ref<EventDispatcher>> eventDis_cache;
};

}  // namespace dorvo
