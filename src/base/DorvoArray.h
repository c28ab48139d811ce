#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// A list that is also a queue, and that sorts its objects by one of their properties.
class DorvoArray {
public:
    void Add(Value item) { list.push_back(std::move(item)); }
    void Clear() { list.clear(); }
    std::int32_t Count() const { return static_cast<std::int32_t>(list.size()); }
    // Both fail for an index outside the list.
    const Value& GetItem(std::int32_t index) const;
    void RemoveByIndex(std::int32_t index);
    /// Takes the first item; none from an empty list.
    Value shift();
    /// Ascending, by numbers or by texts as people sort them.
    void Sort(const std::string& property);

private:
    std::vector<Value> list;
};

}  // namespace dorvo
