#pragma once
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

/// The running components of one class, in the order in which they were switched on. Each enters in `onEnabled` and
/// leaves in `onDisabled`.
template <class T>
class Running {
public:
    Running() = delete;

    static void add(T& component) { list().push_back(&component); }
    static void remove(T& component) { std::erase(list(), &component); }
    /// Holds good for as long as none is switched or made.
    static const std::vector<T*>& all() { return list(); }
    /// For a loop in which scripts run: ask each whether it still does.
    static std::vector<Ref<T>> held() { return {list().begin(), list().end()}; }

private:
    static std::vector<T*>& list() {
        static std::vector<T*> components;
        return components;
    }
};

}  // namespace dorvo
