/*
 * Runs the chat areas on a scroll view of 400 by 400 with scripts that stand in for the game's
 * chat manager. The area calls chatScrollManager, whose functions note their name, run a hook from
 * `during` once and then feed messages back through addMsgFront, addMsgBack and addMsg. A
 * message's text is its id plus its breaks, so its height is known beforehand and a reused
 * renderer can be checked against its dataID. The scrolling tests compare where messages stand in
 * the view before and after a step, not where they stand in the content. The list and the barrage
 * get their texts directly.
 */
#include "engine/assets/Resources.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/ScrollRect.h"
#include "resources/DorvoObjectPool.h"
#include "support/Errors.h"
#include "support/Frames.h"
#include "support/UiTest.h"
#include "ui/DorvoPanel.h"
#include "ui/widgets/chat/DorvoBarrageTextArea.h"
#include "ui/widgets/chat/DorvoChatListArea.h"
#include "ui/widgets/chat/DorvoChatListItem.h"
#include "ui/widgets/chat/DorvoChatTextItem.h"
#include "ui/widgets/chat/DorvoChatTextItemScroll.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

// A message is 80 high, and 22 more for each of its `breaks`. Every call is noted in `calls`, and runs `during[name]`.
constexpr const char* scripts = R"(
    calls, during, breaks, lines, count = {}, {}, {}, {}, 0
    local function fill(name, id) lines[name]:addMsg(7, id) end
    LuaDataProxy = {callBindLua = function(name, _, id) fill(name, id) end}
    chatScrollManager = {}
    for name, body in pairs{
        registerChatItemRendererBehaviour = function(item, _, id)
            if not item.transform:Find("line") then return end -- it was ended a moment ago
            local name = "line_" .. item.sceneObject:GetInstanceID() .. "_ui"
            item:setBindLua(name)
            lines[name] = item.transform:Find("line"):GetComponent("DorvoChatTextItemBase")
            fill(name, id)
        end,
        vo_parser = function(_, id) return id .. ("\nx"):rep(breaks[id] or 0) end,
        vo_refreshPoint = function() end,
        vo_onParentRefreshHeight = function() end,
        itemLoadOK = function() for id = count, math.max(count - 9, 1), -1 do area:addMsgFront(id, id) end end,
        scrollUp = function(_, first, free)
            for id = first - 1, math.max(first - free, 1), -1 do area:addMsgFront(id, id) end
        end,
        scrollDown = function(_, last, free)
            for id = last + 1, math.min(last + free, count) do area:addMsgBack(id, id) end
        end,
    } do
        chatScrollManager[name] = function(...)
            calls[#calls + 1] = name
            local once = during[name]
            during[name] = nil
            if once then once() end
            return body(...)
        end
    end
    function begin(n) count = n area:initDataList(n) end
    function listen(name)
        area:addEventListener(name, function(event)
            heard = (heard or "") .. event.data
            local once = during[name]
            during[name] = nil
            if once then once() end
        end)
    end
)";

// Each call of make() builds a new chat and points `view`, `content` and the Lua global `area` at
// it, so helpers that use them speak of the latest one.
class ChatAreaTest : public testing::UiTest {
protected:
    // lua() returns an empty string for a chunk without a result, so this also shows that the
    // scripts loaded.
    ChatAreaTest() { EXPECT_EQ(lua(scripts), ""); }

