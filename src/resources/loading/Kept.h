#pragma once
#include <ranges>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// One of the containers below, for the heap report.
struct KeptContainer {
    std::string_view owner;
    std::vector<Value> (*objects)();
};
inline std::vector<KeptContainer>& keptContainers() {
    static std::vector<KeptContainer> all;
    return all;
}

/// A static container of objects that no class describes. It is made on first use, and emptied after the last quit
/// hook. `Owner` tells apart those of one type.
template <class Container, class Owner>
Container& kept();

namespace detail {

template <class T>
void addObjects(const T& held, std::vector<Value>& objects) {
    if constexpr (requires { held.object(); }) {
        if (held.object()) objects.push_back(Ref<Object>(held.object()));
    } else if constexpr (requires { held.second; }) {
        addObjects(held.second, objects);
    } else if constexpr (std::ranges::range<T> && !std::is_same_v<T, std::string>) {
        for (const auto& one : held) addObjects(one, objects);
    }
}

template <class Container, class Owner>
std::vector<Value> objectsKept() {
    std::vector<Value> objects;
    addObjects(kept<Container, Owner>(), objects);
    return objects;
}

}  // namespace detail

template <class Container, class Owner>
Container& kept() {
    static Container* const container = [] {
        Object::atEnd([] { kept<Container, Owner>() = {}; });
        keptContainers().push_back({typeName<Owner>(), &detail::objectsKept<Container, Owner>});
        static Container made;
        return &made;
    }();
    return *container;
}

}  // namespace dorvo
