#pragma once
#include "engine/object/Object.h"

namespace dorvo {

/// A static container of objects that no class describes. It is made on first use, and emptied after the last quit
/// hook. `Owner` tells apart those of one type.
template <class Container, class Owner>
Container& kept() {
    static Container* const container = [] {
        Object::atEnd([] { kept<Container, Owner>() = {}; });
        static Container made;
        return &made;
    }();
    return *container;
}

}  // namespace dorvo
