/*
 * Checks how the dispatcher matches, calls and removes listeners, and how events reach scripts. In
 * the fixture two Ears share one dispatcher and write what they hear into one global string;
 * send() empties it, dispatches one event and returns it, so a test sees both who was called and
 * in what order. Some Ears act during their call by removing listeners, sending another event or
 * throwing. The tests without the fixture cover the numbered cache of events and Lua listeners,
 * given as functions or as ids.
 */
#include <gtest/gtest.h>

#include "config/DorvoEngConfig.h"
#include "core/DorvoDyBehaviour.h"
#include "core/EventDispatcher.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "script/DorvoCallLuaTool.h"
#include "script/LuaScriptMgr.h"
#include "support/Errors.h"
#include "support/Script.h"

namespace dorvo {
namespace {

std::string heard;

class Ear : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<Ear>& it) { it.extends<DorvoDyBehaviour>(); }
    void hear(DorvoEvent& event) { heard += *name + " " + event.name + "; "; }
    // Removes both ears, so whichever is called first tries to keep the other from hearing the
    // event.
    void hearOnce(DorvoEvent& event) {
        hear(event);
        for (Ear* ear : {this, other.behind()}) dispatcher->removeEventListener(event.name, {ear, &Ear::hearOnce});
    }
    void answer(DorvoEvent& event) {
        hear(event);
        if (event.name == "ask") dispatcher->dispatchEvent(create<DorvoEvent>("answer"));
    }
    void fail(DorvoEvent&) { throw Error("deaf"); }
    Ref<EventDispatcher> dispatcher;
    Ref<Ear> other;
};

class EventDispatcherTest : public ::testing::Test {
protected:
    void SetUp() override {
        for (Ref<Ear>* ear : {&a, &b}) {
            *ear = create<Ear>();
            (*ear)->name = ear == &a ? "a" : "b";
            (*ear)->dispatcher = dispatcher;
        }
        a->other = b;
        b->other = a;
    }
    std::string send(const std::string& name) {
        heard.clear();
        dispatcher->dispatchEvent(create<DorvoEvent>(name));
        return heard;
    }
    Ref<EventDispatcher> dispatcher = create<EventDispatcher>();
    Ref<Ear> a, b;
};

TEST_F(EventDispatcherTest, AListenerIsKnownByItsCallbackOrItsSign) {
    Ref<DorvoEvent> first = dispatcher->addEventListener("x", {a, &Ear::hear}, "one");
    // The callback is known already, so the new sign is ignored. In the next call the sign is
    // known, so the new callback is ignored. Both return the first listener.
    EXPECT_EQ(dispatcher->addEventListener("x", {a, &Ear::hear}, "two"), first);
    EXPECT_EQ(dispatcher->addEventListener("x", {b, &Ear::hear}, "one"), first);
    EXPECT_EQ(first->sign, "one");
    EXPECT_EQ(send("x"), "a x; ");
    dispatcher->addEventListener("x", {b, &Ear::hear});
    EXPECT_EQ(send("x"), "a x; b x; ");
    dispatcher->removeEventListener("x", nullptr, "one");
    EXPECT_EQ(send("x"), "b x; ");
    // A matching callback is enough, even with a sign that fits no listener.
    dispatcher->removeEventListener("x", {b, &Ear::hear}, "none of them");
    EXPECT_EQ(send("x"), "");
    EXPECT_FALSE(dispatcher->haveEventListener("x"));
    EXPECT_TRUE(dispatcher->logs().empty());  // its name has gone too
    // Ids from 0 down aren't ids, so two of them are two listeners.
    dispatcher->addEventListener("y", 0);
    dispatcher->addEventListener("y", 0);
    EXPECT_EQ(dispatcher->getEventListenerTotal("y"), 2);
}

TEST_F(EventDispatcherTest, ADispatchReachesThoseWhoWereThereAtItsBeginning) {
    dispatcher->addEventListener("x", {a, &Ear::hearOnce});
    dispatcher->addEventListener("x", {b, &Ear::hearOnce});
    // The first ear removes the second before its turn, but a dispatch goes by the listeners it
    // began with; only the next one finds nobody.
    EXPECT_EQ(send("x"), "a x; b x; ");
    EXPECT_EQ(send("x"), "");

    dispatcher->addEventListener("ask", {a, &Ear::answer});
    dispatcher->addEventListener("ask", {b, &Ear::hear});
    dispatcher->addEventListener("answer", {b, &Ear::hear});
    // The inner event is delivered before the outer one goes on, so the second ear hears the
    // answer before the question.
    EXPECT_EQ(send("ask"), "a ask; b answer; b ask; ");
}

TEST_F(EventDispatcherTest, AListenersErrorIsItsOwn) {
    testing::expectErrors();
    std::string logged;
    log::setPrinting(false);
    int listener = log::listen([&](const log::Line& line) { logged += line.message + " @ " + line.stack; });
    dispatcher->addEventListener("x", {a, &Ear::fail}, "bag_view");
    dispatcher->addEventListener("x", {b, &Ear::hear});
    EXPECT_EQ(send("x"), "b x; ");
    EXPECT_EQ(logged, "deaf @ listener bag_view of x");
    // The log callback refers to a local string, so it has to stop before the test returns.
    log::stopListening(listener);
}

