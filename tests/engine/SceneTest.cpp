/*
 * Builds small scenes in memory, moves them on with World::frame() and compares what happened with
 * exact text or numbers. Witness components append a line to the shared string history from their
 * hooks, and happened() hands that text over and empties it, so an expectation covers just what
 * came since the previous call. SetUp fixes the clock at a quarter second per frame, which makes
 * waiting times countable in frames. Other tests drive the same scenes from scripts, from
 * coroutines and through rectangles.
 */
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/script/ScriptState.h"
#include "engine/time/Clock.h"
#include "support/Errors.h"

namespace dorvo {
namespace {

std::string history;

// A plain object, not a component, that a component can hold in a field. Its place shows whether a
// copy also redirects the references inside such a record.
class Plan : public Object {
public:
    static void describe(ClassOf<Plan>& it) {
        it.extends<Object>();
        it.field("steps", &Plan::steps);
        it.field("place", &Plan::place);
    }
    std::vector<std::int32_t> steps;
    Ref<SceneObject> place;
};

class Witness : public Component {
public:
    static void describe(ClassOf<Witness>& it) {
        it.extends<Component>();
        // Label goes through a getter and a setter so that the setter can refuse a value. Copying
        // writes described fields through it, while a test that assigns label directly in C++ goes
        // around it.
        it.field(
            "label", +[](Witness& self) { return self.label; },
            +[](Witness& self, std::string label) {
                if (label == "refuses copies") throw ArgumentError(label);
                self.label = label;
            });
        it.field("friend", &Witness::other);
        it.field("plan", &Witness::plan);
        it.operation("greet", +[](Witness& self, std::string name) { self.note("hello " + name); });
    }
    std::string label = "w";
    Ref<Witness> other;
    Ref<Plan> plan;
    // Not described as a field, so it is filled by onCreated alone.
    Ref<List> held;
    bool failing = false;
    void note(const std::string& what) { history += label + " " + what + "; "; }
    void onCreated() override {
        held = create<List>();  // a component makes objects as everybody does
        note("created");
    }
    void onEnabled() override { note("enabled"); }
    void onStart() override { note("start"); }
    void onUpdate() override {
        // Thrown before the note, so a failing witness leaves no "update" in the history.
        if (failing) throw Error("broken");
        note("update");
    }
    void onDisabled() override { note("disabled"); }
    void onDestroyed() override { note("destroyed"); }
};

class SceneTest : public ::testing::Test {
protected:
    void SetUp() override {
        // With this step, seconds(1) takes four frames.
        Clock::setStep(0.25);
        log::setPrinting(false);
        history.clear();
    }
    std::string happened() { return std::exchange(history, {}); }
};

TEST_F(SceneTest, HooksComeInTheOrderOfALife) {
    Ref<SceneObject> object = SceneObject::make("lamp");
    Ref<Witness> witness = object->add<Witness>();
    // Adding to an active object creates and enables at once; start and update wait for the next
    // frame.
    EXPECT_EQ(happened(), "w created; w enabled; ");
    World::frame();
    EXPECT_EQ(happened(), "w start; w update; ");
    object->setActive(false);
    World::frame();
    EXPECT_EQ(happened(), "w disabled; ");
    object->setActive(true);
    // Destruction is deferred to the end of the frame: the reference still holds and the last
    // update still runs, but lookups by name already miss the object. "start" doesn't come again
    // after the second enabling.
    object->destroy();
    EXPECT_TRUE(object);
    EXPECT_FALSE(SceneObject::find("lamp"));
    World::frame();
    EXPECT_EQ(happened(), "w enabled; w update; w disabled; w destroyed; ");
    EXPECT_FALSE(object);
    // The Ref keeps the memory of the destroyed component readable, but its ties to the scene are
    // cut: owner() is empty and transform() throws.
    EXPECT_EQ(witness->label, "w");
    EXPECT_FALSE(witness->owner());
    EXPECT_THROW(witness->transform(), NullReference);
}

TEST_F(SceneTest, ACopyRefersToItsOwnPartsAndWakesAsAWhole) {
    Ref<SceneObject> lamp = SceneObject::make("lamp"), bulb = SceneObject::make("bulb");
    bulb->transform().setParent(Ref<Transform>(&lamp->transform()));
    // Inactive before the witnesses are added, so their hooks are held back. The copy is inactive
    // too and wakes with setActive(true), parent before child.
    lamp->setActive(false);
    Ref<Witness> outer = lamp->add<Witness>(), inner = bulb->add<Witness>();
    inner->label = "i";
    outer->other = inner;
    EXPECT_EQ(happened(), "");
    Ref<SceneObject> copy = lamp->copy();
    EXPECT_EQ(copy->name(), "lamp(Clone)");
    copy->setActive(true);
    EXPECT_EQ(happened(), "w created; w enabled; i created; i enabled; ");
    // The reference to the inner witness now leads into the copy, not back to the original bulb.
    // The suffix goes to the copied root alone.
    EXPECT_EQ(copy->get<Witness>()->other->owner()->path(), "lamp(Clone)/bulb");
    // The message stays with the object it is sent to; the witness on the bulb below doesn't
    // greet.
    copy->send("greet", {"you"});
    EXPECT_EQ(happened(), "w hello you; ");
}

TEST_F(SceneTest, ARecordInAFieldIsCopiedWithIt) {
    Ref<SceneObject> lamp = SceneObject::make("lamp");
    Ref<Witness> witness = lamp->add<Witness>();
    witness->plan = create<Plan>();
    witness->plan->steps = {1, 2};
    witness->plan->place = lamp;
    Ref<SceneObject> copy = lamp->copy();
    Ref<Plan> plan = copy->get<Witness>()->plan;
    // The record is duplicated rather than shared, and its place, which named the lamp, names the
    // copy.
    EXPECT_NE(plan, witness->plan);
    EXPECT_EQ(plan->steps.size(), 2u);
    EXPECT_EQ(plan->place, copy);
}

TEST_F(SceneTest, AFailedCopyLeavesNothing) {
    Ref<SceneObject> lamp = SceneObject::make("lamp"), bulb = SceneObject::make("bulb");
    bulb->transform().setParent(Ref<Transform>(&lamp->transform()));
    lamp->add<Witness>();
    // Set directly, so the original accepts it and the throw comes when the copy is given its
    // label.
    bulb->add<Witness>()->label = "refuses copies";
    // Empties the history of the originals' hooks, so that the empty text below proves that no
    // part of the failed copy ever woke.
    happened();
    EXPECT_THROW(lamp->copy(), ArgumentError);
    EXPECT_EQ(World::roots().size(), 1u);
    EXPECT_EQ(happened(), "");
    // A new object wakes as usual, so the failure left nothing switched that holds new objects
    // asleep.
    EXPECT_TRUE(SceneObject::make("next")->isActiveInHierarchy());
}

TEST_F(SceneTest, LookupsFindWhatRunsAndSkipWhatIsGone) {
    Ref<SceneObject> lamp = SceneObject::make("lamp"), bulb = SceneObject::make("bulb"),
                     wire = SceneObject::make("wire");
    bulb->transform().setParent(Ref<Transform>(&lamp->transform()));
    wire->transform().setParent(Ref<Transform>(&bulb->transform()));
    Ref<Witness> witness = bulb->add<Witness>();
    EXPECT_EQ(SceneObject::find("lamp/bulb"), bulb);
    EXPECT_EQ(SceneObject::find("/lamp"), lamp);
    // A leading slash asks for a root, and the bulb is a child.
    EXPECT_FALSE(SceneObject::find("/bulb"));
    EXPECT_EQ(World::find<Witness>(), witness);
    EXPECT_EQ(wire->getAbove<Witness>(), witness.get());
    // A search by bare name or type skips what is inactive, and the wire is inactive through its
    // parent. A path that starts at the active lamp still goes down into inactive children.
    bulb->setActive(false);
    EXPECT_FALSE(World::find<Witness>());
    EXPECT_FALSE(SceneObject::find("wire"));
    EXPECT_EQ(SceneObject::find("lamp/bulb/wire"), wire);
    EXPECT_EQ(lamp->getBelow<Witness>(true).size(), 1u);
    bulb->setActive(true);
    // destroy() hides the component from get() at once but leaves it alive until the frame ends,
    // whereas destroyNow() ends it on the spot.
    witness->destroy();
    EXPECT_FALSE(bulb->get<Witness>());
    Ref<Witness> second = bulb->add<Witness>();
    EXPECT_EQ(bulb->get<Witness>(), second.get());
    second->destroyNow();
    EXPECT_FALSE(second);
    EXPECT_TRUE(witness);
    World::frame();
    EXPECT_FALSE(witness);
    EXPECT_EQ(bulb->components().size(), 1u);

    bulb->destroy();
    EXPECT_FALSE(lamp->transform().find("bulb/wire"));
    EXPECT_TRUE(bulb->transform().find("wire"));  // it keeps its own parts while it still runs
}

TEST_F(SceneTest, ScriptsBuildAndSearchTheTree) {
    registerEngineClasses();
    ClassRegistry::add<Witness>();
    Ref<ScriptState> script = create<ScriptState>();
    for (const ClassInfo* info : {&classOf<SceneObject>(), &classOf<Witness>(), &classOf<RectTransform>()})
        script->registerClass(*info);
    // The cases share one state and build on each other's globals, so their order matters. A
    // boolean result reads "True", while tostring inside the script gives "true". In the last case
    // the copy goes at once and the bulb is still counted until the frame ends, so two children
    // become one; find answers nil because the lamp is inactive.
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"O = Engine.SceneObject lamp = O.New('lamp', 'RectTransform', 'Witness') return "
         "lamp:GetComponent('Witness').name",
         "lamp"},
        {"bulb = O.New('bulb') bulb.transform:SetParent(lamp.transform) return O.Find('lamp/bulb') == bulb", "True"},
        {"bulb:AddComponent('Witness').label = 'b' return lamp:GetComponentsInChildren('Witness').Count", "2"},
        {"return bulb:GetComponentInParent('Witness').label .. lamp:GetComponentInChildren('Witness').label", "bw"},
        {"return O.FindObjectOfType('Witness').transform == lamp.transform", "True"},
        {"lamp.tag = 'light' return bulb.transform.parent:CompareTag('light')", "True"},
        {"copy = O.Instantiate(bulb, lamp.transform) return copy.name .. lamp.transform.childCount", "bulb(Clone)2"},
        {"lamp:SetActive(false) return tostring(copy.activeSelf) .. tostring(copy.activeInHierarchy)", "truefalse"},
        {"O.DestroyImmediate(copy) O.Destroy(nil) O.Destroy(bulb) return tostring(O.Find('lamp')) .. "
         "lamp.transform.childCount",
         "nil1"},
    };
    for (auto& one : cases) EXPECT_EQ(script->run(one.chunk, "=test").toText(), one.result) << one.chunk;
}

