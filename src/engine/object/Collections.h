#pragma once
#include <algorithm>
#include <list>
#include <memory>
#include <utility>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

struct Property;

/// A list that scripts and the framework share. Scripts count its indices from 0.
class List : public Object {
public:
    List() = default;
    explicit List(std::vector<Value> values) : items(std::move(values)) {}
    static void describe(ClassOf<List>& it);
    std::string toText() const override;
    void releaseHeld() override;

    /// Makes it the scripts' view of a property: what they change in the list, they change there.
    void standFor(Object* owner, const Property& property);

    std::vector<Value> items;

private:
    template <class F>
    void change(F&& change);

    Ref<Object> owner_;  // none for a static
    const Property* property_ = nullptr;
};

/// A list that keeps its length.
class Array : public List {
public:
    explicit Array(std::int32_t length) : List(std::vector<Value>(std::max(length, 0))) {}
    static void describe(ClassOf<Array>& it);
};

/// One entry of a dictionary, as a script meets it on its way through.
class DictionaryEntry : public Object {
public:
    DictionaryEntry(const Value& key, const Value& value) : key(key), value(value) {}
    static void describe(ClassOf<DictionaryEntry>& it);

    Value key, value;
};

/// Goes through the values that a list or dictionary had when it was asked.
class Enumerator : public Object {
public:
    explicit Enumerator(std::vector<Value> values) : values_(std::move(values)) {}
    static void describe(ClassOf<Enumerator>& it);
    void releaseHeld() override { values_.clear(); }

    /// False behind the last one. The first call goes to the first value.
    bool MoveNext() { return next_ <= values_.size() && ++next_ <= values_.size(); }
    void Reset() { next_ = 0; }
    Value Current() const { return next_ > 0 && next_ <= values_.size() ? values_[next_ - 1] : Value(); }

private:
    std::vector<Value> values_;
    std::size_t next_ = 0;
};

/// Values by key, in the order of their first insertion. Numbers are equal keys whatever their width; objects go by
/// their identity, destroyed or not.
class ValueMap {
public:
    using Entry = std::pair<const Value, Value>;
    ValueMap();
    ValueMap(const ValueMap& other);
    ValueMap& operator=(const ValueMap& other);
    ~ValueMap();

    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    std::size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }

    /// None when the key is absent.
    const Value* find(const Value& key) const;
    void set(const Value& key, Value value);
    bool remove(const Value& key);
    void clear();
    /// Entries that neither comes before the other keep their order.
    void sort(bool (*isBefore)(const Entry&, const Entry&));

private:
    struct Index;
    std::list<Entry>::const_iterator place(const Value& key) const;

    std::list<Entry> entries_;
    std::unique_ptr<Index> index_;  // a few entries are found faster without
};

/// A map that scripts and the framework share.
class Dictionary : public Object {
public:
    static void describe(ClassOf<Dictionary>& it);
    std::string toText() const override;
    void releaseHeld() override { entries.clear(); }

    /// None when the key is absent.
    const Value* find(const Value& key) const { return entries.find(key); }
    /// The text or value under a key, none when absent.
    Value get(const Value& key) const;
    void set(const Value& key, Value value) { entries.set(key, std::move(value)); }
    bool remove(const Value& key) { return entries.remove(key); }

    ValueMap entries;
};

}  // namespace dorvo
