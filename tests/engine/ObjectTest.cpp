/*
 * Checks the object model from two sides: through scripts that use classes described with ClassOf,
 * and directly through Ref, Value, Dictionary and Callback. Lamp and Spotlight are described once,
 * registered with a ScriptState, and then read, written and called by short chunks whose results
 * are compared as text. The later tests look at lifetime: destroying an object ends its use but
 * not its memory, and the counts of living objects are shared by the whole process, so a test that
 * leaves objects behind disturbs those that count.
 */
#include <gtest/gtest.h>

#include "engine/object/ClassOf.h"
#include "engine/script/ScriptState.h"

namespace dorvo {
namespace {

// Doesn't derive from Object, so a Ref to it has to find the reference count through the object
// that implements it.
class ISwitch {
public:
    virtual ~ISwitch() = default;
    virtual std::string flip() = 0;
};

// The gap between 0 and 14 lets a test assign 3, which lies between the two values but is neither.
enum class Socket { bayonet, screw = 14 };

class Lamp : public Object {
public:
    static void describe(ClassOf<Lamp>& it) {
        it.extends<Object>();
        it.constructor();
        it.property("watts", &Lamp::watts, &Lamp::setWatts);
        it.property("room", &Lamp::room);
        it.property("next", &Lamp::next);
        it.property("socket", &Lamp::socket);
        it.property("tint", &Lamp::tint);
        it.property("bulbs", &Lamp::bulbs);
        it.property("dim", &Lamp::dim);
        it.property("wall", &Lamp::wall);
        it.operation("add", &Lamp::add);
        it.operation("place", &Lamp::place);
        // A second description under one name adds a form instead of replacing the first. The
        // argument's type picks the form: 'hall' goes to the member function, 4 to this one.
        it.operation("place", +[](Lamp& lamp, double x) { return "at " + std::to_string(static_cast<int>(x)); });
        it.function("count", +[] { return total; });
        it.variable("total", &total);
        it.constant("volts", 230);
        // The script's function arrives as a typed callback and its result is converted back to a
        // number: 60 watts times 3 gives the 180 expected below.
        it.operation("each", +[](Lamp& lamp, Callback<double(Lamp&, int)> visit) { return visit(lamp, 3); });
        // Takes however many arguments come, and a nil among them keeps its place as an empty
        // entry.
        it.operation("join", +[](Lamp&, Arguments all) { return List(all).toText(); });
    }
    double watts() const { return watts_; }
    void setWatts(double watts) { watts_ = watts; }
    double add(double a, double b) { return a + b; }
    std::string place(const std::string& room) { return "in " + room; }
    std::string room;
    Ref<Lamp> next;
    Socket socket = Socket::bayonet;
    Color tint;
    std::vector<std::string> bulbs{"one"};
    Callback<void(double)> dim;
    Ref<ISwitch> wall;
    static inline int total = 5;
    void destroy() { markDestroyed(); }

private:
    double watts_ = 60;
};

// ISwitch is the second base, so a pointer to it differs from the pointer to the same object as a
// Lamp. Comparing references must see past that.
class Spotlight : public Lamp, public ISwitch {
public:
    static void describe(ClassOf<Spotlight>& it) {
        it.extends<Lamp>();
        it.constructor();
        it.property("angle", &Spotlight::angle);
    }
    // Binds the callback to this very object, so that s.dim(25) in a script ends in setWatts.
    void onMade() override { dim = {this, &Lamp::setWatts}; }
    std::string flip() override { return "on in " + room; }
    Vector3 angle{1, 2, 3};
};

class ScriptTest : public testing::Test {
protected:
    void SetUp() override {
        state = create<ScriptState>();
        // Lamp isn't registered by itself; it comes along as the base of Spotlight, and scripts
        // can then use it by name.
        state->registerClass(classOf<Spotlight>());
        state->registerClass(classOf<List>());
        state->registerClass(classOf<NativeCallback>());
    }
    std::string run(const std::string& chunk) {
        try {
            // The leading = makes Lua use the rest as the chunk's name unchanged, which is why
            // messages begin with "test:1:".
            return state->run(chunk, "=test").toText();
        } catch (const ScriptError& error) {
            return error.what();
        }
    }
    Ref<ScriptState> state;
};

TEST_F(ScriptTest, ScriptsUseADescribedClass) {
    // The chunks share one state and run in order. The sum 230 + 5 + 5 = 240 has to come before
    // the chunk that sets total to 7, since total is static. In the case with bulbs, the list
    // taken early and the one read again both write through to the same vector, so both changes
    // show.
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"return Lamp.New():add(2, 3)", "5"},
        {"local l = Lamp.New() l.watts = 40 return l.watts + 2", "42"},
        {"local s = Spotlight.New() s.room = 'hall' return s.room .. s.watts", "hall60"},
        {"return Lamp.New():place('hall') .. Spotlight.New():place(4)", "in hallat 4"},
        {"return Lamp.volts + Lamp.total + Lamp.count()", "240"},
        {"Lamp.total = 7 return Spotlight.total", "7"},
        {"local a, b = Lamp.New(), Lamp.New() a.next = b return a.next == b and rawequal(a.next, b)", "True"},
        {"return Spotlight.New().angle.y", "2"},
        {"return Lamp.New():each(function(lamp, n) return lamp.watts * n end)", "180"},
        {"return Lamp.New():join(1, 'two', nil, true)", "[1, two, , True]"},
        {"function Lamp:double() return self.watts * 2 end return Spotlight.New():double()", "120"},
        {"local l = Lamp.New() l.socket = 14 return l.socket", "14"},
        {"local l = Lamp.New() l.wall = Spotlight.New() return l.wall.angle.z", "3"},
        {"local l = Lamp.New() local early = l.bulbs l.bulbs:Add('two') early:Insert(0, 'nil') return l.bulbs",
         "[nil, one, two]"},
        {"local s = Spotlight.New() s.dim(25) return s.watts", "25"},
        {"local s = Spotlight.New() local own = s.dim s.dim = print s.dim = own s.dim(7) return s.watts", "7"},
        {"local l = Lamp.New() local before = l.dim l.dim = print return before == nil and l.dim == print", "True"},
        {"return require('cjson').encode({1, 2})", "[1,2]"},
    };
    for (auto& one : cases) EXPECT_EQ(run(one.chunk), one.result) << one.chunk;
}

