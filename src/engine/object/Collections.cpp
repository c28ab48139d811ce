/*
 * Gives scripts their lists, arrays and dictionaries, and holds the map behind the dictionaries. A
 * list can stand for a property of another object; its changing operations then go through
 * `change`, which reads the property afresh and writes it back. The map keeps its entries in a
 * linked list and adds a hash index once there are more than eight. Lists and dictionaries share
 * one record of what is being written as text, so that nesting comes to an end.
 */
#include "engine/object/Collections.h"

#include <algorithm>
#include <unordered_map>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

// Also serves as a mere check before an index is used. With three entries, 0 to 2 pass, while -1
// and 3 throw.
const Value& itemAt(const List& list, std::int32_t index) {
    if (index < 0 || index >= static_cast<std::int32_t>(list.items.size()))
        throw ArgumentError("the list has " + std::to_string(list.items.size()) + " entries, and no index " +
                            std::to_string(index));
    return list.items[index];
}

/// Marks a list or dictionary while it is written as text. It may hold itself, or others without end.
class Writing {
public:
    // `goesOn` is settled before the collection enters the record, or it would find itself there.
    // A hundred nested collections are written out; the next one is cut short.
    explicit Writing(const Object* collection)
        : goesOn(open_.size() < 100 && std::ranges::find(open_, collection) == open_.end()) {
        // Entered even when it doesn't go on, because the destructor takes one off in either case.
        open_.push_back(collection);
    }
    ~Writing() { open_.pop_back(); }

    const bool goesOn;

private:
    static inline thread_local std::vector<const Object*> open_;
};

// Objects are the same key when the same thing stands behind them; other values are compared by
// `==`.
bool isSameKey(const Value& a, const Value& b) {
    if (a.kind() == Value::Kind::object || b.kind() == Value::Kind::object)
        return a.object().behind() == b.object().behind();
    return a == b;
}

// Keys that `isSameKey` holds equal must hash alike, or `place` would miss them in an indexed map.
// Numbers therefore all hash as doubles, whatever their kind.
std::size_t hashOfKey(const Value& key) {
    if (key.isNumber()) return std::hash<double>()(key.real());
    switch (key.kind()) {
        case Value::Kind::text: return std::hash<std::string>()(key.text());
        case Value::Kind::bytes: return std::hash<std::string_view>()(view(key.bytes()));
        case Value::Kind::object: return std::hash<Object*>()(key.object().behind());
        default: return std::hash<float>()(key.vector2().x) * 31 + std::hash<float>()(key.vector2().y);
    }
}

}  // namespace

void List::releaseHeld() {
    items.clear();
    owner_ = nullptr;
    property_ = nullptr;
}

// Both are needed at each later change: the property must outlive this list and must have a
// setter.
void List::standFor(Object* owner, const Property& property) {
    owner_ = owner;
    property_ = &property;
}

// Runs a change on the list's own items, or on the property that it stands for. If this list still
// holds [a] while the property has become [a, b], adding c writes back [a, b, c]. When the change
// throws, the setter isn't called and the property stays as it was.
template <class F>
void List::change(F&& change) {
    if (!property_) return change();
    // Somebody else may have changed the property since this list was asked for.
    Ref<List> present = property_->getter.operations.front().call(owner_.behind(), {}).as<List>();
    // A property that holds no list counts as an empty one.
    items = present ? std::move(present->items) : std::vector<Value>();
    change();
    property_->setter.operations.front().call(owner_.behind(), {Value(this)});
}

std::string List::toText() const {
    Writing writing(this);
    if (!writing.goesOn) return "[…]";
    std::string text = "[";
    // A size of one means that nothing follows the bracket yet, so the first item gets no comma.
    for (const Value& item : items) text += (text.size() > 1 ? ", " : "") + item.toText();
    return text + "]";
}

