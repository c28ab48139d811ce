#include "engine/object/Collections.h"

#include <algorithm>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

const Value& itemAt(const List& list, std::int32_t index) {
    if (index < 0 || index >= static_cast<std::int32_t>(list.items.size()))
        throw ArgumentError("the list has " + std::to_string(list.items.size()) + " entries, and no index " +
                            std::to_string(index));
    return list.items[index];
}

}  // namespace

std::string List::toText() const {
    std::string text = "[";
    for (const Value& item : items) text += (text.size() > 1 ? ", " : "") + item.toText();
    return text + "]";
}

void List::describe(ClassOf<List>& it) {
    it.constructor();
    for (const char* name : {"Count", "Length"})
        it.property(name, +[](List& list) { return static_cast<std::int32_t>(list.items.size()); });
    it.operation("GetEnumerator", +[](List& list) { return create<Enumerator>(list.items); });
    it.operation("get_Item", +[](List& list, std::int32_t index) { return itemAt(list, index); });
    it.operation("set_Item", +[](List& list, std::int32_t index, Value value) {
        itemAt(list, index);
        list.items[index] = std::move(value);
    });
    it.operation("Add", +[](List& list, Value value) { list.items.push_back(std::move(value)); });
    it.operation("Insert", +[](List& list, std::int32_t index, Value value) {
        if (index != static_cast<std::int32_t>(list.items.size())) itemAt(list, index);
        list.items.insert(list.items.begin() + index, std::move(value));
    });
    it.operation("IndexOf", +[](List& list, Value value) {
        auto found = std::find(list.items.begin(), list.items.end(), value);
        return found == list.items.end() ? -1 : static_cast<std::int32_t>(found - list.items.begin());
    });
    it.operation("Contains", +[](List& list, Value value) {
        return std::find(list.items.begin(), list.items.end(), value) != list.items.end();
    });
    it.operation("Remove", +[](List& list, Value value) {
        auto found = std::find(list.items.begin(), list.items.end(), value);
        if (found == list.items.end()) return false;
        list.items.erase(found);
        return true;
    });
    it.operation("RemoveAt", +[](List& list, std::int32_t index) {
        itemAt(list, index);
        list.items.erase(list.items.begin() + index);
    });
    it.operation("Clear", +[](List& list) { list.items.clear(); });
}

void Array::describe(ClassOf<Array>& it) {
    it.extends<List>();
    it.constructor<std::int32_t>();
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

std::string Dictionary::toText() const {
    std::string text = "{";
    for (auto& [key, value] : entries) text += (text.size() > 1 ? ", " : "") + key.toText() + ": " + value.toText();
    return text + "}";
}

const Value* Dictionary::find(const Value& key) const {
    for (auto& entry : entries)
        if (entry.first == key) return &entry.second;
    return nullptr;
}

Value Dictionary::get(const Value& key) const {
    const Value* found = find(key);
    return found ? *found : Value();
}

void Dictionary::set(const Value& key, Value value) {
    if (const Value* found = find(key)) const_cast<Value&>(*found) = std::move(value);
    else entries.emplace_back(key, std::move(value));
}

bool Dictionary::remove(const Value& key) {
    return std::erase_if(entries, [&](auto& entry) { return entry.first == key; }) > 0;
}

void Dictionary::describe(ClassOf<Dictionary>& it) {
    it.constructor();
    it.property("Count", +[](Dictionary& map) { return static_cast<std::int32_t>(map.entries.size()); });
    it.property("Keys", +[](Dictionary& map) {
        std::vector<Value> keys;
        for (auto& entry : map.entries) keys.push_back(entry.first);
        return keys;
    });
    it.property("Values", +[](Dictionary& map) {
        std::vector<Value> values;
        for (auto& entry : map.entries) values.push_back(entry.second);
        return values;
    });
    it.operation("GetEnumerator", +[](Dictionary& map) {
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

}  // namespace dorvo