    static Ref<SceneObject> hanging(const std::string& name, const Ref<SceneObject>& parent) {
        Ref<SceneObject> object = SceneObject::makeRect(name, parent->rectTransform());
        // Hung from the top left, a child further down has a more negative y, which is why the
        // helpers below negate it.
        DorvoTextImgAreaBase::hangTopLeft(*object->rectTransform());
        object->rectTransform()->setSizeDelta({400, 1});
        return object;
    }
    /// A view of 400 by 400, which the scripts know as `area`.
    template <class Area, class Line>
    Ref<Area> make() {
        Ref<SceneObject> pattern = hanging("pattern", canvas), object = box("chat", {100, 100, 400, 400});
        // The pattern is a template to be copied and must not show up itself.
        pattern->setActive(false);
        Ref<Line> line = hanging("line", pattern)->add<Line>();
        // This limits how high a text can grow, which the list test relies on: nine lines of 30
        // make 270.
        line->maxLine = 9;
        line->bLineFeed = true;
        line->offPositionY = 0;
        view = object->add<ScrollRect>();
        view->horizontal = false;
        view->setContent(content = hanging("content", object)->rectTransform());
        Ref<Area> area = object->add<Area>();
        area->itemRenderer = pattern;
        if constexpr (std::is_base_of_v<DorvoChatTextAreaBase, Area>) {
            area->s_createItemRenderer = "line";
            // The instance id makes the window name unique, so a second chat in the same test
            // finds its own pattern in the pool and not that of an earlier one.
            area->bindPop = "window" + std::to_string(object->instanceId());
            DorvoObjectPool::addPool("line", pattern, *area->bindPop);
        }
        give("area", area);
        return area;
    }
    // The chunk runs after the area is known to Lua and before any frame, so it can set fields and
    // hooks ahead of begin(). Three frames then let the lines start and take their heights.
    Ref<DorvoChatTextAreaScroll> history(const std::string& chunk) {
        Ref<DorvoChatTextAreaScroll> area = make<DorvoChatTextAreaScroll, DorvoChatTextItemScroll>();
        EXPECT_EQ(lua(chunk), "");
        frames(3);
        return area;
    }
    static std::string textOf(const Ref<DorvoItemRender>& renderer) {
        return renderer->sceneObject().getBelow<Text>().at(0)->text();
    }
    /// Each line as "text@top".
    static std::string layoutOf(const DorvoTextImgAreaBase& area) {
        std::string all;
        // The tops are cut to whole units, and they follow the order of `items`, so a line in the
        // wrong place of that list shows as well.
        for (const Ref<DorvoItemRender>& one : area.items)
            all += (all.empty() ? "" : " ") + textOf(one) + "@" + std::to_string(-int(one->getAnchoredPosition().y));
        return all;
    }
    /// How far below the top of the view each message begins that is in it.
    std::map<int, float> inView(DorvoChatTextAreaScroll& area) {
        std::map<int, float> tops;
        for (const Ref<DorvoItemRender>& one : area.items) {
            // The content's y grows as newer messages come into view. A line at -15920 in a
            // content at 15600 begins 320 below the top of the view.
            const float top = -one->getAnchoredPosition().y - content->anchoredPosition().y;
            // Both bounds are strict, so a line that merely touches an edge is not in view, and
            // exactly five lines of 80 fill 400.
            if (top < 400 && top + area.getDataVOHeight(one->dataID) > 0) tops[one->dataID] = top;
        }
        return tops;
    }
    void expectMoved(const std::map<int, float>& before, const std::map<int, float>& after, float by) {
        int compared = 0;
        for (auto [id, top] : after) {
            // Lines that came into view or left it during the step have nothing to be compared
            // with.
            if (!before.contains(id)) continue;
            EXPECT_NEAR(top - before.at(id), by, 0.1f) << id;
            ++compared;
        }
        // Without one message common to both moments the loop would check nothing and still pass.
        EXPECT_GT(compared, 0);
    }
    // Positive units move towards newer messages, negative ones towards older. The frame lets the
    // area react to the move.
    void scrollBy(float units) {
        content->setAnchoredPosition(content->anchoredPosition() + Vector2(0, units));
        frames(1);
    }

    Ref<ScrollRect> view;
    Ref<RectTransform> content;
};

