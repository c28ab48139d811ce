#pragma once
#include <optional>
#include <string>

#include "engine/scene/SceneObject.h"

namespace dorvo {

inline SceneObject& sceneObjectOf(SceneObject& object) { return object; }
inline SceneObject& sceneObjectOf(Component& component) { return component.sceneObject(); }

/// None when there is no such class. That is most often a slip of the pen, so it is logged, once for each name.
const ClassInfo* classToLookFor(const std::string& name);

/// Describes what scripts ask an object for, and any of its components in its place. Classes go by their names; an
/// unknown one is never found.
template <class T>
void describeComponentLookup(ClassOf<T>& it) {
    using List = std::vector<Ref<Component>>;
    it.property("transform", +[](T& self) { return Ref<Transform>(&sceneObjectOf(self).transform()); });
    it.property(
        "tag", +[](T& self) { return sceneObjectOf(self).tag(); },
        +[](T& self, std::string tag) { sceneObjectOf(self).setTag(tag); });
    it.operation("CompareTag", +[](T& self, std::string tag) { return sceneObjectOf(self).tag() == tag; });
    it.operation(
        "GetComponent", +[](T& self, std::string name) -> Ref<Component> {
            const ClassInfo* info = classToLookFor(name);
            return info ? sceneObjectOf(self).get(*info) : nullptr;
        });
    it.operation(
        "GetComponents", +[](T& self, std::string name) {
            const ClassInfo* info = classToLookFor(name);
            return info ? sceneObjectOf(self).getAll(*info) : List();
        });
    it.operation(
        "GetComponentInParent", +[](T& self, std::string name) -> Ref<Component> {
            const ClassInfo* info = classToLookFor(name);
            return info ? sceneObjectOf(self).getAbove(*info) : nullptr;
        });
    it.operation(
        "GetComponentInChildren", +[](T& self, std::string name, std::optional<bool> inactiveToo) {
            const ClassInfo* info = classToLookFor(name);
            List all = info ? sceneObjectOf(self).getBelow(*info, inactiveToo.value_or(false)) : List();
            return all.empty() ? Ref<Component>() : all.front();
        });
    it.operation(
        "GetComponentsInChildren", +[](T& self, std::string name, std::optional<bool> inactiveToo) {
            const ClassInfo* info = classToLookFor(name);
            return info ? sceneObjectOf(self).getBelow(*info, inactiveToo.value_or(false)) : List();
        });
    it.operation(
        "SendMessage",
        +[](T& self, std::string operation, Arguments arguments) { sceneObjectOf(self).send(operation, arguments); });
}

}  // namespace dorvo
