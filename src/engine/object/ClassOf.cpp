/*
 * Fills a class's table with what its description says, as far as that needs no knowledge of the
 * class's type. `begin` hands out an empty table, the header's templates turn functions and
 * members into bindings, the functions here append those to the table's lists, and `finish`
 * settles it under its name. Until then the lists may still grow and move their entries, so
 * pointers into them don't last.
 */
#include "engine/object/ClassOf.h"

#include <algorithm>

namespace dorvo {

// Keeps a pointer of whatever type as plain bytes, at most the sixteen of `Binding::target`. The
// thunk copies them back into a pointer, so it has to be the one made for exactly that type.
Binding detail::bindBytes(const void* target, std::size_t size, Binding::Thunk thunk, const Parameters& parameters,
                          const Parameter* answer) {
    Binding binding(thunk, parameters, answer);
    std::memcpy(binding.target, target, size);
    return binding;
}

ClassInfo& Description::begin() { return *new ClassInfo; }

const ClassInfo& Description::finish(ClassInfo& info, std::string_view typeName, std::size_t size) {
    info.settle(info.base, info.name.empty() ? std::string(typeName) : info.name, size);
    return info;
}

void Description::name(std::string_view name) { info_.name = name; }
void Description::alias(std::string_view name) { info_.aliases.emplace_back(name); }
void Description::module(std::string_view name) { info_.module = name; }
void Description::constant(std::string_view name, const Value& value) { info_.constants.emplace_back(name, value); }
void Description::addNeed(const ClassInfo* (*other)()) { info_.needs.push_back(other); }
void Description::addHeld(const Binding& emptier) { info_.held.emplace_back("empty", emptier); }
void Description::addMaker(const Binding& binding) { info_.makers.operations.emplace_back("New", binding); }

void Description::takeAnyNumber(std::initializer_list<std::string_view> names) {
    for (std::string_view name : names) {
        bool isKnown = false;
        auto allow = [&](Overloads& overloads) {
            if (overloads.name != name) return;
            for (Operation& operation : overloads.operations) isKnown = operation.takesAnyNumber = true;
        };
        std::ranges::for_each(info_.operations, allow);
        std::ranges::for_each(info_.functions, allow);
        // A read-only property has a setter without a name, so it doesn't match here and can't
        // make the name known.
        std::ranges::for_each(info_.properties, allow, &Property::setter);
        if (!isKnown) throw ArgumentError("nothing that takes a number is described as " + std::string(name));
    }
}

void Description::takeAnyNumber() {
    for (const Overloads& function : info_.functions) takeAnyNumber({function.name});
}

void Description::addOverload(std::vector<Overloads>& all, std::string_view name, const Binding& binding) {
    auto same = std::ranges::find(all, name, &Overloads::name);
    if (same == all.end()) same = all.insert(all.end(), {std::string(name), {}});
    same->operations.emplace_back(name, binding);
}

// The answer points into `all` and holds only until the next property is added, which may move
// them.
Property& Description::addProperty(std::vector<Property>& all, std::string_view name, const Binding& getter) {
    return all.emplace_back(Property{std::string(name), {std::string(name), {{name, getter}}}});
}

Property& Description::addProperty(std::vector<Property>& all, std::string_view name, const Binding& getter,
                                   const Binding& setter) {
    Property& property = addProperty(all, name, getter);
    property.setter = {std::string(name), {{name, setter}}};
    return property;
}

}  // namespace dorvo