void List::describe(ClassOf<List>& it) {
    it.constructor();
    for (const char* name : {"Count", "Length"})
        it.property(name, +[](List& list) { return static_cast<std::int32_t>(list.items.size()); });
    it.operation("GetEnumerator", +[](List& list) { return create<Enumerator>(list.items); });
    it.operation("get_Item", +[](List& list, std::int32_t index) { return itemAt(list, index); });
    it.operation(
        "set_Item", +[](List& list, std::int32_t index, Value value) {
            list.change([&] {
                // Checked inside the change, since the index has to fit the items as just read
                // from the property, not the older ones.
                itemAt(list, index);
                list.items[index] = std::move(value);
            });
        });
    it.operation("Add", +[](List& list, Value value) { list.change([&] { list.items.push_back(std::move(value)); }); });
    it.operation(
        "Insert", +[](List& list, std::int32_t index, Value value) {
            list.change([&] {
                // An index equal to the size appends: with three entries, 0 to 3 are allowed.
                if (index != static_cast<std::int32_t>(list.items.size())) itemAt(list, index);
                list.items.insert(list.items.begin() + index, std::move(value));
            });
        });
    // Looks through the items as this list last knew them, without asking the property again.
    it.operation(
        "IndexOf", +[](List& list, Value value) {
            auto found = std::find(list.items.begin(), list.items.end(), value);
            return found == list.items.end() ? -1 : static_cast<std::int32_t>(found - list.items.begin());
        });
    it.operation(
        "Contains", +[](List& list, Value value) {
            return std::find(list.items.begin(), list.items.end(), value) != list.items.end();
        });
    it.operation(
        "Remove", +[](List& list, Value value) {
            bool wasThere = false;
            // Takes out the first equal item only. The setter of a property is called even when
            // nothing was found.
            list.change([&] {
                auto found = std::find(list.items.begin(), list.items.end(), value);
                wasThere = found != list.items.end();
                if (wasThere) list.items.erase(found);
            });
            return wasThere;
        });
    it.operation(
        "RemoveAt", +[](List& list, std::int32_t index) {
            list.change([&] {
                itemAt(list, index);
                list.items.erase(list.items.begin() + index);
            });
        });
    it.operation("Clear", +[](List& list) { list.change([&] { list.items.clear(); }); });
}

void Array::describe(ClassOf<Array>& it) {
    it.extends<List>();
    it.constructor<std::int32_t>();
    // A lookup tries the class before its bases, so these stand in front of the list's operations
    // of the same names. `set_Item` isn't among them and still works.
    for (const char* name : {"Add", "Insert", "Remove", "RemoveAt", "Clear"})
        it.operation(name, +[](Array&, Arguments) { throw ArgumentError("an array keeps its length"); });
}

void Enumerator::describe(ClassOf<Enumerator>& it) {
    it.extends<Object>();
    it.property("Current", &Enumerator::Current);
    it.operation("MoveNext", &Enumerator::MoveNext);
    it.operation("Reset", &Enumerator::Reset);
}

void DictionaryEntry::describe(ClassOf<DictionaryEntry>& it) {
    it.extends<Object>();
    it.readOnly("Key", &DictionaryEntry::key);
    it.readOnly("Value", &DictionaryEntry::value);
}

// From a key's hash to its place in the entries. Different keys may share a hash, hence the
// multimap. The iterators stay valid while other entries come and go, as those of a linked list
// do.
struct ValueMap::Index : std::unordered_multimap<std::size_t, std::list<Entry>::const_iterator> {};

ValueMap::ValueMap() = default;
ValueMap::ValueMap(const ValueMap& other) { *this = other; }
ValueMap::~ValueMap() = default;

// Sets the entries one by one, because a copied index would point into the other map's list.
// Without the check, assigning a map to itself would clear it first.
ValueMap& ValueMap::operator=(const ValueMap& other) {
    if (this == &other) return *this;
    clear();
    for (const auto& [key, value] : other) set(key, value);
    return *this;
}

// Compares entry by entry while there is no index; afterwards only those whose hash is the same.
// Answers the end when the key is missing.
std::list<ValueMap::Entry>::const_iterator ValueMap::place(const Value& key) const {
    if (!index_) return std::ranges::find_if(entries_, [&](const Entry& one) { return isSameKey(one.first, key); });
    for (auto [one, last] = index_->equal_range(hashOfKey(key)); one != last; ++one)
        if (isSameKey(one->second->first, key)) return one->second;
    return end();
}

