#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

#include "engine/object/ClassInfo.h"
#include "engine/script/ScriptFunction.h"

struct lua_State;

namespace dorvo {

/// One Lua state with the described classes in it.
///
/// Objects cross as handles that count as references; the same object is always the same handle. Errors cross both
/// ways: an `Error` thrown by an operation becomes a script error, a script error becomes a `ScriptError`.
class ScriptState : public Object {
public:
    ScriptState();
    ~ScriptState() override;
    static void describe(ClassOf<ScriptState>& it);

    /// None once it is closed.
    lua_State* handle() const { return script_; }
    /// Ends it. Functions and tables that are still held become empty references.
    void close();

    /// Makes a class and its bases known to the scripts. Doing it again changes nothing.
    void registerClass(const ClassInfo& info);
    bool hasClass(const ClassInfo& info) const { return classes_.contains(&info); }

    /// Runs a chunk and answers its first result.
    Value run(std::string_view chunk, const std::string& name);
    /// The function behind a dotted global name, read without metamethods; none when there is none.
    Ref<ScriptFunction> function(std::string_view dottedName);

    /// Calls the function that lies under its arguments on the stack and leaves `results` in its place.
    /// Fails with a `ScriptError`; the stack is then as it was below the function.
    static void protectedCall(lua_State* script, int arguments, int results);

    // Between values and a state's stack.
    static void push(lua_State* script, const Value& value);
    static void pushObject(lua_State* script, Object* object);
    static Value read(lua_State* script, int index);
    /// The object behind a handle, destroyed or not; none for anything else.
    static Object* objectAt(lua_State* script, int index);
    static ScriptState& of(lua_State* script);

private:
    friend class ScriptReference;
    template <class T>
    static Value reference(lua_State* script, int index);
    static void pushMetatable(lua_State* script, const ClassInfo& info);
    Value readValueType(lua_State* script, int index) const;

    lua_State* script_;
    std::shared_ptr<ScriptState*> self_;
    std::unordered_map<const void*, ScriptReference*> references_;  // by the value's address
    std::unordered_set<const ClassInfo*> classes_;
    const void* valueTypes_[6];  // the metatables of vectors, rotations, colours and rectangles
};

}  // namespace dorvo
