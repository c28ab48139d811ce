/*
 * Stores listeners under rising numbers, which give their order, and finds them through hashes of
 * the things they are known by. The hashes only narrow the search; Identity::matches then compares
 * the real values. add and take keep both containers in step and drop the cached list, which all
 * builds again when asked.
 */
#include "core/ListenerList.h"

namespace dorvo {
namespace {

// Of the callback only its object is hashed, so different operations of one object share a hash
// and matches tells them apart. Empty parts give no hash, just as they match nobody.
std::vector<std::size_t> hashesOf(const ListenerList::Identity& identity) {
    std::vector<std::size_t> hashes;
    if (identity.callback) hashes.push_back(std::hash<const Object*>()(identity.callback.target().object()));
    if (identity.proxyId > 0) hashes.push_back(std::hash<std::int32_t>()(identity.proxyId));
    if (!identity.sign.empty()) hashes.push_back(std::hash<std::string>()(identity.sign));
    return hashes;
}

// take computes these again to erase the entries, so callback, proxy id and sign must stay
// unchanged while the listener is in the list.
std::vector<std::size_t> hashesOf(const DorvoEvent& listener) {
    std::string sign = listener.sign.value_or("");
    return hashesOf({listener.mCachedCallback, listener.mCachedCallbackProxyId, sign});
}

}  // namespace

bool ListenerList::Identity::matches(const DorvoEvent& listener) const {
    return (callback && listener.mCachedCallback == callback) ||
           (proxyId > 0 && listener.mCachedCallbackProxyId == proxyId) || (!sign.empty() && listener.sign == sign);
}

void ListenerList::add(const Ref<DorvoEvent>& listener) {
    byNumber_.emplace(++last_, listener);
    for (std::size_t hash : hashesOf(*listener)) byHash_.emplace(hash, last_);
    all_ = nullptr;
}

std::set<ListenerList::Number> ListenerList::matching(const Identity& identity) const {
    std::set<Number> numbers;
    // Numbers start at 1, so {hash, 0} lies before every entry of that hash. A listener found by
    // both callback and sign enters the set once.
    for (std::size_t hash : hashesOf(identity))
        for (auto one = byHash_.lower_bound({hash, 0}); one != byHash_.end() && one->first == hash; ++one)
            if (identity.matches(*byNumber_.at(one->second))) numbers.insert(one->second);
    return numbers;
}

Ref<DorvoEvent> ListenerList::find(const Identity& identity) const {
    std::set<Number> numbers = matching(identity);
    return numbers.empty() ? nullptr : byNumber_.at(*numbers.begin());
}

ListenerList::Listeners ListenerList::take(const Identity& identity) { return take(matching(identity)); }

ListenerList::Listeners ListenerList::take(const std::function<bool(const DorvoEvent&)>& leaves) {
    std::set<Number> numbers;
    for (auto& [number, listener] : byNumber_)
        if (leaves(*listener)) numbers.insert(numbers.end(), number);
    return take(numbers);
}

ListenerList::Listeners ListenerList::take(const std::set<Number>& numbers) {
    Listeners gone;
    for (Number number : numbers) {
        gone.push_back(std::move(byNumber_.extract(number).mapped()));
        for (std::size_t hash : hashesOf(*gone.back())) byHash_.erase({hash, number});
        all_ = nullptr;
    }
    return gone;
}

// A change only drops this pointer, so a dispatch that holds the old list can finish its walk.
std::shared_ptr<const ListenerList::Listeners> ListenerList::all() const {
    if (!all_) {
        Listeners listeners;
        listeners.reserve(size());
        for (auto& [number, listener] : byNumber_) listeners.push_back(listener);
        all_ = std::make_shared<const Listeners>(std::move(listeners));
    }
    return all_;
}

}  // namespace dorvo