TEST_F(ScriptTest, WrongUseIsAScriptErrorThatNamesOperationAndArgument) {
    // A property's new value counts as argument 1 in the messages. Where several forms exist, a
    // wrong type lists what was given, while a wrong count is told apart because both forms of
    // place take one argument.
    struct {
        const char* chunk;
        const char* message;
    } cases[] = {
        {"Lamp.New():add(2)", "test:1: Lamp.add takes 2 arguments, not 1"},
        {"Lamp.New():add(2, {})", "test:1: Lamp.add: argument 2 must be a number, not a table"},
        {"Lamp.New().next = List.New()", "test:1: Lamp.next: argument 1 must be a Lamp, not a List"},
        {"Lamp.New().add(1, 2)", "test:1: Lamp.add is called on a Lamp, as object:add(…)"},
        {"Lamp.New().wats = 3", "test:1: Lamp has no property 'wats'"},
        {"Lamp.New():place({})", "test:1: Lamp.place: no form takes (a table)"},
        {"Lamp.New():place('hall', 'left')", "test:1: Lamp.place takes 1 argument, not 2"},
        {"Lamp.New().tint = 'red'", "test:1: Lamp.tint: argument 1 must be a colour, not a text"},
        {"Spotlight.New().angle = {1, 2, 3}", "test:1: Spotlight.angle: argument 1 must be a vector, not a table"},
        {"Spotlight.New().angle = {x = 1}", "test:1: Spotlight.angle: argument 1 must be a vector, not a table"},
        {"Lamp.New().socket = 3",
         "test:1: Lamp.socket: argument 1 must be one of 0 (bayonet), 14 (screw), not a number"},
        {"Lamp.New().wall = Lamp.New()", "test:1: Lamp.wall: argument 1 must be a ISwitch, not a Lamp"},
        {"Lamp.total = 0/0", "test:1: Lamp.total: argument 1 must be a whole number, not NaN"},
    };
    for (auto& one : cases) EXPECT_EQ(run(one.chunk), one.message) << one.chunk;
    // After all these errors the state must still run a chunk.
    EXPECT_EQ(run("return 1"), "1");
}

TEST_F(ScriptTest, TheSameFunctionIsTheSameCallback) {
    Value a = state->run("function f() end return f", "=test"), b = state->run("return f", "=test");
    EXPECT_EQ(a, b);
    EXPECT_EQ(state->function("f"), a.as<ScriptFunction>());
    EXPECT_FALSE(state->function("Lamp.nothing"));
    state->close();
    // A function kept beyond its state can still be called, but does nothing and gives none.
    EXPECT_TRUE(a.as<ScriptFunction>()->call({}).isNone());
}

