#include <gtest/gtest.h>

#include "engine/object/ClassOf.h"
#include "engine/script/ScriptState.h"

namespace dorvo {
namespace {

class Lamp : public Object {
public:
    static void describe(ClassOf<Lamp>& it) {
        it.extends<Object>();
        it.constructor();
        it.property("watts", &Lamp::watts, &Lamp::setWatts);
        it.property("room", &Lamp::room);
        it.property("next", &Lamp::next);
        it.operation("add", &Lamp::add);
        it.operation("place", &Lamp::place);
        it.operation("place", +[](Lamp& lamp, double x) { return "at " + std::to_string(static_cast<int>(x)); });
        it.function("count", +[] { return total; });
        it.variable("total", &total);
        it.constant("volts", 230);
        it.operation("each", +[](Lamp& lamp, Callback<double(Lamp&, int)> visit) { return visit(lamp, 3); });
        it.operation("join", +[](Lamp&, Arguments all) { return List(all).toText(); });
    }
    double watts() const { return watts_; }
    void setWatts(double watts) { watts_ = watts; }
    double add(double a, double b) { return a + b; }
    std::string place(const std::string& room) { return "in " + room; }
    std::string room;
    Ref<Lamp> next;
    static inline int total = 5;
    void destroy() { markDestroyed(); }

private:
    double watts_ = 60;
};

class Spotlight : public Lamp {
public:
    static void describe(ClassOf<Spotlight>& it) {
        it.extends<Lamp>();
        it.constructor();
        it.property("angle", &Spotlight::angle);
    }
    Vector3 angle{1, 2, 3};
};

class ScriptTest : public testing::Test {
protected:
    void SetUp() override {
        state = create<ScriptState>();
        state->registerClass(classOf<Spotlight>());
        state->registerClass(classOf<List>());
    }
    std::string run(const std::string& chunk) {
        try {
            return state->run(chunk, "=test").toText();
        } catch (const ScriptError& error) {
            return error.what();
        }
    }
    Ref<ScriptState> state;
};

TEST_F(ScriptTest, ScriptsUseADescribedClass) {
    struct { const char* chunk; const char* result; } cases[] = {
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
        {"return require('cjson').encode({1, 2})", "[1,2]"},
    };
    for (auto& one : cases) EXPECT_EQ(run(one.chunk), one.result) << one.chunk;
}

TEST_F(ScriptTest, WrongUseIsAScriptErrorThatNamesOperationAndArgument) {
    struct { const char* chunk; const char* message; } cases[] = {
        {"Lamp.New():add(2)", "test:1: Lamp.add takes 2 arguments, not 1"},
        {"Lamp.New():add(2, {})", "test:1: Lamp.add: argument 2 must be a number, not a table"},
        {"Lamp.New().next = List.New()", "test:1: Lamp.next: argument 1 must be a Lamp, not a List"},
        {"Lamp.New().add(1, 2)", "test:1: Lamp.add is called on a Lamp, as object:add(…)"},
        {"Lamp.New().wats = 3", "test:1: Lamp has no property 'wats'"},
        {"Lamp.New():place({})", "test:1: Lamp.place: no form takes (a table)"},
        {"Lamp.New():place('hall', 'left')", "test:1: Lamp.place takes 1 argument, not 2"},
        {"Lamp.total = 0/0", "test:1: Lamp.total: argument 1 must be a whole number, not NaN"},
    };
    for (auto& one : cases) EXPECT_EQ(run(one.chunk), one.message) << one.chunk;
    EXPECT_EQ(run("return 1"), "1");
}

TEST_F(ScriptTest, TheSameFunctionIsTheSameCallback) {
    Value a = state->run("function f() end return f", "=test"), b = state->run("return f", "=test");
    EXPECT_EQ(a, b);
    EXPECT_EQ(state->function("f"), a.as<ScriptFunction>());
    EXPECT_FALSE(state->function("Lamp.nothing"));
    state->close();
    EXPECT_TRUE(a.as<ScriptFunction>()->call({}).isNone());
}

TEST_F(ScriptTest, ObjectsThatScriptsDropAreFreed) {
    auto lamps = [] {
        for (auto& one : livingObjects())
            if (one.className == "Lamp") return one.count;
        return std::size_t(0);
    };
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
    EXPECT_EQ(lamp->room, "hall");
    EXPECT_THROW(*Ref<Lamp>(), NullReference);
}

TEST(RefTest, CyclesEndWhenEverythingLetsGo) {
    {
        Ref<Lamp> a = create<Lamp>(), b = create<Lamp>();
        a->next = b;
        b->next = a;
    }
    Object::freeUnreferenced();
    EXPECT_EQ(livingObjects().size(), 1u);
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
