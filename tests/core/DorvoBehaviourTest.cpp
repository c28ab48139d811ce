/*
 * Checks the two bases for objects with listeners and timers, DorvoBehaviour on a scene object and
 * DorvoDyBehaviour without one, from their ids to their end. Many tests change a small Window and
 * then run World::frame(), the render queue or the behaviour cache by hand, because showing,
 * destroying and disposing are asked for first and carried out later. App events pass through the
 * fixture's game object, so their listeners are looked up there. Other tests tie objects into
 * reference cycles and require that their end, or that of the world, leaves nothing alive. The
 * last one uses a panel from scripts.
 */
#include <gtest/gtest.h>

#include "app/DorvoGame.h"
#include "config/DorvoCore.h"
#include "core/DorvoBehaviour.h"
#include "core/DorvoBehaviourCache.h"
#include "core/DorvoDyBehaviour.h"
#include "core/EventDispatcher.h"
#include "core/TimeManager.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/renderers/SpriteRenderer.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "resources/ResTempData.h"
#include "script/FrameworkClasses.h"
#include "support/Errors.h"
#include "support/Script.h"
#include "support/Things.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoPanel.h"
#include "ui/DorvoUITools.h"

namespace dorvo {
namespace {

class Window : public DorvoBehaviour {
public:
    static void describe(ClassOf<Window>& it) { it.extends<DorvoBehaviour>(); }
    void hear(DorvoEvent& event) { ++heard; }
    // Ends this window and the other one from inside the dispatch that is calling it.
    void closeBoth(DorvoEvent& event) {
        ++heard;
        Dispose();
        if (other) other->Dispose();
    }
    void registered(const Arguments& args) override { arguments = List(args).toText(); }
    int heard = 0;
    Ref<Window> other;
    std::string arguments;
};

class DorvoBehaviourTest : public ::testing::Test {
protected:
    void SetUp() override {
        log::setPrinting(false);
        DorvoCompRenderQueue::setUpdateTotal(60, -1, 5);
    }
    static Ref<Window> window(const std::string& name = "window") { return SceneObject::make(name)->add<Window>(); }
    Ref<DorvoGame> game = SceneObject::make("game")->add<DorvoGame>();
};

TEST_F(DorvoBehaviourTest, BothBasesDrawFromOneSequenceOfIds) {
    Ref<Window> scene = window();
    Ref<DorvoDyBehaviour> free = create<DorvoDyBehaviour>(), other = create<DorvoDyBehaviour>();
    // Cache ids are given out when first asked for, not at creation: the window is the oldest of
    // the three, but it is asked second and gets 3. Asking again changes nothing.
    EXPECT_EQ(free->behCacheId(), 2);
    EXPECT_EQ(scene->behCacheId(), 3);
    EXPECT_EQ(free->behCacheId(), 2);
    // Instance ids are a separate count, also in the order of asking.
    EXPECT_EQ(other->GetInstanceID(), 1000);
    EXPECT_EQ(free->GetInstanceID(), 1001);
}

TEST_F(DorvoBehaviourTest, ShowAndHideAreWishesThatTheQueueFulfils) {
    Ref<Window> one = window();
    Ref<SceneObject> object = one->owner();
    object->setActive(false);
    EXPECT_FALSE(one->isShow());
    // isShow() answers with the wish at once, while the object stays inactive until the queue
    // runs.
    one->show();
    EXPECT_TRUE(one->isShow());
    EXPECT_FALSE(object->isActive());
    // Takes the wish back before the queue has seen it, so the update leaves the object inactive.
    one->hide();
    DorvoCompRenderQueue::Update();
    EXPECT_FALSE(object->isActive());
    one->show();
    DorvoCompRenderQueue::Update();
    EXPECT_TRUE(object->isActive());
    one->hide();
    EXPECT_TRUE(one->isShow());  // until the queue has come round
    DorvoCompRenderQueue::Update();
    EXPECT_FALSE(one->isShow());
    one->enabled_hide = false;
    one->forceShow();
    one->forceHide();
    EXPECT_TRUE(object->isActive());
}

TEST_F(DorvoBehaviourTest, WhatTheEngineDestroysIsDisposedOfWithinABudget) {
    DorvoCore::_clearMemSpeed = 15;
    std::vector<Ref<Window>> windows;
    for (int i = 0; i < 40; ++i) {
        windows.push_back(window());
        windows.back()->listenerAppEvent("x", {windows.back(), &Window::hear});
        windows.back()->owner()->destroy();
    }
    World::frame();
    // The reference tests as false once its component is destroyed, but the memory stays:
    // isDispose is still read through it below.
    EXPECT_FALSE(windows[0]);
    EXPECT_EQ(game->getEventListenerTotal("x"), 0);  // that doesn't wait
    // At a speed of 15, the updates take 15, 15 and the last 10 of the 40 windows; a fourth one
    // has nothing to do and must cope with that.
    for (int left : {25, 10, 0, 0}) {
        DorvoBehaviourCache::Update();
        EXPECT_EQ(std::ranges::count_if(windows, [](const Ref<Window>& one) { return !one->isDispose; }), left);
        // Checks that the oldest go first: with 25 left, index 39 - 25 = 14 is the fifteenth
        // window, the last of the first batch.
        EXPECT_TRUE(windows[39 - left]->isDispose);
    }
}

TEST_F(DorvoBehaviourTest, ADestroyedComponentLeavesItsLivingObjectAlone) {
    Ref<Window> one = window();
    Ref<SceneObject> object = one->owner();
    one->destroy();
    World::frame();
    DorvoBehaviourCache::Update();
    // A second frame, in case disposing asked for the object to be destroyed, which would take
    // effect only here.
    World::frame();
    EXPECT_TRUE(one->isDispose);
    EXPECT_TRUE(object);
}

TEST_F(DorvoBehaviourTest, OwnersMayEndInsideTheirOwnCallback) {
    Ref<Window> a = window(), b = window();
    a->other = b;
    a->addEventListener("x", {a, &Window::closeBoth});
    a->addEventListener("x", {b, &Window::hear});
    EXPECT_TRUE(a->dispatchEvent(create<DorvoEvent>("x")));
    // The first listener has already disposed of b, yet b is still called, since the dispatch
    // began with both.
    EXPECT_EQ(b->heard, 1);
    EXPECT_FALSE(a->dispatchEvent(create<DorvoEvent>("x")));
    World::frame();
    EXPECT_FALSE(a);
    EXPECT_EQ(DorvoBehaviourCache::monos.size(), 0u);
}

TEST_F(DorvoBehaviourTest, AppEventsEndWithTheirListener) {
    Ref<Window> a = window(), b = window();
    a->listenerAppEvent("x", {a, &Window::hear}, "a");
    a->listenerAppEvent("x", {a, &Window::hear}, "a");
    b->listenerAppEvent("x", {b, &Window::hear}, "b");
    DorvoBehaviour::sendAppEvent("x");
    a->Dispose();
    b->sendAppEvent(create<DorvoEvent>("x"));
    // The first window hears only the first send and the second hears both: 1 * 10 + 2 = 12. Had
    // the repeated callback been added twice, this would be 22.
    EXPECT_EQ(a->heard * 10 + b->heard, 12);
    EXPECT_TRUE(game->forceSign);
    b->isPopwin = true;  // a hidden window hears nothing
    b->owner()->setActive(false);
    DorvoBehaviour::sendAppEvent("x");
    EXPECT_EQ(b->heard, 2);
    // Called on a window that has ended, this still clears the event, although the other window
    // was the last to listen.
    a->removeAppEvent("x");
    EXPECT_FALSE(game->haveEventListener("x"));
}

TEST_F(DorvoBehaviourTest, BehavioursAreMadeByClassName) {
    ClassRegistry::add(classOf<Window>());
    Ref<Window> parent = window("parent");
    parent->isPopwin = true;
    parent->scene = parent;
    Ref<Window> child = as<Window>(parent->registerBehaviourByNewSceneObject("Window", Arguments{1, "two"}));
    EXPECT_EQ(child->arguments, "[1, two]");
    EXPECT_EQ(child->scene, parent);
    EXPECT_TRUE(child->isPopwin);
    child->setName("child");
    EXPECT_EQ(parent->findDorvoChild("Window", "child"), child);
    EXPECT_EQ(parent->findDorvoChild<Window>("child"), child);
    EXPECT_FALSE(parent->findDorvoChild("Transform", "child"));
    EXPECT_FALSE(parent->findDorvoChild("Window", "child/none"));
    // An unknown name and a class that is no behaviour both give an empty reference, not an error.
    EXPECT_FALSE(parent->registerBehaviour("Nothing", parent->owner()));
    EXPECT_FALSE(parent->registerBehaviour("Transform", parent->owner()));
    parent->removeAllChilds();
    World::frame();
    EXPECT_FALSE(child);
}

TEST_F(DorvoBehaviourTest, PlacesInTheWorldHoldUnderATurnedParent) {
    Ref<Window> parent = window("parent"), child = window("child");
    parent->setPosition(Vector3(10, 0, 0));
    parent->setRotation(Vector3(0, 90, 0));
    parent->setScale(Vector3(2));
    // Leaves the child's local scale at 1, so its scale in the world becomes the parent's 2, as
    // checked at the end.
    child->setParent(parent->getTransform());
    // Takes the position and turn in the world, then the turn relative to the parent. With the
    // parent turned by 90, a turn of 120 in the world is 30 in the parent.
    auto expect = [&](Vector3 position, float turned, float turnedInParent) {
        EXPECT_TRUE(testing::isAt(child->getPosition(), position));
        EXPECT_NEAR(child->getRotation().y, turned, 1e-3f);
        EXPECT_NEAR(child->getLocalRotation().y, turnedInParent, 1e-3f);
    };
    child->setPosition("1,2,3");
    child->setRotation("0,120,0");
    expect({1, 2, 3}, 120, 30);
    child->setPosition(Vector3(4, 5, 6));
    child->setRotation(Vector3(0, 100, 0));
    expect({4, 5, 6}, 100, 10);
    // The parent's scale makes (1, 0, 0) into (2, 0, 0), its turn of 90 about y makes that (0, 0,
    // -2), and its position moves it to (10, 0, -2).
    child->setLocalPosition("1,0,0");
    child->setLocalRotation("0,20,0");
    expect({10, 0, -2}, 110, 20);
    child->setRotation(parent->getTransform()->rotation());
    expect({10, 0, -2}, 90, 0);

    // Copied before the child is taken out, so that the copy and the removed child are held to the
    // same place, turn and scale.
    Ref<SceneObject> copy = DorvoUITools::copy(child->owner());
    parent->removeChild(child->owner());  // leaves it where it is
    for (const Ref<SceneObject>& one : {copy, child->owner()}) {
        EXPECT_FALSE(one->transform().parent());
        EXPECT_TRUE(testing::isAt(one->transform().position(), {10, 0, -2}));
        EXPECT_NEAR(one->transform().eulerAngles().y, 90, 1e-3f);
        EXPECT_TRUE(testing::isAt(one->transform().worldScale(), Vector3(2)));
    }
}

TEST_F(DorvoBehaviourTest, SortingOrdersArePackedAndKeepTheirSequence) {
    Ref<Window> one = window();
    // The second argument only names the component's type and is never read, hence the null
    // pointers. The object ends up inactive, so hidden children are covered too.
    auto child = [&](std::int32_t order, auto* component) {
        Ref<SceneObject> object = SceneObject::makeRect("child", one->getTransform());
        auto added = object->add<std::remove_pointer_t<decltype(component)>>();
        added->setSortingOrder(order);
        object->setActive(false);
        return added;
    };
    auto canvas = [&](std::int32_t order) {
        Ref<Canvas> made = child(order, static_cast<Canvas*>(nullptr));
        made->setOverridesSorting(true);
        return made;
    };
    Ref<Canvas> a = canvas(20), b = canvas(5), c = canvas(9);
    Ref<SpriteRenderer> d = child(5, static_cast<SpriteRenderer*>(nullptr));
    // The distinct orders 5, 9 and 20 become 1, 2 and 3 on top of the base of 100; equal orders
    // stay equal, so both fives give 101.
    one->layer_resetCompLayerByLayer(100);
    EXPECT_EQ((std::vector{a->sortingOrder(), b->sortingOrder(), c->sortingOrder(), d->sortingOrder()}),
              (std::vector{103, 101, 102, 101}));

    d->setSharedMaterial(create<Material>(Shader::find("dorvo/DorvoUIShader")));
    one->setMaterialKeyEnable("GLOW");
    EXPECT_TRUE(d->sharedMaterial()->isKeywordEnabled("GLOW"));
    one->setMaterialKeyDisable("GLOW");
    EXPECT_FALSE(d->sharedMaterial()->isKeywordEnabled("GLOW"));
}

TEST_F(DorvoBehaviourTest, ADisposedManagerKeepsItsListenersWhileTheyAreWanted) {
    Ref<DorvoDyBehaviour> loader = create<DorvoDyBehaviour>();
    Ref<Window> one = window();
    loader->addEventListener("x", {one, &Window::hear});
    loader->enabledEvent = false;
    loader->dispatchEvent("x");
    loader->removeAllEvtEnabled = false;
    loader->Dispose();
    loader->dispatchEvent(create<DorvoEvent>("x"));
    EXPECT_EQ(one->heard, 1);
    // Takes back the mark of the first end, so that Dispose() runs once more, this time with the
    // removal of listeners switched on, and drops the dispatcher.
    loader->isDispose = false;
    loader->removeAllEvtEnabled = true;
    loader->Dispose();
    EXPECT_FALSE(loader->eventDis);
}

/// Notes its end, and does in it what classes do there.
template <class Base>
class Ending : public Base {
public:
    void hear(DorvoEvent&) { ++calls; }
    void tick(const Arguments&) { ++calls; }
    int calls = 0, ends = 0;

protected:
    // Asks three things of the base: listeners can still be reached here, a nested Dispose()
    // doesn't start a second end, and an error doesn't stop the rest of the clean-up.
    void onEnd() override {
        ++ends;
        // The base depends on the template parameter, so its members are found only through
        // this->.
        this->dispatchEvent("last");
        this->Dispose();
        throw Error("the rest of its end must follow all the same");
    }
};
// Each base gets a named class of its own, because timers bear the class name of their owner as
// their sign.
class EndingWindow : public Ending<DorvoBehaviour> {
public:
    static void describe(ClassOf<EndingWindow>& it) { it.extends<DorvoBehaviour>(); }
};
class EndingLoader : public Ending<DorvoDyBehaviour> {
public:
    static void describe(ClassOf<EndingLoader>& it) { it.extends<DorvoDyBehaviour>(); }
};

TEST_F(DorvoBehaviourTest, BothBasesEndOnceAndTakeTheirOwnTimersAndListenersAlong) {
    testing::expectErrors();
    Clock::setStep(0.1);
    auto check = [&]<class T>(const Ref<T>& one) {
        Ref<Window> other = window();
        int others = 0;
        one->listenerAppEvent("x", {one, &T::hear});
        // Kept by the other window but bound to a method of this object, so it has to go when this
        // object ends.
        other->addEventListener("x", {one, &T::hear});
        one->addEventListener("last", {other, &Window::hear});
        std::int32_t own = one->setInterval({one, &T::tick}, 1000);
        other->addFrameListener({one, &T::tick});
        // A plain lambda is bound to no object, so it goes on running after the end of the object
        // it was added through.
        std::int32_t foreign = one->addFrameListener([&](const Arguments&) { ++others; });
        EXPECT_EQ(TimeManager::Instance()->getTimerData(own)->sign(), one->classInfo().name);

        one->Dispose();
        for (int i = 0; i < 3; ++i) World::frame();
        EXPECT_EQ(one->ends, 1);
        EXPECT_EQ(other->heard, 1);
        EXPECT_EQ(one->calls, 0);
        EXPECT_EQ(others, 2);
        // An interval of 1000 wouldn't fire within three steps of 0.1 anyway, so the count of
        // calls proves nothing about this timer; its number has to be unknown as well.
        EXPECT_THROW(TimeManager::Instance()->getTimerData(own), ArgumentError);
        EXPECT_FALSE(game->haveEventListener("x") || other->haveEventListener("x"));
        // The lambda refers to a local of this check, so it has to be removed before that goes out
        // of scope.
        other->removeFrameListener(foreign);
    };
    check(SceneObject::make()->add<EndingWindow>());
    check(create<EndingLoader>());
}

TEST_F(DorvoBehaviourTest, WhatHasEndedLetsGoAtTheEndOfThatFrame) {
    auto living = [] {
        std::string names;
        for (const LivingCount& one : livingObjects()) names += std::to_string(one.count) + one.className + " ";
        return names;
    };
    World::frame();
    std::string before = living();
    {
        Ref<DorvoPanel> panel = SceneObject::makeRect("panel")->add<DorvoPanel>();
        EXPECT_EQ(panel->panel(), panel);
        // The panel now holds itself through its data, as the loader does through its resData().
        // Both stay readable after Dispose(), and the frame that follows has to break the cycles.
        panel->data = create<List>(std::vector<Value>{panel});
        Ref<DorvoDyBehaviour> loader = create<DorvoDyBehaviour>();
        loader->setResData(create<ResTempData>());
        loader->resData()->target = loader;
        panel->Dispose();
        loader->Dispose();
        EXPECT_FALSE(panel->data.isNone());
        EXPECT_TRUE(loader->resData());
    }
    World::frame();
    EXPECT_EQ(living(), before);
}

TEST_F(DorvoBehaviourTest, NothingLivesAfterTheEnd) {
    registerFrameworkClasses();
    DorvoEvent::flag2 = true;
    {
        Ref<Window> a = window(), b = window(), gone = window();
        Ref<DorvoDyBehaviour> loader = create<DorvoDyBehaviour>();
        // The window refers to itself and to the loader, which in turn refers to the window's
        // object; World::end() has to undo such cycles.
        a->scene = a;
        a->data = loader;
        a->listenerAppEvent("x", {b, &Window::hear}, "a");
        loader->addEventListener("x", {a, &Window::hear});
        loader->sceneObject = a->owner();
        b->addEventListener("x", {b, &Window::hear});
        b->removeAllEventListener();
        DorvoEvent::cacheEvent(create<DorvoEvent>("x", a));
        gone->destroy();
        World::frame();
    }
    // Otherwise the fixture's own reference would keep the game alive and in the count below.
    game = nullptr;
    World::end();
    for (const LivingCount& one : livingObjects()) ADD_FAILURE() << one.count << " " << one.className;
}

TEST_F(DorvoBehaviourTest, ScriptsUseABehaviour) {
    testing::Script run;
    run.state->registerClass(classOf<DorvoPanel>());
    Ref<DorvoPanel> panel = SceneObject::makeRect("panel")->add<DorvoPanel>();
    // Fetched once, but it looks up the global function use at each call, so every case can
    // replace that function.
    auto use = run.state->run("return function(panel) return use(panel) end", "=test").as<ScriptFunction>();
    // The cases run in order on one panel and may build on each other: getBehName() is empty until
    // the next case sets it, and Dispose() has to be last because it ends the panel.
    struct {
        const char* body;
        const char* result;
    } cases[] = {
        {"p:setLocalPosition('1,2,3') return p:getLocalPosition().y", "2"},
        {"local at = p:getPosition() at.z = 6 p:setLocalPosition(at) return p:getPosition().z", "6"},
        {"local size = p:getSizeDelta() size.x = 7 p:setSizeDelta(size) return p.rectTransform.rect.width", "7"},
        {"return p:getBehName()", ""},
        {"p:setBehName('me') return p:getBehName()", "me"},
        {"return p.panel == p", "True"},
        {"p.data = {5} return p.data[1]", "5"},
        {"return p:append('a', 1, 'b')", "a1b"},
        {"return p:append({'a', 1, 'b'}) .. p:append('c')", "a1bc"},
        {"DorvoBehaviour.destroyName = 'panel' return p:checkIsDisping()", "True"},
        {"local made = p:luaRegisterBehaviour(p:getSceneObject(), 'DorvoPanel', 1) return made.behCacheId > 0", "True"},
        {"p:Dispose() return p.isValid", "False"},
    };
    for (auto& one : cases) {
        run("function use(p) " + std::string(one.body) + " end");
        EXPECT_EQ(use->call({panel}).toText(), one.result) << one.body;
    }
}

}  // namespace
}  // namespace dorvo