TEST_F(ScriptTest, ObjectsThatScriptsDropAreFreed) {
    auto lamps = [] {
        for (auto& one : livingObjects())
            if (one.className == "Lamp") return one.count;
        // A class without living objects may have no entry at all, which counts as zero.
        return std::size_t(0);
    };
    // The global keeps the last lamp reachable. In Lua an object with a finalizer outlives the
    // collection that finalizes it, so a second one follows.
    run("for i = 1, 1000 do Lamp.New() end held = Lamp.New() collectgarbage() collectgarbage()");
    Object::freeUnreferenced();
    EXPECT_EQ(lamps(), 1u);
}

TEST(RefTest, ADestroyedObjectTestsAsNoneAndStillAnswers) {
    Ref<Lamp> lamp = create<Lamp>();
    lamp->room = "hall";
    Value held = lamp;
    lamp->destroy();
    EXPECT_FALSE(lamp);
    EXPECT_TRUE(lamp == nullptr);
    EXPECT_TRUE(held.isNone());
    // The reference tests as none, yet it still keeps the memory, so fields remain readable. Only
    // an empty Ref throws.
    EXPECT_EQ(lamp->room, "hall");
    EXPECT_THROW(*Ref<Lamp>(), NullReference);
}

TEST(RefTest, HoldsAnObjectByWhatItCanDo) {
    Ref<Spotlight> light = create<Spotlight>();
    light->room = "hall";
    std::int32_t before = light->references();
    Ref<ISwitch> wall = light;
    EXPECT_EQ(light->references(), before + 1);
    EXPECT_EQ(wall->flip(), "on in hall");
    EXPECT_EQ(wall, as<ISwitch>(Ref<Object>(light)));
    // Made from the bare interface pointer, it must still be the same object as the one held
    // through Spotlight.
    EXPECT_EQ(wall, Ref<ISwitch>(static_cast<ISwitch*>(light.get())));
    EXPECT_FALSE(as<ISwitch>(create<Lamp>()));
    light->destroy();
    EXPECT_FALSE(wall);
    try {
        Ref<ISwitch>()->flip();
        ADD_FAILURE();
    } catch (const NullReference& error) {
        EXPECT_STREQ(error.what(), "there is no ISwitch");
    }
}

// Pointers convert to bool by themselves in C++, so without this ban a const or merely declared
// type could slip into a Value as true.
static_assert(!std::is_constructible_v<Value, const Lamp*> && !std::is_constructible_v<Value, class OnlyDeclared*>);

TEST(DictionaryTest, KeepsItsOrderAndTellsDestroyedKeysApart) {
    Ref<Dictionary> map = create<Dictionary>();
    Ref<Lamp> a = create<Lamp>(), b = create<Lamp>();
    map->set(a, "a");
    map->set(b, "b");
    a->destroy();
    b->destroy();
    // Both keys are destroyed and now test as null, but are still told apart by identity.
    EXPECT_EQ(map->get(b), Value("b"));
    for (int i = 0; i < 30'000; ++i) map->set(i, i);
    // Keys set as int are found again as double, and below as int64: equal numbers are one key.
    // Entries 0 and 1 remain.
    for (int i = 2; i < 30'000; ++i) ASSERT_TRUE(map->remove(static_cast<double>(i)));
    // Overwriting keeps the entry's place, so 0 still stands before 1 in the text.
    map->set(std::int64_t(0), "zero");
    EXPECT_TRUE(map->remove(a));
    EXPECT_EQ(map->toText(), "{null: b, 0: zero, 1: 1}");
}

TEST(RefTest, CyclesEndWhenEverythingLetsGo) {
    {
        Ref<Lamp> a = create<Lamp>(), b = create<Lamp>();
        a->next = b;
        b->next = a;
    }
    Object::freeUnreferenced();
    // One entry is one class, not one object: both lamps are still alive, each held by the other's
    // next.
    EXPECT_EQ(livingObjects().size(), 1u);
    // Makes objects let go of what they hold, which breaks the cycle that counting alone can't.
    Object::releaseAllHeld();
    EXPECT_TRUE(livingObjects().empty());
}

TEST(CallbackTest, ComparesObjectAndOperation) {
    Ref<Lamp> a = create<Lamp>(), b = create<Lamp>();
    using Change = Callback<void(double)>;
    EXPECT_EQ(Change(a, &Lamp::setWatts), Change(a, &Lamp::setWatts));
    EXPECT_FALSE(Change(a, &Lamp::setWatts) == Change(b, &Lamp::setWatts));
    Change(a, &Lamp::setWatts)(12);
    EXPECT_EQ(a->watts(), 12);
}

}  // namespace
}  // namespace dorvo
