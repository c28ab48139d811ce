/*
 * Checks what ends, when and how often, while hooks destroy, move or add objects in the middle of
 * a destruction. Meddler counts its hooks and runs a test's deed inside one of them, and the
 * fixture gathers log messages in one string. destroy() marks an object that then ends in the next
 * World::frame(), whereas destroyNow() ends it within the call. A Ref to something destroyed tests
 * as false, yet it still keeps the memory, so the tests can read a Meddler's counts after its end.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/Errors.h"

namespace dorvo {
namespace {

/// Counts its hooks, and does something in one of them.
class Meddler : public Component {
public:
    static void describe(ClassOf<Meddler>& it) { it.extends<Component>(); }
    void onCreated() override { hear("created"); }
    void onEnabled() override { hear("enabled"); }
    void onStart() override { hear("start"); }
    void onUpdate() override { hear("update"); }
    void onLateUpdate() override { hear("late"); }
    void onDisabled() override { hear("disabled"); }
    void onDestroyed() override { hear("destroyed"); }
    void dropListeners() override { hear("dropped"); }

    // A later deed for the same hook replaces the earlier one. Hooks that ran before this call are
    // counted but had no deed to run.
    void at(const std::string& hook, std::function<void()> deed) { deeds_[hook] = std::move(deed); }
    std::map<std::string, int> heard;

private:
    void hear(const std::string& hook) {
        // Counted before the deed runs, so the count is right even if the deed throws or destroys
        // this component.
        ++heard[hook];
        // Looking up a hook without a deed inserts an empty function, which must not be called.
        if (deeds_[hook]) deeds_[hook]();
    }
    std::map<std::string, std::function<void()>> deeds_;
};

Ref<SceneObject> makeBelow(const Ref<SceneObject>& parent, const std::string& name) {
    return SceneObject::makeRect(name, Ref<Transform>(&parent->transform()));
}
void moveTo(const Ref<SceneObject>& object, const Ref<SceneObject>& parent) {
    object->transform().setParent(Ref<Transform>(&parent->transform()));
}

class DestructionTest : public ::testing::Test {
protected:
    void SetUp() override {
        Clock::setStep(0.25);
        log::setPrinting(false);
        // Each message ends in "; ", so tests compare the whole log, and an empty string means
        // that nothing was logged.
        log::listen([this](const log::Line& line) { logged += line.message + "; "; });
    }
    std::string logged;
};

TEST_F(DestructionTest, WhatLeavesADyingParentLivesUnlessItWasDestroyedItself) {
    Ref<SceneObject> pool = SceneObject::make("pool"), list = SceneObject::make("list");
    Ref<SceneObject> cell = makeBelow(list, "cell"), icon = makeBelow(cell, "icon"), old = makeBelow(cell, "old");
    Ref<SceneObject> before = makeBelow(list, "before"), after = makeBelow(list, "after");
    Ref<SceneObject> stranger = SceneObject::make("stranger");
    before->destroy();
    old->destroy();
    list->destroy();
    after->destroy();
    // All three leave the dying list in time, but only the cell is saved: before and after were
    // destroyed themselves, one ahead of the list and one after it. The icon lives on with the
    // cell, while old keeps its own mark inside it.
    for (const Ref<SceneObject>& one : {cell, before, after}) moveTo(one, pool);
    // The opposite way: whoever moves into a dying parent ends with it.
    moveTo(stranger, list);
    EXPECT_EQ(SceneObject::find("pool/cell/icon"), icon);
    EXPECT_FALSE(SceneObject::find("after"));
    World::frame();
    EXPECT_TRUE(cell && icon);
    EXPECT_FALSE(list || before || after || old || stranger);
    cell->destroy();
    World::frame();
    EXPECT_FALSE(icon);
    EXPECT_EQ(pool->transform().childCount(), 0);
}

TEST_F(DestructionTest, AHookMaySaveASiblingThatHasNotEndedYet) {
    Ref<SceneObject> pool = SceneObject::make("pool"), list = SceneObject::make("list");
    Ref<SceneObject> header = makeBelow(list, "header"), cell = makeBelow(list, "cell");
    // The header is already ending, so moving itself saves nothing. The cell's turn hasn't come
    // yet, so it lives on as the pool's only child.
    header->add<Meddler>()->at("destroyed", [&] { moveTo(cell, pool), moveTo(header, pool); });
    list->destroyNow();
    EXPECT_EQ(SceneObject::find("cell"), cell);
    EXPECT_TRUE(cell);
    EXPECT_EQ(pool->transform().childCount(), 1);
}

TEST_F(DestructionTest, WhatAChildAddsToItsEndingParentEndsWithIt) {
    testing::expectErrors();
    Ref<SceneObject> window = SceneObject::make("window"), hint;
    Ref<Meddler> added;
    // While the window's children are being disabled, it still accepts a child and a component,
    // and both must end along with it. By the time the hint's own "destroyed" hook runs, the
    // window refuses, which gives the single log message expected below.
    makeBelow(window, "field")->add<Meddler>()->at("disabled", [&] {
        hint = makeBelow(window, "hint");
        added = window->add<Meddler>();
        hint->add<Meddler>()->at("destroyed", [&] { makeBelow(window, "one more"); });
    });
    window->destroy();
    World::frame();
    EXPECT_TRUE(hint->isDestroyed() && added->isDestroyed());
    EXPECT_EQ(added->heard["dropped"], 1);
    EXPECT_EQ(logged, "window is being destroyed and takes nothing new; ");
    EXPECT_TRUE(World::roots().empty());
}

TEST_F(DestructionTest, AnObjectWhoseComponentsEndTakesNothingNew) {
    Ref<SceneObject> window = SceneObject::make("window"), hint = SceneObject::make("hint");
    window->add<Meddler>()->at("destroyed", [&] {
        EXPECT_THROW(window->add<Meddler>(), NullReference);
        EXPECT_THROW(moveTo(hint, window), NullReference);
        EXPECT_THROW(hint->copy(Ref<Transform>(&window->transform())), NullReference);
    });
    window->destroyNow();
    // The refused copy must not be left behind as a root of its own; only the hint remains.
    ASSERT_EQ(World::roots().size(), 1u);
    EXPECT_EQ(SceneObject::find("hint"), hint);
}

TEST_F(DestructionTest, AnyHookMayDestroyAtOnceAndEachEndComesOnce) {
    for (std::string hook : {"created", "enabled", "start", "update", "late", "disabled", "destroyed", "dropped"}) {
        for (std::string victim : {"component", "object", "parent"}) {
            SCOPED_TRACE(victim + " in " + hook);
            Ref<SceneObject> parent = SceneObject::make("parent"), object = makeBelow(parent, "object");
            // Inactive from the start, so the deed is in place before "created" and "enabled"
            // come, which happens at setActive(true).
            parent->setActive(false);
            Ref<Meddler> first = object->add<Meddler>(), second = object->add<Meddler>();
            first->at(hook, [&] {
                if (victim == "component")
                    first->destroyNow();
                else
                    (victim == "object" ? object : parent)->destroyNow();
            });
            parent->setActive(true);
            World::frame();
            // The second component may have ended with the object or the parent. If it lives, it
            // must have had its update in this very frame, whatever became of its neighbour.
            if (second) {
                EXPECT_EQ(second->heard["update"], 1);
            }
            // Ends whatever is left, and for "disabled", "destroyed" and "dropped" this is what
            // sets off the deed, which then destroys something already ending. Repeated calls must
            // not repeat a hook.
            first->destroyNow();
            parent->destroyNow();
            World::frame();
            EXPECT_EQ(first->heard["destroyed"], 1);
            EXPECT_EQ(first->heard["dropped"], 1);
            EXPECT_EQ(first->heard["disabled"], first->heard["enabled"]);
            // If the deed struck early, the second component may never have been created, and then
            // it must not hear "destroyed" either. Its listeners are dropped in both cases.
            EXPECT_EQ(second->heard["destroyed"], second->heard["created"]);
            EXPECT_EQ(second->heard["dropped"], 1);
            EXPECT_TRUE(World::roots().empty());
        }
    }
    EXPECT_EQ(logged, "");
}

TEST_F(DestructionTest, AComponentThatIsFreedBetweenFramesIsNotCalled) {
    Ref<SceneObject> object = SceneObject::make("lamp");
    std::vector<Ref<Meddler>> all;
    for (int i = 0; i < 4; ++i) all.push_back(object->add<Meddler>());
    for (int gone : {0, 2, 1}) {
        World::frame();
        // Emptying the slot gives up the list's reference, so that the next line can really free
        // the component. A frame that still kept a pointer to it would then touch freed memory.
        std::exchange(all[gone], nullptr)->destroyNow();
        Object::freeUnreferenced();
    }
    World::frame();
    // Three frames in the loop and one after it: the last component misses none while the others
    // vanish from different positions.
    EXPECT_EQ(all[3]->heard["update"], 4);
    EXPECT_EQ(all[3]->heard["late"], 4);
}

TEST_F(DestructionTest, AnErrorWhileListenersAreDroppedIsLoggedAndTheEndGoesOn) {
    testing::expectErrors();
    Ref<SceneObject> object = SceneObject::make("lamp");
    object->setActive(false);
    Ref<Meddler> first = object->add<Meddler>(), second = object->add<Meddler>();
    // The object was never active, yet its listeners are dropped all the same. The error ends up
    // in the log and keeps neither component from ending.
    second->at("dropped", [] { throw Error("broken"); });
    object->destroy();
    World::frame();
    EXPECT_EQ(logged, "broken; ");
    EXPECT_FALSE(object || first || second);
    EXPECT_EQ(first->heard["dropped"], 1);
}

// The Ref is taken by value, so the routine holds its owner even after destroying it. The count
// rises only when the routine is resumed after a wait, so zero steps means that it never went on.
Routine endOwnerAndGoOn(Ref<Component> owner, int* steps) {
    owner->destroyNow();
    for (;; ++*steps) co_await nextFrame();
}

TEST_F(DestructionTest, ARoutineThatEndsItsOwnerInItsFirstStepEndsToo) {
    Ref<Meddler> owner = SceneObject::make("lamp")->add<Meddler>();
    int steps = 0;
    owner->start(endOwnerAndGoOn(owner, &steps));
    World::frame();
    EXPECT_EQ(steps, 0);
}

}  // namespace
}  // namespace dorvo
