/*
 * Keeps what is known of each class, so that properties and operations can be found and used by
 * name. `settle` ties a class to its base and must run on the base first, whose lists it copies.
 * Lookups then climb from the class to its bases, and `get`, `set` and `call` run what they find
 * through a `Call`. The registry holds only pointers and views, so a registered `ClassInfo` has to
 * stay alive and in place.
 */
#include "engine/object/ClassInfo.h"

#include <algorithm>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

// The nearest class wins, and its overloads hide those of a base as a whole: forms under one name
// are not merged. A null `info` finds nothing.
template <class T>
const T* findIn(const ClassInfo* info, std::vector<T> ClassInfo::* list, std::string_view name) {
    for (; info; info = info->base)
        for (const T& one : info->*list)
            if (one.name == name) return &one;
    return nullptr;
}

const Property& propertyOf(const Object& object, std::string_view name) {
    const Property* property = object.classInfo().findProperty(name);
    if (!property) throw ArgumentError(object.classInfo().name + " has no property " + std::string(name));
    return *property;
}

// A static inside a function is made on first use, so classes can register during static
// initialisation in whatever order that runs.
std::vector<const ClassInfo*>& registered() {
    static std::vector<const ClassInfo*> classes;
    return classes;
}

// The keys are views of the names and aliases inside each `ClassInfo`, which must not change once
// added.
std::unordered_map<std::string_view, const ClassInfo*>& byName() {
    static std::unordered_map<std::string_view, const ClassInfo*> classes;
    return classes;
}

}  // namespace

Operation::Operation(std::string_view name, const Binding& binding) : Binding(binding), name(name) {}

// The count is checked before the operation runs. If it answers nothing, the result is an empty
// value.
Value Operation::call(Object* self, const std::vector<Value>& arguments) const {
    Call call(*this, arguments);
    call.checkCount();
    this->call(self, call);
    return call.takeAnswer();
}

bool Operation::takes(std::size_t count) const {
    if (count == parameters->size()) return true;
    if (!parameters->empty() && parameters->back().kind == ParameterKind::rest) return true;
    // Only the first parameter left out is looked at, so optional ones must stand at the end. With
    // one required and two optional, a count of 1 passes and 0 doesn't.
    return count < parameters->size() && (*parameters)[count].optional;
}

void ClassInfo::settle(const ClassInfo* newBase, std::string newName, std::size_t newSize) {
    base = newBase;
    name = std::move(newName);
    size = newSize;
    if (base) ancestors_ = base->ancestors_;
    // Ancestors run from the root to the class itself, so a class stands at the index of its own
    // depth in the list of every class derived from it.
    ancestors_.push_back(this);
    depth_ = ancestors_.size() - 1;
    auto own = [this](std::vector<Operation>& operations) {
        for (Operation& operation : operations) operation.owner = this;
    };
    own(makers.operations);
    for (auto* list : {&operations, &functions})
        for (Overloads& overloads : *list) own(overloads.operations);
    for (auto* list : {&properties, &statics})
        for (Property& property : *list) {
            own(property.getter.operations);
            own(property.setter.operations);
            // Tells `Call::answerList` that changes to the answered list can be written back. The
            // pointer leads into the vector of properties, which must not grow after this.
            if (!property.setter.operations.empty()) property.getter.operations.front().property = &property;
        }
    if (base) allProperties_ = base->allProperties_;
    for (const Property& property : properties) {
        // A redeclared property takes the place of the base's: a base with a, b and a class with
        // b, c give a, the new b, c.
        auto same = std::find_if(allProperties_.begin(), allProperties_.end(),
                                 [&](const Property* one) { return one->name == property.name; });
        if (same == allProperties_.end())
            allProperties_.push_back(&property);
        else
            *same = &property;
    }
    // Done last, so that a redeclared property decides for itself whether it is saved.
    std::copy_if(allProperties_.begin(), allProperties_.end(), std::back_inserter(savedProperties_),
                 [](const Property* one) { return one->saved; });
}

const Overloads* ClassInfo::findOperation(std::string_view name) const {
    return findIn(this, &ClassInfo::operations, name);
}
const Overloads* ClassInfo::findFunction(std::string_view name) const {
    return findIn(this, &ClassInfo::functions, name);
}
const Property* ClassInfo::findProperty(std::string_view name) const {
    return findIn(this, &ClassInfo::properties, name);
}
const Property* ClassInfo::findStatic(std::string_view name) const { return findIn(this, &ClassInfo::statics, name); }

Value ClassInfo::get(const Object& object, std::string_view name) {
    return propertyOf(object, name).getter.operations.front().call(const_cast<Object*>(&object), {});
}

void ClassInfo::set(Object& object, std::string_view name, const Value& value) {
    const Property& property = propertyOf(object, name);
    // No setter means read-only. A value of the wrong type is refused later, by the setter's own
    // reader.
    if (property.setter.operations.empty())
        throw ArgumentError(object.classInfo().name + "." + property.name + " can only be read");
    property.setter.operations.front().call(&object, {value});
}

Value ClassInfo::call(Object& object, std::string_view name, const std::vector<Value>& arguments) {
    const Overloads* overloads = object.classInfo().findOperation(name);
    if (!overloads) throw ArgumentError(object.classInfo().name + " has no operation " + std::string(name));
    return Call::pick(*overloads, arguments).call(&object, arguments);
}

void ClassRegistry::add(const ClassInfo& info, std::string_view module) {
    // The first class under a name keeps it; a second one is dropped entirely, with its aliases.
    if (!byName().emplace(info.name, &info).second) return;
    if (info.module.empty()) info.module = module;
    registered().push_back(&info);
    // An alias never displaces a name already taken, and it isn't listed in `all`, where a class
    // stands once.
    for (const std::string& alias : info.aliases) byName().emplace(alias, &info);
}

const ClassInfo* ClassRegistry::find(std::string_view name) {
    auto found = byName().find(name);
    return found == byName().end() ? nullptr : found->second;
}

const ClassInfo& ClassRegistry::require(std::string_view name) {
    if (const ClassInfo* info = find(name)) return *info;
    throw ArgumentError("there is no class " + std::string(name));
}

const std::vector<const ClassInfo*>& ClassRegistry::all() { return registered(); }

}  // namespace dorvo