TEST_F(SceneTest, AnErrorInAHookIsLoggedAndTheFrameGoesOn) {
    testing::expectErrors();
    std::string logged;
    int id = log::listen([&](const log::Line& line) { logged += line.message + " @ " + line.stack; });
    Ref<SceneObject> object = SceneObject::make("lamp");
    object->add<Witness>()->failing = true;
    object->add<Witness>()->label = "second";
    World::frame();
    // The listener refers to the local text, so it has to go before that text does.
    log::stopListening(id);
    // Equality also shows that the error was logged just once.
    EXPECT_EQ(logged, "broken @ onUpdate of lamp (Witness)");
    EXPECT_NE(happened().find("second update"), std::string::npos);
}

// Counts once on each of three resumptions, then waits a second and writes 100. The routine keeps
// the bare pointer, so the number must outlive it.
Routine count(int* steps) {
    for (int i = 0; i < 3; ++i) {
        ++*steps;
        co_await nextFrame();
    }
    co_await seconds(1);
    *steps = 100;
}
Routine follow(Ref<RunningRoutine> other, int* steps) {
    co_await until(other);
    ++*steps;
}

TEST_F(SceneTest, RoutinesGoOnFrameByFrame) {
    Ref<SceneObject> object = SceneObject::make("lamp");
    Ref<Witness> witness = object->add<Witness>();
    int steps = 0;
    World::frame();
    Ref<RunningRoutine> routine = witness->start(count(&steps));
    Ref<RunningRoutine> follower = witness->start(follow(routine, &steps));
    // start() runs the routine up to its first wait, so 1 is there before another frame. The next
    // two frames make 2 and 3, the third begins the wait of a second, and the fourth after that
    // ends it.
    EXPECT_EQ(steps, 1);
    for (int frame = 1; frame <= 2; ++frame) World::frame();
    EXPECT_EQ(steps, 3);
    for (int frame = 1; frame <= 4; ++frame) World::frame();  // waits from the third frame on
    EXPECT_EQ(steps, 3);
    World::frame();
    EXPECT_EQ(steps, 100);
    World::frame();
    // Whoever waits for another routine goes on one frame after that one has finished.
    EXPECT_EQ(steps, 101);
    witness->start(count(&steps));
    // Deactivating stops the routine that had just counted to 102, and an inactive object starts
    // none: the answer is empty and nothing is counted.
    object->setActive(false);
    World::frame();
    EXPECT_EQ(steps, 102);
    EXPECT_FALSE(witness->start(count(&steps)));
}