TEST_F(ChatAreaTest, TheOldestLineGivesWayAndEachTakesItsHeight) {
    Ref<DorvoChatTextArea> area = make<DorvoChatTextArea, DorvoChatTextItem>();
    lua("area.maxTotal = 3 area:addMsg(0)");
    EXPECT_TRUE(area->items.empty()) << "before the template";
    lua("breaks[2] = 2 area:startLoadItemAB() area:addMsg(1) area:addMsg(2) area:addMsg(3)");
    // Three calls for three messages are too few for parsing and refreshing them too; that follows
    // in the next frame.
    EXPECT_EQ(lua("return #calls"), "3") << "the lines wait for their start";
    frames(1);
    // Message 2 has two breaks and is 80 + 2 * 22 = 124 high, so message 3 begins at 80 + 124 =
    // 204.
    EXPECT_EQ(layoutOf(*area), "1@0 2@80 3@204");

    Ref<DorvoItemRender> oldest = area->items[0];
    // With three lines as the maximum, the fourth message takes over the renderer of the first,
    // which is why it is parsed but not registered again.
    EXPECT_EQ(lua("calls = {} area:addMsg(4) return table.concat(calls, ' ')"), "vo_parser vo_refreshPoint");
    EXPECT_EQ(layoutOf(*area), "2@0 3@124 4@204");
    EXPECT_EQ(content->child(2)->owner(), oldest->owner());
    EXPECT_EQ(content->rect().height, 284);

    // What hangs below a renderer counts.
    hanging("tail", oldest->owner())->rectTransform()->setAnchoredPosition({0, -99});
    // The tail begins 99 below the renderer's top and is 1 high, so the measured height is 100.
    EXPECT_EQ(area->getItemRenderHeight(oldest), 100);
    lua("area:clear() area:addMsg(5)");
    EXPECT_EQ(layoutOf(*area), "5@0");
    // Two numbers joined: one message is shown, while three renderers remain in the content for
    // reuse.
    EXPECT_EQ(lua("return area:getTotalShowCell() .. area:getCurContentItemNum()"), "13");
}

TEST_F(ChatAreaTest, ItTakesWhatIsPreparedUntilItIsUsed) {
    make<DorvoChatTextAreaScroll, DorvoChatTextItemScroll>();
    settle();
    // The cell height set after settle() still counts, since nothing has used the area yet. An
    // unmeasured message is reckoned at twice that, so twenty take 2000.
    lua("area.cellHeight = 50 begin(20)");
    EXPECT_EQ(content->rect().height, 20 * 2 * 50);
}

TEST_F(ChatAreaTest, AFailedTemplateIsTriedAgain) {
    Ref<DorvoChatTextArea> area = make<DorvoChatTextArea, DorvoChatTextItem>();
    lua("area:setBindPop('ui')");
    for (const char* path : {"", "no/such/template"}) {
        area->s_createItemRenderer = path;
        area->startLoadItemAB();
        frames(3);
        EXPECT_FALSE(area->isItemRenderLoadOK());
        // Taking the errors out on each round makes sure that the second path reports a failure of
        // its own.
        EXPECT_NE(std::exchange(errors, ""), "") << path;
    }
    area->s_createItemRenderer = "samples/widgets/chatLine";
    area->startLoadItemAB();
    // No frame is run in between: the template has to be ready when startLoadItemAB() returns.
    EXPECT_TRUE(area->isItemRenderLoadOK());
}

