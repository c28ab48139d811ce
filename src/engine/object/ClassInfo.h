#pragma once
#include <cstddef>
#include <cstring>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/object/Call.h"

namespace dorvo {

/// One operation of a class, callable from a script's stack or with a list of values.
class Operation {
public:
    /// Reads the arguments, calls the target on the object, and hands over the answer.
    using Thunk = void (*)(const Operation& operation, Object* self, Call& call);

    template <class F>
    Operation(std::string name, F target, Thunk thunk, const std::vector<Parameter>& parameters)
        : name(std::move(name)), parameters(&parameters), thunk_(thunk) {
        static_assert(sizeof(F) <= sizeof(target_) && std::is_trivially_copyable_v<F>);
        std::memcpy(target_, &target, sizeof(F));
    }

    void call(Object* self, Call& call) const { thunk_(*this, self, call); }
    /// Calls it with values; static operations take no object.
    Value call(Object* self, const std::vector<Value>& arguments) const;
    /// Whether it can be called with so many arguments.
    bool takes(std::size_t count) const;
    template <class F>
    F target() const {
        F target;
        std::memcpy(&target, target_, sizeof(F));
        return target;
    }

    std::string name;
    const std::vector<Parameter>* parameters;  // one list a signature
    const ClassInfo* owner = nullptr;

private:
    alignas(std::max_align_t) std::byte target_[16]{};
    Thunk thunk_;
};

/// All operations of one name; a call goes to the first whose parameters fit best.
struct Overloads {
    std::string name;
    std::vector<Operation> operations;
};

/// A value that is read, and perhaps written, by name.
struct Property {
    std::string name;
    Overloads getter;            // one operation
    Overloads setter;            // one, or none for read-only
    bool saved = false;          // set by scenes and templates, and copied with them
    bool member = false;         // a plain data member
};

/// What is known of a class at run time: the one table from which scripts, templates, JSON and reports read.
class ClassInfo {
public:
    std::string name;
    const ClassInfo* base = nullptr;
    mutable std::string module;                     // the script table that it stands in, global when empty
    std::size_t size = 0;
    std::uint32_t hooks = 0;                        // which of its engine hooks a component overrides
    std::function<Ref<Object>()> make;              // empty when it can't be made by name
    Overloads makers{"New", {}};                    // constructors
    std::vector<Overloads> operations;              // on an object
    std::vector<Overloads> functions;               // on the class
    std::vector<Property> properties;               // of an object
    std::vector<Property> statics;                  // of the class
    std::vector<std::pair<std::string, Value>> constants;
    std::vector<std::string> aliases;               // further names that scripts and templates may use
    std::vector<const ClassInfo* (*)()> needs;      // components that must stand on an object before this one
    std::vector<std::function<void(Object&)>> held;  // each empties a member that is no property
    bool single = false;                            // an object has one such component at most

    bool isA(const ClassInfo& other) const {
        return depth_ >= other.depth_ && ancestors_[other.depth_] == &other;
    }
    // By name, this class first, then its bases; none when there is no such thing.
    const Overloads* findOperation(std::string_view name) const;
    const Overloads* findFunction(std::string_view name) const;
    const Property* findProperty(std::string_view name) const;
    const Property* findStatic(std::string_view name) const;
    /// Every property, those of the bases first. One that a class describes anew stands in its base's place.
    const std::vector<const Property*>& allProperties() const { return allProperties_; }
    /// Those of them that scenes and templates set.
    const std::vector<const Property*>& savedProperties() const { return savedProperties_; }

    // By name, on any object. Each fails with a clear error when there is no such thing.
    static Value get(const Object& object, std::string_view property);
    static void set(Object& object, std::string_view property, const Value& value);
    static Value call(Object& object, std::string_view operation, const std::vector<Value>& arguments = {});

    void settle(const ClassInfo* base, std::string name, std::size_t size);

private:
    std::vector<const ClassInfo*> ancestors_;  // from the root down to itself
    std::size_t depth_ = 0;
    std::vector<const Property*> allProperties_, savedProperties_;
};

/// The classes that can be found by name. Classes are listed in one file a layer; nothing registers itself.
class ClassRegistry {
public:
    template <class... T>
    static void add() {
        (add(classOf<T>()), ...);
    }
    /// `module` is the script table that it stands in, unless the class names one itself.
    static void add(const ClassInfo& info, std::string_view module = {});
    /// None when there is no such class.
    static const ClassInfo* find(std::string_view name);
    /// Fails when there is no such class.
    static const ClassInfo& require(std::string_view name);
    static const std::vector<const ClassInfo*>& all();
};

}  // namespace dorvo
