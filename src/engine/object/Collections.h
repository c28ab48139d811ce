#pragma once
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
