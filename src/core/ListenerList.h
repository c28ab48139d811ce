#pragma once
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/DorvoEvent.h"

namespace dorvo {

/// The listeners of one event name, in the order of their registration. Adding and removing one doesn't look at the
/// others: every row of a long list may listen to the same event.
class ListenerList {
public:
    using Listeners = std::vector<Ref<DorvoEvent>>;

    /// What a listener is known by. Any one of the three will do; those that are empty match nobody.
    struct Identity {
        const DorvoEvent::EventCallback& callback;
        std::int32_t proxyId;
        const std::string& sign;

        bool matches(const DorvoEvent& listener) const;
    };

    void add(const Ref<DorvoEvent>& listener);
    /// The first that matches; none when there is none.
    Ref<DorvoEvent> find(const Identity& identity) const;
    /// Removes those that match, and answers them.
    Listeners take(const Identity& identity);
    Listeners take(const std::function<bool(const DorvoEvent&)>& leaves);

    std::size_t size() const { return byNumber_.size(); }
    /// As they are now: the answer stays the same whoever comes and goes.
    std::shared_ptr<const Listeners> all() const;

private:
    using Number = std::uint64_t;
    std::set<Number> matching(const Identity& identity) const;
    Listeners take(const std::set<Number>& numbers);

    Number last_ = 0;
    std::map<Number, Ref<DorvoEvent>> byNumber_;
    std::set<std::pair<std::size_t, Number>> byHash_;  // of each thing that a listener is known by
    mutable std::shared_ptr<const Listeners> all_;     // none after a change
};

}  // namespace dorvo