TEST_F(ChatAreaTest, ARegionNeedsNoCopyOfTheTemplatesAndTheyMayComeInTheBackground) {
    Ref<DorvoChatTextAreaScroll> area = make<DorvoChatTextAreaScroll, DorvoChatTextItemScroll>();
    EXPECT_EQ(lua(R"(DorvoLuaIO.setResV("cn/")
                     DorvoChatTextAreaBase.loadItemRendererAsync, DorvoChatTextAreaBase.flag124 = true, false
                     area:setBindPop("ui") area.s_createItemRenderer = "samples/widgets/chatLine"
                     function chatScrollManager.vo_parser() return "words[1_1]" end
                     begin(3))"),
              "");
    // The template loads in the background here, so the lines appear some frames later and not
    // within begin().
    ASSERT_TRUE(testing::framesUntil([&] { return area->items.size() == 3; }, 30));
    frames(2);
    Ref<DorvoChatTextItemScroll> line = area->items[0]->sceneObject().getBelow<DorvoChatTextItemScroll>().at(0);
    // The parser's "words[1_1]" is split up: the bracketed part becomes a face and the label keeps
    // the word before it.
    EXPECT_EQ(line->labels().at(0)->text(), "words");
    EXPECT_TRUE(testing::framesUntil([&] { return line->faces().at(0)->get<Image>()->sprite() != nullptr; }, 30));
}

TEST_F(ChatAreaTest, UnmeasuredMessagesCountDoubleAboveAndNothingBelow) {
    Ref<DorvoChatTextAreaScroll> area = history(R"(
        area.bBaseBottom = false area:initDataList(6) area:setDataVOHeight(6, 50)
        breaks[4] = 1 area:addMsgBack(3, 3) area:addMsgBack(4, 4)
        area:addMsgBack(0, 0) area:addMsgFront(7, 7) area:setDataVOHeight(-1, 9) area:addDataList(-5))");
    // Messages 1 and 2 are unmeasured and take 160 each, so 3 begins at 320. Ids 0, 7 and -1 lie
    // outside the six messages and change nothing, like the negative count.
    EXPECT_EQ(layoutOf(*area), "3@320 4@400");
    // Message 4 with its break is 102 high, 5 is unmeasured and below the lines, so it adds
    // nothing, and 6 counts with the 50 it was given.
    EXPECT_EQ(content->rect().height, 400 + 102 + 50);
    EXPECT_EQ(area->getCurShowItemDataID(), "3,4");
    // Message 5 has no line at the moment, so the three calls come from message 3 alone.
    EXPECT_EQ(lua("calls = {} area:refreshMsg(5, 5) area:refreshMsg(3, 3) return table.concat(calls, ' ')"),
              "vo_parser vo_refreshPoint vo_onParentRefreshHeight");

    area = history("begin(100)");
    EXPECT_EQ(content->rect().height, 100 * 160);
    EXPECT_EQ(inView(*area).at(100), 320);
    scrollBy(-5 * 80);
    // Five lines of 80 were scrolled past, which leaves 95 lowest. That still counts as the
    // bottom, while one more line up does not.
    EXPECT_EQ(area->findViewBottomDataID(), 95);
    EXPECT_TRUE(area->bAtDataBottom());
    scrollBy(-80);
    EXPECT_FALSE(area->bAtDataBottom());
}

TEST_F(ChatAreaTest, LinesFollowTheFingerWhateverTheirHeights) {
    // Higher than they are thought to be, so the content grows under the finger.
    Ref<DorvoChatTextAreaScroll> area = history("for id = 1, 2000 do breaks[id] = 3 + id % 5 end begin(2000)");
    Vector2 finger(300, 480);
    drag(finger, finger - Vector2(0, 50));
    finger.y -= 50;
    for (int step = 0; step < 70; ++step) {
        // Fifty steps go down the screen towards older messages, then twenty go back, so renderers
        // are reused at both ends.
        const float by = step < 50 ? 90 : -90;
        const std::map<int, float> before = inView(*area);
        moveTo(finger -= Vector2(0, by));
        const std::map<int, float> after = inView(*area);
        expectMoved(before, after, by);
        // The first line in view has to reach its top edge and the last one its bottom edge, or
        // the finger would have outrun the loading.
        ASSERT_LE(after.begin()->second, 0) << "a gap at the top";
        ASSERT_GE(after.rbegin()->second + area->getDataVOHeight(after.rbegin()->first), 400) << "and at the bottom";
    }
    EXPECT_GT(content->rect().height, 2000 * 160);
    // Ten renderers serve all 2000 messages, so they were reused and not added to during the drag.
    EXPECT_EQ(content->childCount(), 10);
    for (const Ref<DorvoItemRender>& one : area->items) EXPECT_EQ(textOf(one), std::to_string(one->dataID));
}

