/*
 * Builds, wakes, copies and destroys scene objects together with their components and children. An
 * object starts as a root with its transform as first component, and setParent() moves it below
 * another. Activity is settled in two steps: collectChanged() updates the flags of a whole
 * subtree, then wake() runs the hooks. While an Assembly is open, new objects sleep, and the
 * outermost one wakes them together, which lets copy() finish a tree before its hooks run. Since
 * hooks may change nearly anything, loops that run them go over copies of the lists, and end()
 * moves life_ forward step by step.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <unordered_map>

#include "engine/assets/Asset.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/ComponentLookup.h"
#include "engine/scene/WorldState.h"
#include "engine/script/ScriptState.h"

namespace dorvo {
namespace {

// How many assemblies are open, one inside another. Objects made meanwhile gather in assembled().
int assemblies = 0;
std::vector<Ref<SceneObject>>& assembled() {
    static std::vector<Ref<SceneObject>> objects;
    return objects;
}

/// What a copy is made of: each thing of the original and what stands in its place.
class Copies {
public:
    void add(const Object* original, Object* copy) { copies_[original] = copy; }

    /// A copied field refers to the copies of what lay inside, and to the same things outside. Lists and records are
    /// the field's own.
    Value lead(const Value& value) {
        // Plain values pass unchanged, and whatever already has a copy leads to that copy, so two
        // fields that share a record still share one afterwards.
        Object* object = value.object().behind();
        if (!object) return value;
        if (auto found = copies_.find(object); found != copies_.end()) return found->second;
        const ClassInfo& info = object->classInfo();
        if (auto* list = dynamic_cast<List*>(object)) {
            Ref<List> copy = create<List>();
            for (const Value& item : list->items) copy->items.push_back(lead(item));
            return copy;
        }
        // What can't be made anew or has no saved fields stays shared, and so do assets and
        // components outside the copied tree.
        if (info.savedProperties().empty() || !info.make || info.isA(classOf<Asset>()) ||
            info.isA(classOf<Component>()))
            return value;
        Ref<Object> record = info.make();
        // Entered before its fields are copied, so that a record that leads back to itself finds
        // the copy instead of recursing without end.
        add(object, record.behind());
        copyFields(*object, *record);
        return record;
    }

    // Values go through the getters and setters of the class, not from member to member, so
    // whatever a setter does besides storing happens on the copy too.
    void copyFields(const Object& from, Object& to) {
        std::vector<Value> value(1);
        for (const Property* field : from.classInfo().savedProperties()) {
            value[0] = lead(field->getter.operations.front().call(const_cast<Object*>(&from), {}));
            field->setter.operations.front().call(&to, value);
        }
    }

private:
    std::unordered_map<const Object*, Ref<Object>> copies_;
};

}  // namespace

SceneObject::SceneObject(const std::string& name) : name_(name) {
    static std::int32_t last = 0;
    instanceId_ = ++last;
}

Ref<SceneObject> SceneObject::make(const std::string& name) { return make(name, classOf<Transform>()); }

Ref<SceneObject> SceneObject::make(const std::string& name, const ClassInfo& transform) {
    Ref<SceneObject> object = create<SceneObject>(name);
    // transform_ is still null here, so attach() appends the transform as the first component.
    // Replacing it in attach() and ending it last in end() both rely on that place.
    object->transform_ = static_cast<Transform*>(object->attach(transform).behind());
    World::state().roots.push_back(object);
    // Asleep, the object stays inactive whatever its own flag says, so its hooks wait until the
    // outermost assembly closes.
    if (assemblies > 0) {
        object->asleep_ = true;
        assembled().push_back(object);
    }
    object->refreshActive();
    return object;
}

Ref<SceneObject> SceneObject::makeRect(const std::string& name, const Ref<Transform>& parent) {
    // Checked before anything is made, so a parent that is closing doesn't leave a stray root
    // behind.
    if (parent) parent->sceneObject().requireOpen();
    Ref<SceneObject> object = make(name, classOf<RectTransform>());
    if (parent) object->transform().setParent(parent);
    return object;
}

Ref<SceneObject> SceneObject::find(std::string_view path) {
    bool fromRoot = path.starts_with('/');
    path.remove_prefix(fromRoot);
    // "/Room/Door" and "Room/Door" both start at a root named "Room" and look for "Door" below it;
    // "/Room" considers roots alone, and a bare "Door" is searched for at any depth. A root that
    // lacks the rest of the path doesn't end the search, as another may bear the same name.
    std::size_t slash = path.find('/');
    if (fromRoot || slash != path.npos) {
        for (const Ref<SceneObject>& root : World::roots()) {
            if (root->isDying() || !root->isActiveInHierarchy() || root->name() != path.substr(0, slash)) continue;
            if (slash == path.npos) return root;
            if (Ref<Transform> found = root->transform().find(path.substr(slash + 1))) return found->owner();
        }
        return nullptr;
    }
    Ref<SceneObject> found;
    for (const Ref<SceneObject>& root : std::vector(World::roots())) {
        root->visit([&](const SceneObject& object) {
            // Nothing below an inactive object can be active, so its subtree needs no look.
            if (found || !object.isActiveInHierarchy()) return false;
            if (object.name() == path) found = Ref<SceneObject>(const_cast<SceneObject*>(&object));
            return !found;
        });
        if (found) break;
    }
    return found;
}

Transform& SceneObject::transform() const {
    requireAlive();
    return *transform_;
}
Ref<RectTransform> SceneObject::rectTransform() const {
    return Ref<RectTransform>(dynamic_cast<RectTransform*>(transform_));
}
SceneObject* SceneObject::above() const { return transform_->parent_ ? transform_->parent_->object_ : nullptr; }

std::string SceneObject::path() const {
    SceneObject* parent = isDestroyed() ? nullptr : above();
    return parent ? parent->path() + "/" + name_ : name_;
}

void SceneObject::keepAcrossScenes() { kept_ = true; }

// Components ----------------------------------------------------------------------------------------------------------

Ref<Component> SceneObject::attach(const ClassInfo& info) {
    if (!info.make) throw ArgumentError("a " + info.name + " can't be made by name");
    // Asking for a plain transform on an object that has a rectangle gives the rectangle; asking
    // for a rectangle on a plain transform goes on and replaces it.
    if (transform_ && info.isA(classOf<Transform>()) && transform_->classInfo().isA(info)) return components_.front();
    if (info.single)
        if (Ref<Component> first = get(info)) return first;
    // Needs are inherited, so those of the base classes are met too. They come in through add(),
    // which wakes them on an active object before the component that needs them exists.
    for (const ClassInfo* above = &info; above; above = above->base)
        for (auto other : above->needs)
            if (!get(*other())) add(*other());
    requireOpen();  // those have woken, and may have done anything
    Ref<Component> component(dynamic_cast<Component*>(info.make().behind()));
    if (!component) throw ArgumentError(info.name + " is no component");
    component->object_ = this;
    auto* transform = dynamic_cast<Transform*>(component.behind());
    if (transform && transform_) {  // a rectangle in place of the plain transform
        Ref<Component> old = components_.front();
        // The new transform takes over while the old one is still in place. The old one ends last,
        // when neither the object nor the script state leads to it any more.
        transform->takeOver(*transform_);
        transform_ = transform;
        components_.front() = component;
        ScriptState::replaceObject(*old, *component);
        old->end();
    } else {
        components_.push_back(component);
    }
    return component;
}

Ref<Component> SceneObject::add(const ClassInfo& info) {
    requireOpen();
    Ref<Component> component = attach(info);
    // On an inactive or sleeping object wake() does this later. attach() may also return a
    // component that was there already, so awaken() has to bear repeated calls.
    if (activeInHierarchy_) {
        component->awaken();
        component->refreshRunning();
    }
    return component;
}

Ref<Component> SceneObject::get(const ClassInfo& info) const {
    for (const Ref<Component>& component : components_)
        if (component && !component->isDying() && component->classInfo().isA(info)) return component;
    return nullptr;
}

std::vector<Ref<Component>> SceneObject::getAll(const ClassInfo& info) const {
    std::vector<Ref<Component>> all = getAll<Component>();
    std::erase_if(all, [&](const Ref<Component>& one) { return !one->classInfo().isA(info); });
    return all;
}

Ref<Component> SceneObject::getAbove(const ClassInfo& info) const {
    for (const SceneObject* object = this; object; object = object->above())
        if (Ref<Component> found = object->get(info)) return found;
    return nullptr;
}

std::vector<Ref<Component>> SceneObject::getBelow(const ClassInfo& info, bool inactiveToo) const {
    std::vector<Ref<Component>> all = getBelow<Component>(inactiveToo);
    std::erase_if(all, [&](const Ref<Component>& one) { return !one->classInfo().isA(info); });
    return all;
}

void SceneObject::send(std::string_view name, const std::vector<Value>& arguments) {
    // The called operations may add or remove components, hence the copy. Whether one is dying is
    // asked when its turn comes, so a component destroyed by an earlier receiver gets no message.
    for (const Ref<Component>& component : std::vector(components_)) {
        const Overloads* overloads = component->classInfo().findOperation(name);
        if (!overloads || component->isDying()) continue;
        World::guard(overloads->name.c_str(), component.behind(), [&] {
            // A sole overload without parameters is called without the arguments, so a receiver
            // may ignore what was sent. With several overloads the arguments are passed on as they
            // are.
            bool takesNone = overloads->operations.size() == 1 && overloads->operations.front().parameters->empty();
            ClassInfo::call(*component, name, takesNone ? std::vector<Value>() : arguments);
        });
    }
}

// Activity ------------------------------------------------------------------------------------------------------------

void SceneObject::setActive(bool active) {
    requireAlive();
    active_ = active;
    refreshActive();
}

/// First every flag, so that hooks see the whole change, then the hooks.
void SceneObject::refreshActive() {
    std::vector<Ref<SceneObject>> changed;
    collectChanged(changed);
    wake(changed);
}

void SceneObject::collectChanged(std::vector<Ref<SceneObject>>& changed) {
    SceneObject* parent = above();
    bool now = active_ && !asleep_ && life_ != Life::closed && (!parent || parent->activeInHierarchy_);
    // Children depend on this flag and their own state, so an unchanged flag ends the walk here.
    // If A is switched on and its child B is switched off itself, A is collected, and B and all
    // below it stay out.
    if (now == activeInHierarchy_) return;
    activeInHierarchy_ = now;
    changed.emplace_back(this);
    for (const Ref<SceneObject>& child : transform_->children_) child->collectChanged(changed);
}

void SceneObject::wake(const std::vector<Ref<SceneObject>>& changed) {
    // Parents come before their children, as collectChanged() gathered them. Components added by a
    // hook are not in the copied list; add() has woken them by itself.
    for (const Ref<SceneObject>& object : changed) {
        for (const Ref<Component>& component : std::vector(object->components_)) {
            // A hook may have switched it back in the meantime.
            if (object->activeInHierarchy_)
                component->awaken();
            else
                component->stopRoutines();
            component->refreshRunning();
        }
    }
}

// Remembers where its own objects begin in the shared list and how many exceptions were already in
// flight, so that the destructor can tell an exception thrown since then from an older one.
SceneObject::Assembly::Assembly() : first_(assembled().size()), errors_(std::uncaught_exceptions()) { ++assemblies; }

SceneObject::Assembly::~Assembly() {
    --assemblies;
    // Left by an exception: what was made since the opening is half finished and is destroyed,
    // while objects of an enclosing assembly remain. The list is cut first, so it no longer holds
    // them when their hooks run.
    if (std::uncaught_exceptions() > errors_) {
        std::vector<Ref<SceneObject>>& all = assembled();
        std::vector<Ref<SceneObject>> dropped(all.begin() + static_cast<std::ptrdiff_t>(first_), all.end());
        all.resize(first_);
        for (const Ref<SceneObject>& object : dropped) object->destroyNow();
        return;
    }
    if (assemblies > 0) return;
    // The shared list is emptied before any hook runs, so an assembly opened by a hook starts with
    // a list of its own.
    std::vector<Ref<SceneObject>> objects = std::exchange(assembled(), {});
    for (const Ref<SceneObject>& object : objects) object->asleep_ = false;
    std::vector<Ref<SceneObject>> changed;
    // The order in the list doesn't matter. A child met before its parent finds that one inactive
    // and stays out, and the parent's own call reaches it afterwards.
    for (const Ref<SceneObject>& object : objects)
        if (object) object->collectChanged(changed);
    wake(changed);
}

void SceneObject::becomeTemplate() {
    // Without its place among the roots it belongs to no scene, and whoever asked for the template
    // has to hold it.
    std::erase_if(World::state().roots, [this](const Ref<SceneObject>& one) { return one.behind() == this; });
    // All of it is finished, whatever becomes of the assemblies around. The root's sleep is enough to keep it still.
    visit([this](const SceneObject& part) {
        const_cast<SceneObject&>(part).asleep_ = &part == this;
        return true;
    });
    // The visit has just cleared the flag on the parts below, which tells them from the other
    // objects of open assemblies: those are still asleep and keep their turn.
    std::erase_if(assembled(), [this](const Ref<SceneObject>& one) { return one.behind() == this || !one->asleep_; });
}

// Copies --------------------------------------------------------------------------------------------------------------

Ref<SceneObject> SceneObject::copy(const Ref<Transform>& parent, bool keepWorldPlacement) const {
    requireAlive();
    // Declared first and therefore closed last: the copy wakes when its fields, placement and
    // parent are set, and an exception on the way destroys what was made.
    Assembly assembly;
    Copies copies;
    std::vector<std::pair<const Component*, Ref<Component>>> pairs;
    auto copyOne = [&](auto& copyOne, const SceneObject& from) -> Ref<SceneObject> {
        Ref<SceneObject> to = make(from.name_, from.transform_->classInfo());
        copies.add(&from, to.behind());
        to->active_ = from.active_;
        to->layer_ = from.layer_;
        to->tag_ = from.tag_;
        to->static_ = from.static_;
        for (const Ref<Component>& component : from.components_) {
            if (component->isDying()) continue;
            Ref<Component> made(to->transform_);
            // make() has already given the copy a transform of the same class, so that one is
            // paired with the original instead of attached again.
            if (component.behind() != from.transform_) made = to->attach(component->classInfo());
            copies.add(component.behind(), made.behind());
            pairs.emplace_back(component.behind(), made);
        }
        for (const Ref<SceneObject>& child : from.transform_->children_)
            if (!child->dying_) copyOne(copyOne, *child)->transform().setParent(Ref<Transform>(to->transform_));
        return to;
    };
    Ref<SceneObject> root = copyOne(copyOne, *this);
    root->name_ += "(Clone)";
    // A separate pass once the whole tree exists, because a field of the root may refer to a
    // component of a child that is copied later.
    for (auto& [from, to] : pairs) copies.copyFields(*from, *to);
    for (auto& [from, to] : pairs)
        if (to->classInfo().hooks & Component::copies)
            World::guard("onCopied", to.behind(), [&] { to->onCopied(*from); });
    // The copy has no parent yet, so the world scale can be set as its local one. setParent() then
    // keeps that placement; without the flag, the copied local values count below the new parent.
    if (keepWorldPlacement) {
        root->transform().setLocalScale(transform_->worldScale());
        root->transform().setRotation(transform_->rotation());
        root->transform().setPosition(transform_->position());
    }
    if (parent) root->transform().setParent(parent, keepWorldPlacement);
    return root;
}

// Destruction ---------------------------------------------------------------------------------------------------------

void SceneObject::refreshDying() {
    SceneObject* parent = above();
    bool now = life_ != Life::living || (parent && parent->dying_);
    // An unchanged flag ends the walk, since the children take theirs from it.
    if (now == std::exchange(dying_, now)) return;
    for (const Ref<SceneObject>& child : transform_->children_) child->refreshDying();
}

void SceneObject::requireOpen() const {
    requireAlive();
    // An object that is merely ending still accepts children, because end() goes through them a
    // second time; once closed, nothing would clear them away.
    if (life_ == Life::closed) throw NullReference(name_ + " is being destroyed and takes nothing new");
}

void SceneObject::destroy() {
    // A second call, or one during the end, leaves here, so the object is queued once.
    if (life_ != Life::living) return;
    life_ = Life::doomed;
    refreshDying();
    World::state().dyingObjects.emplace_back(this);
}

void SceneObject::destroyNow() { end(); }

void SceneObject::endChildren() {
    std::vector<Ref<SceneObject>> children = transform_->children_;
    const SceneObject* root = this;
    while (children.size() > 1 && root->above()) root = root->above();
    // In a template no hook hears the order, and the last child leaves without moving the others up.
    if (root->asleep_) std::ranges::reverse(children);
    // Goes over a copy, since each child that ends removes itself from the real list.
    for (const Ref<SceneObject>& child : children)
        if (child->above() == this) child->end();  // a hook may have taken it out
}

/// Hooks run all along, and may add, move and destroy whatever they like.
void SceneObject::end() {
    // A hook that destroys the object again while it ends comes back here and leaves at once.
    if (life_ >= Life::ending || !transform_) return;
    // Leaving the siblings' list below may drop the last reference, and this one keeps the object
    // until the method is done.
    Ref<SceneObject> held(this);
    life_ = Life::ending;
    refreshDying();
    endChildren();
    // From here on requireOpen() refuses additions, so the second round has a fixed set to finish.
    life_ = Life::closed;
    endChildren();  // what their hooks have added
    // Only a child whose own end has led here is left. It finishes without a parent.
    for (const Ref<SceneObject>& child : std::exchange(transform_->children_, {})) child->transform_->parent_ = nullptr;

    activeInHierarchy_ = false;
    std::vector<Ref<Component>> components = components_;
    // Last added, first ended. The transform at place 0 is left for the line after the loop, so
    // the hooks of the others can still use it.
    for (std::size_t i = components.size(); i-- > 1;) components[i]->end();
    transform_->end();
    auto& siblings = transform_->parent_ ? transform_->parent_->children_ : World::state().roots;
    auto isThis = [this](const Ref<SceneObject>& one) { return one.behind() == this; };
    // The last sibling leaves without a search, which is what endChildren() aims at when it
    // reverses the children of a template.
    if (!siblings.empty() && isThis(siblings.back()))
        siblings.pop_back();
    else
        std::erase_if(siblings, isThis);
    transform_->parent_ = nullptr;
    markDestroyed();
}

void SceneObject::describe(ClassOf<SceneObject>& it) {
    it.extends<Object>();
    it.abstract();
    it.function(
        "New", +[](std::optional<std::string> name, Arguments components) {
            Ref<SceneObject> object = make(name.value_or("New Object"));
            // Outside an assembly the object is already active, so each component wakes up before
            // the next one is added.
            for (const Value& className : components) object->add(ClassRegistry::require(className.text()));
            return object;
        });
    it.function("Find", +[](std::string path) { return find(path); });
    it.function(
        "FindObjectOfType", +[](std::string className) { return World::find(ClassRegistry::require(className)); });
    it.function(
        "Instantiate", +[](SceneObject& original, std::optional<Ref<Transform>> parent, std::optional<bool> keep) {
            return original.copy(parent.value_or(nullptr), keep.value_or(false));
        });
    // Destroyed ones and none do no harm.
    it.function(
        "Destroy", +[](Ref<Object> one) {
            if (auto* object = dynamic_cast<SceneObject*>(one.get())) object->destroy();
            if (auto* component = dynamic_cast<Component*>(one.get())) component->destroy();
            if (auto* asset = dynamic_cast<Asset*>(one.get())) asset->destroy();
        });
    it.function(
        "DestroyImmediate", +[](Ref<Object> one) {
            if (auto* object = dynamic_cast<SceneObject*>(one.get())) object->destroyNow();
            if (auto* component = dynamic_cast<Component*>(one.get())) component->destroyNow();
            if (auto* asset = dynamic_cast<Asset*>(one.get())) asset->destroy();
        });
    // What isn't in a scene stays anyway.
    it.function(
        "DontDestroyOnLoad", +[](Ref<Object> one) {
            if (auto* object = dynamic_cast<SceneObject*>(one.get())) object->keepAcrossScenes();
            // A component can't stay without its object, so the whole object is kept.
            if (auto* component = dynamic_cast<Component*>(one.get())) component->sceneObject().keepAcrossScenes();
        });
    it.property("name", &SceneObject::name, &SceneObject::setName);
    it.property("activeSelf", &SceneObject::isActive);
    it.property("activeInHierarchy", &SceneObject::isActiveInHierarchy);
    it.property("layer", &SceneObject::layer, &SceneObject::setLayer);
    it.property("isStatic", &SceneObject::isStatic, &SceneObject::setStatic);
    it.operation("SetActive", &SceneObject::setActive);
    it.operation("GetInstanceID", &SceneObject::instanceId);
    it.operation(
        "AddComponent", +[](SceneObject& self, std::string name) { return self.add(ClassRegistry::require(name)); });
    // Adds the same lookups that components offer, here answered by the object itself.
    describeComponentLookup(it);
}
DORVO_CLASS(SceneObject);

}  // namespace dorvo
