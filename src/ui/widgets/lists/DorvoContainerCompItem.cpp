/*
 * Keeps lists of scene objects under string keys in one shared map, so that a whole list, or every
 * list, can be destroyed in one call.
 */
#include "ui/widgets/lists/DorvoContainerCompItem.h"

#include <algorithm>
#include <map>

#include "engine/scene/SceneObject.h"
#include "resources/loading/Kept.h"

namespace dorvo {
namespace {

using Objects = std::vector<Ref<SceneObject>>;

auto& byKey() { return kept<std::map<std::string, Objects>, DorvoContainerCompItem>(); }

void destroyAll(const Objects& objects) {
    for (const Ref<SceneObject>& object : objects)
        if (object) object->destroy();
}

}  // namespace

void DorvoContainerCompItem::add(const std::string& key, const Ref<SceneObject>& object) {
    Objects& objects = byKey()[key];
    if (std::ranges::find(objects, object) == objects.end()) objects.push_back(object);
}

void DorvoContainerCompItem::removeAll(const std::string& key) {
    // The list leaves the map before its objects are destroyed, so an add() during that starts a
    // new list instead of changing this one.
    if (auto found = byKey().extract(key)) destroyAll(found.mapped());
}

void DorvoContainerCompItem::removeAllByScene() {
    for (const auto& [key, objects] : std::exchange(byKey(), {})) destroyAll(objects);
}

}  // namespace dorvo