TEST_F(ChatAreaTest, WhatIsReadStaysWhenOtherLinesChange) {
    for (const char* start : {"begin(50)", "area.bBaseBottom = false begin(50)"}) {
        Ref<DorvoChatTextAreaScroll> area = history(std::string("breaks = {} ") + start);
        // This puts the view ten units into the third line, away from the very bottom, where new
        // messages would pull it along.
        content->setAnchoredPosition({0, -area->items[2]->getAnchoredPosition().y + 10});
        // The replacements load nothing and just leave a note, so a scroll call caused by the
        // area's own correction can be counted.
        lua(R"(for _, name in ipairs{"scrollUp", "scrollDown"} do
                   chatScrollManager[name] = function() calls[#calls + 1] = name end
               end)");
        frames(1);
        for (const char* change :
             {"breaks[41] = 8 area:refreshMsg(41, 41)", "breaks[41] = 0 area:refreshMsg(41, 41)",
              "breaks[50] = 8 area:refreshMsg(50, 50)", "area:addDataList(1) area:addMsgBack(51, 51)"}) {
            SCOPED_TRACE(std::string(start) + ": " + change);
            const std::map<int, float> before = inView(*area);
            // The notes are cleared after the change itself, so what is counted comes from the two
            // frames that follow.
            EXPECT_EQ(lua(std::string(change) + " calls = {}"), "");
            frames(2);
            expectMoved(before, inView(*area), 0);
            EXPECT_EQ(lua("return #calls"), "0") << "its own move was heard";
        }
    }
    // At the very bottom it shows what comes.
    Ref<DorvoChatTextAreaScroll> area = history("breaks = {[51] = 8} begin(50)");
    lua("area:addDataList(1) area:addMsgBack(51, 51)");
    // Message 51 is 80 + 8 * 22 = 256 high, and its lower edge meets that of the view.
    EXPECT_EQ(inView(*area).at(51) + area->getDataVOHeight(51), 400);
}

TEST_F(ChatAreaTest, TheContentIsCutWhenTheOldestComesIntoView) {
    Ref<DorvoChatTextAreaScroll> area = history("begin(20)");
    // The content starts at 20 * 160 = 3200, but its messages need 1600, so the oldest is reached
    // after (1600 - 400) / 50 = 24 steps. Without the cut, forty steps would end at 800 instead of
    // 0.
    for (int step = 0; step < 40 && content->anchoredPosition().y > 0; ++step) scrollBy(-50);
    EXPECT_EQ(content->rect().height, 20 * 80);
    EXPECT_EQ(inView(*area).at(1), 0);
    EXPECT_TRUE(area->bNeedEndDrag);
}

TEST_F(ChatAreaTest, EventsComeNoFasterThanAllowed) {
    Ref<DorvoChatTextAreaScroll> area = history("listen('boxQueryNewDataEvent') listen('onScrollEvent') begin(100)");
    // Both listeners append to the same text, so an empty answer means that neither event came.
    // The data is "0" for a move towards newer messages and "1" for one towards older.
    auto heard = [&](float units) { return scrollBy(units), lua("local all = heard or '' heard = nil return all"); };
    EXPECT_EQ(heard(-100), "");
    EXPECT_EQ(heard(10), "0");
    EXPECT_EQ(heard(10), "");
    frames(61);
    // The flag swallows a single event and does not use up the interval: the next move is
    // reported.
    lua("area.notSendOnScrollEvt = true");
    EXPECT_EQ(heard(10), "");
    EXPECT_EQ(heard(10), "0");
    lua("area.scrollEvtTime = 0.5");
    // This comes right after another event, so setting a new interval also ends the wait of the
    // old one.
    EXPECT_EQ(heard(-10), "1");
    EXPECT_EQ(heard(-10), "");
    frames(16);
    EXPECT_EQ(heard(10), "0");
}

TEST_F(ChatAreaTest, ScriptsMayDoAnythingInAnyCall) {
    for (const char* call :
         {"itemLoadOK", "registerChatItemRendererBehaviour", "vo_parser", "vo_refreshPoint", "vo_onParentRefreshHeight",
          "scrollUp", "scrollDown", "onScrollEvent", "boxQueryNewDataEvent"})
        for (const char* deed : {"area:Dispose()", "SceneObject.Destroy(area.sceneObject)", "area:clear()", "begin(30)",
                                 "local one = area.transform:GetChild(0):Find('pattern(Clone)') "
                                 "if one then one:GetComponent('DorvoItemRender'):Dispose() end"}) {
            SCOPED_TRACE(std::string(call) + ": " + deed);
            // The hook is cleared before it runs, so a deed like begin(30), which leads to the
            // same call again, does not repeat itself. The short interval keeps the scroll events
            // from being held back.
            Ref<DorvoChatTextAreaScroll> area =
                history(std::string("during.") + call + " = function() " + deed + R"( end
                area.scrollEvtTime = 0.01 listen('onScrollEvent') listen('boxQueryNewDataEvent') begin(40))");
            for (float units : {-200, 100, 50})
                if (content) scrollBy(units);
            // An empty table shows that the hook was reached, so the round did test the deed.
            EXPECT_EQ(lua("return next(during)"), "") << "it was never called";
            EXPECT_EQ(std::exchange(errors, ""), "");
            if (!area) continue;
            for (const Ref<DorvoItemRender>& one : area->items)
                EXPECT_TRUE(!one || textOf(one) == std::to_string(one->dataID));
            area->Dispose();
        }
}

TEST_F(ChatAreaTest, AMessageThatItsScriptFailsOnDoesNotStopTheChat) {
    testing::expectErrors();
    // Renderers that are reused get their message through callBindLua, so this wrapper gives that
    // path a hook of its own beside those of chatScrollManager.
    lua(R"(local bound = LuaDataProxy.callBindLua
           function LuaDataProxy.callBindLua(...)
               local once = during.setChatValueByIndex
               during.setChatValueByIndex = nil
               if once then once() end
               bound(...)
           end)");
    for (std::string call : {"setChatValueByIndex", "vo_parser", "vo_refreshPoint"}) {
        SCOPED_TRACE(call);
        Ref<DorvoChatTextAreaScroll> area = history("begin(100)");
        lua("during." + call + " = function() error('a bad message') end");
        for (int step = 0; step < 5; ++step) scrollBy(-80);
        EXPECT_NE(std::exchange(errors, "").find("a bad message"), std::string::npos);
        auto isEmpty = [](const Ref<DorvoItemRender>& one) { return one->sceneObject().getBelow<Text>().empty(); };
        // The text comes from the parser, so its failure leaves one line without any. After the
        // other two failures the lines still have a Text.
        EXPECT_EQ(std::ranges::count_if(area->items, isEmpty), call == "vo_parser" ? 1 : 0);
        for (int step = 0; step < 15; ++step) scrollBy(-80);
        // Twenty steps of 80 pass twenty messages of 80, so 80 is lowest and five are in view, as
        // if nothing had failed.
        EXPECT_EQ(area->findViewBottomDataID(), 80);
        EXPECT_EQ(inView(*area).size(), 5u);
        area->Dispose();
    }
}

TEST_F(ChatAreaTest, ALineThatStoodInTheContentScrollsTheChatToo) {
    Ref<DorvoChatTextAreaScroll> area = make<DorvoChatTextAreaScroll, DorvoChatTextItemScroll>();
    // This line is in the content before the area starts, so it does not come from the pool as the
    // others do.
    Ref<SceneObject> own = area->itemRenderer->copy(content);
    own->add<Image>();
    lua("begin(50)");
    // A click listener makes the line take touches for itself, and a drag that begins on it must
    // still reach the scroll view.
    own->get<DorvoItemRender>()->addEventListener("onClickEvent", [](DorvoEvent&) {});
    settle();
    const float before = content->anchoredPosition().y;
    drag({300, 150}, {300, 110});
    // The finger moves 40 units; asking for just over 15 leaves room for the part that passes
    // before the drag begins.
    EXPECT_LT(content->anchoredPosition().y, before - 15);
}

TEST_F(ChatAreaTest, TheListTakesTextsAndKeepsToTheNewest) {
    Ref<DorvoChatListArea> area = make<DorvoChatListArea, DorvoChatListItem>();
    lua(R"(area.maxTotal = 3 area:addMsg("a") area:addMsg("b\nb") area:addMsg("c"))");
    frames(2);
    // One row of text is 30 high here, so "b\nb" takes 60 and c begins at 90.
    EXPECT_EQ(layoutOf(*area), "a@0 b@30 c@90");
    lua(R"(for _, name in ipairs{"d", "e"} do area:addMsg((name .. "\n"):rep(20)) end)");
    frames(2);
    // Twenty breaks would need far more room, but maxLine stops d and e at 9 * 30 = 270 each.
    EXPECT_EQ(layoutOf(*area), "c@0 d@30 e@300");
    // The content is 300 + 270 = 570 high, and the view rests on its lower end.
    EXPECT_EQ(content->anchoredPosition().y, 570 - 400);
    lua("area:clear() area:addMsg('f')");
    EXPECT_EQ(content->rect().height, 30);
}

TEST_F(ChatAreaTest, ABarrageFliesOnItsLanesAndCatchesUpAfterARush) {
    Ref<SceneObject> sky = box("sky", {0, 500, 500, 300});
    Ref<SceneObject> panel = Resources::load<SceneObject>("component/chat/barragePanel")->copy(sky->rectTransform());
    Ref<DorvoBarrageTextArea> area(panel->get<DorvoBarrageTextArea>());
    for (int i = 1; i <= 7; ++i) area->addMsg("message" + std::to_string(i));
    // Three lanes lie 100 apart, and the second three messages fly 10 lower than the first. The
    // seventh finds no free slot and waits.
    EXPECT_EQ(layoutOf(*area), "message1@10 message2@110 message3@210 message4@20 message5@120 message6@220");
    EXPECT_TRUE(area->haveMsg());
    Ref<DorvoItemRender> first = area->items[0];
    EXPECT_NEAR(first->getAnchoredPosition().x, 500, 10);
    frames(70);
    // By now the first message has crossed the sky of 500 and is about its own width beyond the
    // left edge.
    EXPECT_NEAR(first->getAnchoredPosition().x, -first->width(), 45);

    frames(10);
    EXPECT_EQ(textOf(first), "message7");
    // The first slot has taken the waiting message, so the second is the next one free.
    EXPECT_EQ(area->findEmptyItem(), area->items[1]);
    frames(75);
    EXPECT_EQ(area->findEmptyItem(), first);

    panel = Resources::load<SceneObject>("component/chat/barragePanel")->copy(sky->rectTransform());
    // destroyNow() removes the child at once, so the next one moves up to index 0; a delayed
    // destruction would hit the same child five times.
    for (int i = 0; i < 5; ++i) panel->transform().child(0)->child(0)->sceneObject().destroyNow();
    panel->get<DorvoBarrageTextArea>()->addMsg("one slot is too few");
    EXPECT_TRUE(panel->getBelow<Text>().empty());
}

}  // namespace
}  // namespace dorvo
