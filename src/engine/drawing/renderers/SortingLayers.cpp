/*
 * Keeps one list of layer names for the whole program and turns a name into its place in it.
 */
#include "engine/drawing/renderers/SortingLayers.h"

#include <algorithm>

#include "engine/scene/World.h"

namespace dorvo {
namespace {

std::vector<std::string>& layers() {
    static std::vector<std::string> names{"Default"};
    return names;
}

}  // namespace

void SortingLayers::setNames(std::vector<std::string> names) {
    layers() = std::move(names);
    World::noteChange();
}

int SortingLayers::rank(std::string_view name) {
    auto find = [](std::string_view wanted) { return std::find(layers().begin(), layers().end(), wanted); };
    auto found = find(name);
    // With the layers Back, Default and Front, "Front" ranks 2 and an unknown name 1, like
    // Default. If Default is missing too, the rank is 0.
    if (found == layers().end()) found = find("Default");
    return found == layers().end() ? 0 : static_cast<int>(found - layers().begin());
}

}  // namespace dorvo