class Starter : public Component {
public:
    static void describe(ClassOf<Starter>& it) { it.extends<Component>(); }
    void onUpdate() override {
        // Starts one routine from within an update; steps is 1 from then on, which keeps later
        // updates from starting another.
        if (steps == 0) start(count(&steps));
    }
    int steps = 0;
};

TEST_F(SceneTest, ARoutineIsNotResumedInTheFrameThatStartedIt) {
    Ref<Starter> starter = SceneObject::make("lamp")->add<Starter>();
    World::frame();
    EXPECT_EQ(starter->steps, 1);
    World::frame();
    EXPECT_EQ(starter->steps, 2);
}

TEST_F(SceneTest, RectanglesAreLaidOutWhenAsked) {
    Ref<SceneObject> panel = SceneObject::makeRect("panel");
    panel->rectTransform()->setSizeDelta({200, 100});
    Ref<SceneObject> bar = SceneObject::makeRect("bar", Ref<Transform>(&panel->transform()));
    Ref<RectTransform> rect = bar->rectTransform();
    rect->setAnchorMin({0, 1});
    rect->setAnchorMax({1, 1});
    rect->setPivot({0, 1});
    rect->setOffsetMin({10, -30});
    rect->setOffsetMax({-10, 0});
    // Stretched along the parent's top edge: the width is 200 - 10 - 10 = 180. With the pivot at
    // the top left, the rectangle reaches from -30 up to 0. The pivot lies at -100 + 10 = -90 and
    // 50 from the parent's middle.
    EXPECT_EQ(rect->rect(), (Rect{0, -30, 180, 30}));
    EXPECT_EQ(rect->localPosition(), Vector3(-90, 50, 0));
    panel->rectTransform()->setSizeDelta({300, 100});
    // No frame has run since the parent grew, so the new width, 300 - 20, is worked out on asking.
    // The right edge lies at 150 - 10 = 140.
    EXPECT_EQ(rect->rect().width, 280);
    EXPECT_EQ(rect->worldCorners()[2], Vector3(140, 50, 0));
}

TEST_F(SceneTest, PositiveXRotationLooksDown) {
    Ref<SceneObject> object = SceneObject::make("eye");
    object->transform().setEulerAngles({90, 0, 0});
    EXPECT_NEAR(object->transform().forward().y, -1, 1e-5);
    object->transform().setEulerAngles({30, 50, 70});
    Vector3 back = object->transform().eulerAngles();
    EXPECT_NEAR(back.x, 30, 1e-3);
    EXPECT_NEAR(back.y, 50, 1e-3);
    EXPECT_NEAR(back.z, 70, 1e-3);
}

TEST_F(SceneTest, NothingLivesAfterTheEnd) {
    Ref<SceneObject> object = SceneObject::make("lamp");
    object->add<Witness>()->other = object->add<Witness>();
    World::frame();
    // Lets go of the test's own reference first. The lists that the witnesses made must be gone as
    // well.
    object = nullptr;
    World::end();
    EXPECT_TRUE(livingObjects().empty());
}

}  // namespace
}  // namespace dorvo
