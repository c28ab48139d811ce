#pragma once
#include <cstdint>
#include <utility>
#include <vector>

#include "engine/object/Error.h"

namespace dorvo {

/// A short list that grows and shrinks at both ends, such as a history of steps. The back is fast.
template <class T>
class Deque {
public:
    std::int32_t Count() const { return static_cast<std::int32_t>(list.size()); }
    void Clear() { list.clear(); }
    void PushBack(T item) { list.push_back(std::move(item)); }
    void PushFront(T item) { list.insert(list.begin(), std::move(item)); }
    // Both fail when it is empty.
    T PopBack() { return take(Count() - 1); }
    T PopFront() { return take(0); }
    // From the front to the back.
    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }

private:
    T take(std::int32_t index) {
        if (list.empty()) throw ArgumentError("an empty deque has no items");
        T item = std::move(list[index]);
        list.erase(list.begin() + index);
        return item;
    }

    std::vector<T> list;
};

}  // namespace dorvo