TEST_F(EventDispatcherTest, ListenersThatSendTheirOwnEventAgainComeToAnEnd) {
    testing::expectErrors();
    log::setPrinting(false);
    testing::Script run;
    // Each call sends the event twice more, and the script itself would stop only at 5000 calls.
    // In the result, "true" means that the dispatcher stopped it sooner, and 1 that the second
    // listener ran just once in all.
    EXPECT_EQ(run(R"(
        local object, calls, last = DorvoDyBehaviour.New(), 0, 0
        local function again()
            calls = calls + 1
            if calls < 5000 then object:dispatchEvent('x') object:dispatchEvent('x') end
        end
        object:addEventListener('x', again)
        object:addEventListener('x', function() last = last + 1 end)
        object:dispatchEvent('x')
        return tostring(calls < 5000) .. last
    )"),
              "true1");
}

TEST_F(EventDispatcherTest, GroupsGoByTheirSigns) {
    // Begins each time with the same eight listeners, which the id 0 keeps from being taken for
    // duplicates, and returns a heading and the signs that remain.
    auto left = [&](auto remove) {
        dispatcher->removeAllEventListener();
        for (const char* sign : {"ui", "main_ui_3", "ui_main", "mainui", "bag_view_lua", "lua", "bag_lua_view", ""})
            dispatcher->addEventListener("x", 0, sign);
        remove();
        std::string signs;
        for (const std::string& line : dispatcher->logs()) signs += line + " ";
        return signs;
    };
    // Only ui and main_ui_3 go; ui_main and mainui stay, so merely containing the domain isn't
    // enough.
    EXPECT_EQ(left([&] { dispatcher->removeAllAppEventByDomain("ui"); }),
              "++++++x+++ ui  have +++ ui_main mainui bag_view_lua lua bag_lua_view  ");
    // Only bag_view_lua goes; lua on its own and bag_lua_view, with lua in the middle, both stay.
    EXPECT_EQ(left([&] { dispatcher->removeAllLua(); }),
              "++++++x+++ ui  have +++ ui main_ui_3 ui_main mainui lua bag_lua_view  ");
    // An empty domain removes nothing: the heading takes 24 characters and the eight signs with
    // their spaces 59, together 83.
    EXPECT_EQ(left([&] { dispatcher->removeAllAppEventByDomain(""); }).size(), 83u);
}

TEST(DorvoEventTest, ScriptsFetchTheLastEventsByNumber) {
    std::vector<Ref<DorvoEvent>> events;
    for (int i = 0; i < 12; ++i) {
        events.push_back(create<DorvoEvent>("x", i));
        EXPECT_EQ(DorvoEvent::cacheEvent(events.back()), i + 1);
        EXPECT_EQ(DorvoEvent::cacheEvent(events.back()), i + 1);
    }
    EXPECT_FALSE(DorvoEvent::getCurrEvent(1));
    EXPECT_EQ(DorvoEvent::getCurrEvent(2), events[1]);
    DorvoEvent::flag3 = false;
    // With flag3 off, caching the latest event again no longer returns its old number 12 but a new
    // one.
    EXPECT_EQ(DorvoEvent::cacheEvent(events.back()), 13);
    DorvoEvent::max_total = -5;
    // Twenty more calls lead from 13 to 33, and the latest event can be fetched even with
    // max_total below zero.
    for (int i = 0; i < 20; ++i) DorvoEvent::cacheEvent(events[0]);
    EXPECT_EQ(DorvoEvent::getCurrEvent(33), events[0]);
}

TEST(DorvoEventTest, AListenerByProxyIdIsToldTheNumberAndReleased) {
    SceneObject::make("UI Root")->add<LuaScriptMgr>();
    LuaScriptMgr::Instance->getLuaState();
    LuaScriptMgr::Instance->getLuaState()->registerClass(classOf<DorvoEvent>());
    DorvoEngConfig::luaInit = true;
    // The script accepts an event as a number to look up or as the object itself, and notes a
    // released id with a minus sign.
    LuaScriptMgr::Instance->DoString(R"(
        got = ''
        LuaDataProxy = {
            callFunc_event = function(id, number)
                got = got .. id .. (type(number) == 'number' and DorvoEvent.getCurrEvent(number) or number).data .. ' '
            end,
            removeByIdFromCS = function(id) got = got .. '-' .. id .. ' ' end,
        }
        function result() return got end
    )",
                                     "=test");
    Ref<EventDispatcher> dispatcher = create<EventDispatcher>();
    Ref<DorvoEvent> event = create<DorvoEvent>("x", "hi");
    dispatcher->addEventListener("x", 7);
    dispatcher->addEventListener("x", 8, "eight");
    dispatcher->dispatchEvent(event);
    EXPECT_EQ(event->index, 1);
    DorvoEvent::flag1 = false;
    dispatcher->removeEventListener("x", 7);
    dispatcher->dispatchEvent(event);
    dispatcher->removeAllEventListener();
    // Both ids hear the first send. Removing 7 releases it, so only 8 hears the second, and
    // removing all listeners releases 8.
    EXPECT_EQ(DorvoCallLuaTool::callLuaReStr("result"), "7hi 8hi -7 8hi -8 ");
}

TEST(DorvoEventTest, ScriptsListenAndSend) {
    testing::Script run;
    // A script function has to compare equal each time it is passed: the second add is then a
    // duplicate, and the removal finds the listener. An event sent by name alone has no data,
    // hence "xnil".
    EXPECT_EQ(run(R"(
        local object, got = DorvoDyBehaviour.New(), ''
        local function listen(event) got = got .. event.name .. tostring(event.data) end
        object:addEventListener('x', listen, 'test_a_lua')
        object:addEventListener('x', listen)
        object:dispatchEvent(DorvoEvent.New('x', 5))
        object:dispatchEvent('x')
        object:removeEventListener('x', listen)
        object:dispatchEvent('x')
        return got .. object:getEventListenerTotal('x')
    )"),
              "x5xnil0");
}

}  // namespace
}  // namespace dorvo