// The pointer holds until the entry is removed or the map cleared; adding and sorting don't move
// the values.
const Value* ValueMap::find(const Value& key) const {
    auto found = place(key);
    return found == end() ? nullptr : &found->second;
}

void ValueMap::set(const Value& key, Value value) {
    if (const Value* found = find(key)) {
        // The entry keeps its place in the order and its first key; only the value changes.
        const_cast<Value&>(*found) = std::move(value);
        return;
    }
    entries_.emplace_back(key, std::move(value));
    if (index_) {
        index_->emplace(hashOfKey(key), std::prev(end()));
    } else if (size() > 8) {
        // The ninth entry brings the index, which takes in all nine, as the new one is in the list
        // already. It then stays until `clear`, even if the map shrinks.
        index_ = std::make_unique<Index>();
        for (auto one = begin(); one != end(); ++one) index_->emplace(hashOfKey(one->first), one);
    }
}

bool ValueMap::remove(const Value& key) {
    auto found = place(key);
    if (found == end()) return false;
    if (index_) {
        // An indexed map lists each entry, so the search for this one ends without a check for the
        // end. It goes before the entry itself does, while both iterators are still valid.
        auto listed = index_->equal_range(hashOfKey(key)).first;
        while (listed->second != found) ++listed;
        index_->erase(listed);
    }
    entries_.erase(found);
    return true;
}

void ValueMap::clear() {
    index_.reset();
    entries_.clear();
}

// Sorting relinks the nodes without moving them, so the index needs no rebuilding.
void ValueMap::sort(bool (*isBefore)(const Entry&, const Entry&)) { entries_.sort(isBefore); }

std::string Dictionary::toText() const {
    Writing writing(this);
    if (!writing.goesOn) return "{…}";
    std::string text = "{";
    for (auto& [key, value] : entries) text += (text.size() > 1 ? ", " : "") + key.toText() + ": " + value.toText();
    return text + "}";
}

// A missing key answers an empty value and no error; `ContainsKey` tells whether it is there.
Value Dictionary::get(const Value& key) const {
    const Value* found = find(key);
    return found ? *found : Value();
}

void Dictionary::describe(ClassOf<Dictionary>& it) {
    it.constructor();
    it.property("Count", +[](Dictionary& map) { return static_cast<std::int32_t>(map.entries.size()); });
    it.property(
        "Keys", +[](Dictionary& map) {
            std::vector<Value> keys;
            for (auto& entry : map.entries) keys.push_back(entry.first);
            return keys;
        });
    it.property(
        "Values", +[](Dictionary& map) {
            std::vector<Value> values;
            for (auto& entry : map.entries) values.push_back(entry.second);
            return values;
        });
    // The walk goes over entries gathered beforehand, not over the map's own nodes, so keys added
    // meanwhile don't turn up in it.
    it.operation(
        "GetEnumerator", +[](Dictionary& map) {
            std::vector<Value> entries;
            for (auto& [key, value] : map.entries) entries.push_back(create<DictionaryEntry>(key, value));
            return create<Enumerator>(entries);
        });
    it.operation("get_Item", +[](Dictionary& map, Value key) { return map.get(key); });
    it.operation("set_Item", +[](Dictionary& map, Value key, Value value) { map.set(key, std::move(value)); });
    it.operation("Add", +[](Dictionary& map, Value key, Value value) { map.set(key, std::move(value)); });
    it.operation("ContainsKey", +[](Dictionary& map, Value key) { return map.find(key) != nullptr; });
    it.operation("Remove", +[](Dictionary& map, Value key) { return map.remove(key); });
    it.operation("Clear", +[](Dictionary& map) { map.entries.clear(); });
}
// Each table is built when first asked for, so the order of these lines doesn't matter, even
// though Array's description asks for List's.
DORVO_CLASS(List);
DORVO_CLASS(Array);
DORVO_CLASS(Enumerator);
DORVO_CLASS(DictionaryEntry);
DORVO_CLASS(Dictionary);

}  // namespace dorvo
