#pragma once
#include <algorithm>
#include <utility>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// A list that scripts and the framework share. Scripts count its indices from 0.
class List : public Object {
public:
    List() = default;
    explicit List(std::vector<Value> values) : items(std::move(values)) {}
    static void describe(ClassOf<List>& it);
    std::string toText() const override;
    void releaseHeld() override { items.clear(); }

    std::vector<Value> items;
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

/// Values by key, in the order of their first insertion.
class Dictionary : public Object {
public:
    static void describe(ClassOf<Dictionary>& it);
    std::string toText() const override;
    void releaseHeld() override { entries.clear(); }

    /// None when the key is absent.
    const Value* find(const Value& key) const;
    /// The text or value under a key, none when absent.
    Value get(const Value& key) const;
    void set(const Value& key, Value value);
    bool remove(const Value& key);

    std::vector<std::pair<Value, Value>> entries;
};

}  // namespace dorvo
