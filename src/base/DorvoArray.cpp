/*
 * Keeps a list of values whose indexed access is checked, and sorts it by a property that is read
 * once per item. Sorting pairs the items with their keys, orders the pairs and writes the items
 * back in place.
 */
#include "base/DorvoArray.h"

#include <algorithm>
#include <cmath>

#include "engine/object/ClassInfo.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

/// Numbers come before texts, so that a mixed list has an order too.
bool isBefore(const Value& a, const Value& b) {
    if (a.isText() != b.isText()) return b.isText();
    return a.isText() ? text::compare(a.text(), b.text()) < 0 : a.real() < b.real();
}

}  // namespace

const Value& DorvoArray::GetItem(std::int32_t index) const {
    if (index < 0 || index >= Count())
        throw ArgumentError("index " + std::to_string(index) + " of a list with " + std::to_string(Count()) + " items");
    return list[index];
}

void DorvoArray::RemoveByIndex(std::int32_t index) {
    // Called for its range check alone, which throws before erase gets a bad position.
    GetItem(index);
    list.erase(list.begin() + index);
}

Value DorvoArray::shift() {
    if (list.empty()) return {};
    Value first = list.front();
    list.erase(list.begin());
    return first;
}

void DorvoArray::Sort(const std::string& property) {
    std::vector<std::pair<Value, Value>> sorted;
    for (const Value& item : list) {
        Value key = item.isNone() ? Value() : ClassInfo::get(*item.object(), property);
        // A NaN compares false with every number, which would break the consistent order that
        // stable_sort relies on.
        if (std::isnan(key.real())) key = Value();
        sorted.emplace_back(std::move(key), item);
    }
    std::stable_sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return isBefore(a.first, b.first); });
    std::transform(sorted.begin(), sorted.end(), list.begin(), [](auto& pair) { return pair.second; });
}

}  // namespace dorvo
