#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/DorvoEvent.h"

namespace dorvo {

/// The listeners of one object, by event name. They hear an event in the order of their registration.
///
/// A dispatch reaches those who were registered when it began: one added meanwhile waits for the next event, one
/// removed meanwhile still hears this one.
class EventDispatcher : public Object {
public:
    static void describe(ClassOf<EventDispatcher>& it);
    void releaseHeld() override { listeners_.clear(); }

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

    /// Also for a while after the last one went.
    bool haveEventListener(const std::string& name) const { return listeners_.contains(name); }
    std::int32_t getEventListenerTotal(const std::string& name) const;

    /// Whether anybody was there to hear it. An error of a listener passes on, and those after it don't hear the event.
    bool dispatchEvent(const Ref<DorvoEvent>& event);

    /// Cleans up now and then, from the first call on. One dispatcher of a run does.
    void startTimer();
    /// Forgets the names without listeners.
    void clearNoUseEvent(const Arguments& = {});
    std::vector<std::string> logs();

private:
    using Listeners = std::vector<Ref<DorvoEvent>>;
    Ref<DorvoEvent> add(const Ref<DorvoEvent>& listener);
    template <class Leaves>
    void remove(const std::string& name, Leaves leaves);
    template <class Leaves>
    void removeEverywhere(Leaves leaves);

    std::map<std::string, std::shared_ptr<Listeners>> listeners_;  // a running dispatch shares its list
    static inline std::int32_t time_n = 0;  // the clean-up timer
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
