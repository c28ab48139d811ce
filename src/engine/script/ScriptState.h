#pragma once
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/object/ClassOf.h"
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
    void releaseHeld() override { close(); }

    /// None once it is closed, and while it is lent.
    lua_State* handle() const { return lent_ || closing_ ? nullptr : script_; }
    /// Ends it. Functions and tables that are still held become empty references. A state that is lent ends when it
    /// comes back, and one whose scripts are running ends when they are done.
    void close();

    /// Makes a class and its bases known to the scripts. Doing it again changes nothing.
    void registerClass(const ClassInfo& info);
    bool hasClass(const ClassInfo& info) const { return classes_.contains(&info); }
    /// Makes it known when a script first requires it, by its module and name.
    void preloadClass(const ClassInfo& info);
    /// Pushes the table of all listed classes and modules by name. Each class becomes known when it is first used.
    void pushAllClasses(lua_State* script);

    /// For scripts that were downloaded: takes away what starts programs, loads native code or reaches into memory.
    /// That is `os.execute`, `io.popen`, `package.loadlib`, `ffi`, bytecode, and `debug` but for traces.
    void confine();

    /// A function of ours as a script sees it. The name is for its error messages.
    template <class F>
    Ref<ScriptFunction> native(const std::string& name, F function) {
        return native(detail::makeFunction(name, +function));
    }
    /// The same as an entry of a library, whose table lies on top of the stack.
    template <class F>
    static void addNative(lua_State* script, const std::string& library, const std::string& name, F function) {
        addNative(script, detail::makeFunction(library + "." + name, +function));
    }

    /// Runs a chunk and answers its first result.
    Value run(std::string_view chunk, const std::string& name);
    /// The chunk as a function, which hasn't run yet.
    Ref<ScriptFunction> compile(std::string_view chunk, const std::string& name);
    /// The function behind a dotted global name; none when there is none. A table may have inherited it, but not from
    /// the globals.
    Ref<ScriptFunction> function(std::string_view dottedName);

    /// The objects that scripts have handles of, those that wait for the collector too. None while it is lent.
    std::vector<Value> heldObjects() const;

    /// Leaves the state to a worker, which may do nothing but `compile`. Until it is taken back, everybody else finds
    /// no functions, calls answer nothing, and the collector rests. Both are for the main thread. Lending fails
    /// in the middle of a script's call.
    void lend();
    void takeBack();
    bool isLent() const { return lent_; }

    /// Holds a state open while its scripts run.
    class Use {
    public:
        explicit Use(ScriptState& state) : state_(state), outer_(std::exchange(running_, &state)) { ++state_.uses_; }
        ~Use() {
            running_ = outer_;
            if (--state_.uses_ == 0 && state_.closing_) state_.close();
        }
        Use(const Use&) = delete;

    private:
        ScriptState& state_;
        ScriptState* outer_;
    };
    /// The one whose script is calling; none outside of a call.
    static ScriptState* running() { return running_; }
    /// A state is being taken apart at this moment, and only its finalizers still run.
    static bool isOneEnding() { return ending_; }

    // Between values and a state's stack.
    static void push(lua_State* script, const Value& value);
    static void pushObject(lua_State* script, Object* object);
    static Value read(lua_State* script, int index);
    /// A text, or a number with all the digits that it keeps; empty for anything else.
    static std::string textAt(lua_State* script, int index);
    /// The object behind a handle, destroyed or not; none for anything else.
    static Object* objectAt(lua_State* script, int index);
    /// For an object that a new one takes the place of: what scripts hold of the old one is the new one from now on.
    static void replaceObject(Object& old, Object& successor);
    static ScriptState& of(lua_State* script);

private:
    friend class ScriptCall;
    friend class ScriptFunction;
    friend class ScriptReference;
    // Fixed places in the registry, the same in every state. `luaL_ref` continues behind them.
    enum Slot {
        // clang-format off
        stateSlot = 1, handlesSlot, metatablesSlot, describeClassSlot, traceSlot, bindSlot,
        inheritSlot, makeInt64Slot, splitInt64Slot, classesSlot, valueTypesSlot
        // clang-format on
    };

    void prepareClasses();
    /// Runs a chunk and keeps the function that it answers.
    void keep(Slot slot, std::string_view chunk, const char* name);
    template <class T>
    static Value reference(lua_State* script, int index);
    Ref<ScriptFunction> native(Operation operation);
    static void addNative(lua_State* script, Operation operation);
    static void pushMetatable(lua_State* script, const ClassInfo& info);
    Value readValueType(lua_State* script, int index) const;
    static void pushClassTable(lua_State* script, const ClassInfo& info);
    static int openClass(lua_State* script);
    /// A script may run meanwhile, which needs a `Use`.
    std::string_view pushFunction(std::string_view dottedName);
    int pushInherited(int table, int key);
    void forget(const void* identity, int reference);

    lua_State* script_;
    std::shared_ptr<ScriptState*> self_;
    std::unordered_map<const void*, ScriptReference*> references_;  // by the value's address
    std::unordered_set<const ClassInfo*> classes_;
    const void* valueTypes_[6];  // the metatables of vectors, rotations, colours and rectangles

    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, std::vector<int>, Hash, std::equal_to<>> paths_;  // dotted names, split into keys

    static inline std::vector<ScriptState*> all_;
    static inline ScriptState* running_ = nullptr;
    static inline bool ending_ = false;
    std::deque<Overloads> natives_;
    int uses_ = 0;
    bool lent_ = false;
    bool closing_ = false;
    bool confined_ = false;
    std::vector<std::pair<const void*, int>> forgotten_;  // while it was lent
};

}  // namespace dorvo
