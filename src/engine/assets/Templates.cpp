/*
 * Keeps loaded templates alive by a list of their roots and ends those that nothing except
 * themselves refers to. `endUnused` first drops empty entries, then has a `Parts` count for each
 * tree how often it refers to its own objects and components. A part with more references than
 * that is held by somebody outside, and its template stays. Counting needs the list unchanged,
 * since the counts and the roots are matched by their index.
 */
#include "engine/assets/Templates.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "engine/assets/Asset.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace {

std::vector<Ref<SceneObject>>& roots() {
    static std::vector<Ref<SceneObject>> all = [] {
        Object::atEnd([] {
            // The list is emptied before the first root goes, so that code run by the destruction
            // finds no templates here.
            for (const Ref<SceneObject>& root : std::exchange(roots(), {})) root->destroyNow();
        });
        return std::vector<Ref<SceneObject>>();
    }();
    return all;
}

/// The objects and components of a template, and how often the template itself refers to each.
class Parts {
public:
    explicit Parts(const SceneObject& root) : root_(&root) {
        // One reference is the tree's; for the root, that of the list of templates.
        root.visit([&](const SceneObject& object) {
            own_[&object] = 1;
            for (const Ref<Component>& component : object.components()) own_[component.behind()] = 1;
            return true;
        });
        for (const Ref<Component>& component : root.getBelow<Component>(true))
            if (!dynamic_cast<Transform*>(component.behind())) countFields(*component);
    }

    // A component that two fields of its template name has a count of 1 + 2 = 3, so a fourth
    // reference comes from outside. A remembered root is allowed one more.
    bool areHeldFromOutside(bool isRemembered) const {
        return std::any_of(own_.begin(), own_.end(), [&](auto& part) {
            return part.first->references() > part.second + (isRemembered && part.first == root_);
        });
    }

private:
    void countFields(Object& holder) {
        for (const Property* field : holder.classInfo().savedProperties())
            count(field->getter.operations.front().call(&holder, {}));
    }

    /// Lists and records belong to their field. Assets and what is in other trees don't.
    void count(const Value& value) {
        Object* object = value.object().get();
        if (!object) return;
        if (auto part = own_.find(object); part != own_.end())
            ++part->second;
        else if (dynamic_cast<Component*>(object) || dynamic_cast<Asset*>(object))
            return;
        else if (seen_.insert(object).second)
            countWithin(*object);
    }

    void countWithin(Object& holder) {
        auto* list = dynamic_cast<List*>(&holder);
        if (!list) return countFields(holder);
        for (const Value& item : list->items) count(item);
    }

    const Object* root_;
    std::unordered_map<const Object*, std::int32_t> own_;
    // Records and lists already walked through. A shared one is counted once, and a ring of them
    // comes to an end.
    std::unordered_set<const Object*> seen_;
};

void end(SceneObject& root) {
    // Collected first, because these references keep the components within reach after the tree is
    // destroyed.
    std::vector<Ref<Component>> components = root.getBelow<Component>(true);
    root.destroyNow();
    for (const Ref<Component>& component : components) component->releaseHeld();  // they may hold each other
}

}  // namespace

void Templates::add(SceneObject& root) { roots().emplace_back(&root); }

bool Templates::endUnused(const std::function<bool(const SceneObject&)>& isRemembered) {
    // Roots that the last call ended are still listed, as nothing below takes them out.
    std::erase_if(roots(), [](const Ref<SceneObject>& root) { return !root; });
    std::vector<Parts> parts;
    for (const Ref<SceneObject>& root : roots()) parts.emplace_back(*root);
    // Until they are freed, such lists hold references to parts, which would look like holders
    // from outside.
    Object::freeUnreferenced();  // the lists that the fields have answered

    std::vector<Ref<SceneObject>> unused;
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (!parts[i].areHeldFromOutside(isRemembered(*roots()[i]))) unused.push_back(roots()[i]);
    for (const Ref<SceneObject>& root : unused) end(*root);
    return !unused.empty();
}

}  // namespace dorvo
