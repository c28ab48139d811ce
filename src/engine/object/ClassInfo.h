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

struct Property;

/// A function or a member of any type, together with the thunk that knows that type.
struct Binding {
    /// Reads the arguments, calls the target on the object, and hands over the answer.
    using Thunk = void (*)(const Binding& binding, Object* self, Call& call);

    Binding(Thunk thunk, const Parameters& parameters, const Parameter* answer = nullptr)
        : thunk(thunk), parameters(&parameters), answer(answer) {}

    Thunk thunk;
    const Parameters* parameters;  // one list a signature
    const Parameter* answer;       // none when it answers nothing
    alignas(void*) std::byte target[16]{};
};

/// One operation of a class, callable from a script's stack or with a list of values.
class Operation : public Binding {
public:
    Operation(std::string_view name, const Binding& binding);

    void call(Object* self, Call& call) const {
        call.self_ = self;
        thunk(*this, self, call);
    }
    /// Calls it with values; static operations take no object.
    Value call(Object* self, const std::vector<Value>& arguments) const;
    /// Whether it can be called with so many arguments.
    bool takes(std::size_t count) const;

    std::string name;
    const ClassInfo* owner = nullptr;
    const Property* property = nullptr;  // the one that it reads, when that can be written too
    bool takesAnyNumber = false;         // 0/0 and infinity too
};

/// All operations of one name; a call goes to the first whose parameters fit best.
struct Overloads {
    std::string name;
    std::vector<Operation> operations;
};

/// A value that is read, and perhaps written, by name.
struct Property {
    std::string name;
    Overloads getter;     // one operation
    Overloads setter;     // one, or none for read-only
    bool saved = false;   // set by scenes and templates, and copied with them
    bool member = false;  // a plain data member
};

/// What is known of a class at run time: the one table from which scripts, templates, JSON and reports read.
class ClassInfo {
public:
    std::string name;
    const ClassInfo* base = nullptr;
    mutable std::string module;  // the script table that it stands in, global when empty
    std::size_t size = 0;
    std::uint32_t hooks = 0;                           // which of its engine hooks a component overrides
    Ref<Object> (*make)() = nullptr;                   // none when it can't be made by name
    bool (*isImplementedBy)(const Object&) = nullptr;  // of an interface
    Overloads makers{"New", {}};                       // constructors
    std::vector<Overloads> operations;                 // on an object
    std::vector<Overloads> functions;                  // on the class
    std::vector<Property> properties;                  // of an object
    std::vector<Property> statics;                     // of the class
    std::vector<std::pair<std::string, Value>> constants;
    std::vector<std::string> aliases;           // further names that scripts and templates may use
    std::vector<const ClassInfo* (*)()> needs;  // components that must stand on an object before this one
    std::vector<Operation> held;                // each empties a member that is no property
    bool single = false;                        // an object has one such component at most

    bool isA(const ClassInfo& other) const { return depth_ >= other.depth_ && ancestors_[other.depth_] == &other; }
    /// Whether an object is of this class, or has this interface.
    bool isClassOf(const Object& object) const {
        return isImplementedBy ? isImplementedBy(object) : object.classInfo().isA(*this);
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

template <class... T>
struct ClassList {};

/// The classes that can be found by name. Classes are listed in one file a layer; nothing registers itself.
class ClassRegistry {
public:
    template <class... T>
    static void add() {
        (add(classOf<T>()), ...);
    }
    /// For the lists of classes, which name them without their headers.
    template <class... T>
    static void add(ClassList<T...>, std::string_view module = {}) {
        for (const ClassInfo& (*describe)() : {&classOf<T>...}) add(describe(), module);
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
