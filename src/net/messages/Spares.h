#pragma once
#include <algorithm>
#include <vector>

#include "engine/object/Object.h"

/// The pools of buffers and records are plain lists, which scripts can look into.
namespace dorvo::spares {

/// The oldest; none when there is none.
template <class T>
Ref<T> take(std::vector<Ref<T>>& pool) {
    if (pool.empty()) return nullptr;
    Ref<T> first = std::move(pool.front());
    pool.erase(pool.begin());
    return first;
}

template <class T>
bool has(const std::vector<Ref<T>>& pool, const Ref<T>& spare) {
    return std::ranges::find(pool, spare) != pool.end();
}

/// Never twice: two later messages would share it. And not without end, for scripts that make their own records.
template <class T>
void keep(std::vector<Ref<T>>& pool, Ref<T> spare) {
    if (pool.size() < 256 && !has(pool, spare)) pool.push_back(std::move(spare));
}

}  // namespace dorvo::spares
