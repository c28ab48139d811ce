#pragma once
#include <memory>
#include <vector>

#include "engine/object/Collections.h"

struct lua_State;

namespace dorvo {

class ScriptState;

/// A value that stays in a script state, held by a counted reference. It outlives its state as an empty reference.
class ScriptReference : public Object {
public:
    ~ScriptReference() override;
    static void describe(ClassOf<ScriptReference>& it);

    /// Its state is still there.
    bool isOpen() const;
    /// The value on top of the state's stack; nil when the state is gone.
    void push(lua_State* script) const;
    ScriptState* state() const;

protected:
    friend class ScriptState;
    /// Takes the value on top of the stack.
    explicit ScriptReference(lua_State* script);

private:
    std::shared_ptr<ScriptState*> state_;  // holds none once the state is closed
    int reference_;
    const void* identity_;
};

/// A script's function. The same function is always the same object, so callbacks compare.
class ScriptFunction : public ScriptReference {
public:
    static void describe(ClassOf<ScriptFunction>& it);
    /// Runs it and answers its first result. Fails with a `ScriptError` that names what went wrong and where.
    Value call(const std::vector<Value>& arguments) const;
    /// The function that calls this one with a table before its arguments. Scripts make callbacks of their methods this
    /// way, and the same two make the same callback:
    ///
    ///     it.function("ClickCallback", &ScriptFunction::bind);
    static Ref<ScriptFunction> bind(const Ref<ScriptFunction>& function, const std::optional<Value>& self);

private:
    friend class ScriptState;
    template <class U, class... A>
    friend Ref<U> create(A&&...);
    using ScriptReference::ScriptReference;
};

/// A script's table.
class ScriptTable : public ScriptReference {
public:
    static void describe(ClassOf<ScriptTable>& it);
    /// An empty one.
    static Ref<ScriptTable> make(const ScriptState& state);
    /// One entry, read without metamethods.
    Value get(const Value& key) const;
    void set(const Value& key, const Value& value) const;
    /// An entry as a 16-bit number. Fails with a `ScriptError` when it is none, or too large for one.
    std::int16_t int16(const Value& key) const;
    /// Its keys, in no order.
    std::vector<Value> keys() const;
    /// Its keys with their values, in no order. A 64-bit key is found only so: each is a key of its own.
    std::vector<std::pair<Value, Value>> entries() const;
    /// Its entries 1, 2, 3 … up to the first gap.
    Ref<List> toList() const;

private:
    friend class ScriptState;
    template <class U, class... A>
    friend Ref<U> create(A&&...);
    using ScriptReference::ScriptReference;
};

}  // namespace dorvo
