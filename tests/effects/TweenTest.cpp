/*
 * Plays tweens, tweeners and shakes on two widgets, some made in C++ and some by Lua scripts, and
 * checks where the widgets end and which completions are reported in which order. A test starts
 * something, lets a number of frames pass and then reads the transform and the letters gathered in
 * heard. The C++ member heard and the Lua global of that name are separate: each gathers what its
 * own make() has hooked up. Unless a test sets another step, a frame lasts a thirtieth of a
 * second, so 0.1 s takes three frames.
 */
#include <gtest/gtest.h>

#include "app/GameMain.h"
#include "core/TimeManager.h"
#include "effects/tweeners/TweenHeight.h"
#include "effects/tweeners/TweenImageFillAmount.h"
#include "effects/tweeners/TweenPosition.h"
#include "effects/tweeners/TweenScale.h"
#include "effects/tweens/DorvoTweenFillAmount.h"
#include "effects/tweens/DorvoTweenMove.h"
#include "effects/tweens/DorvoTweenNumber.h"
#include "effects/tweens/DorvoTweenQueue.h"
#include "effects/tweens/DorvoTweenShake.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/time/Clock.h"
#include "engine/tween/Ease.h"
#include "engine/tween/TransformTween.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "support/UiTest.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/widgets/DorvoText.h"
#include "ui/widgets/controls/DorvoProgressBar.h"
#include "ui/widgets/images/DorvoImage.h"

namespace dorvo {
namespace {

class TweenTest : public testing::UiTest {
protected:
    void SetUp() override {
        give("a", a);
        give("b", b);
        // Scripts pass from and to as text such as '1,0,0', or nil where the kind of tween needs
        // none. Without a name a completion adds a dot.
        lua(R"(heard = ''
               function make(class, object, seconds, from, to, name)
                   local tween = class.New(object, seconds)
                   tween.fromPoss, tween.toPoss = from, to
                   tween:addEventListener('onCompleteEvent', function() heard = heard .. (name or '.') end)
                   return tween
               end)");
    }
    template <class T>
    Ref<T> make(float seconds, float from, float to, const std::string& name = ".") {
        // The target is whatever a holds at the moment of the call. Tests swap a and b to make the
        // next tweens for the other widget.
        Ref<T> tween = create<T>(a, seconds);
        tween->setFromPos({from, 0, 0});
        tween->setToPos({to, 0, 0});
        tween->addEventListener("onCompleteEvent", [this, name](DorvoEvent&) { heard += name; });
        return tween;
    }
    // A chunk that fails never reaches the appended return, so the answer is not 'ok'. The chunk
    // must not end with a return of its own, and a failure here leaves only this helper, not the
    // calling test.
    void run(const std::string& chunk) { ASSERT_EQ(lua(chunk + " return 'ok'"), "ok"); }
    float x() const { return a->transform().localPosition().x; }

    Ref<SceneObject> a = box("a", {0, 0, 10, 10}), b = box("b", {0, 0, 10, 10});
    std::string heard;
};

TEST_F(TweenTest, ATweenerEasesAndRounds) {
    using enum UITweener::Method;
    // The scale runs from 1 to 2, so the value less 1 is the eased factor itself.
    Ref<TweenScale> scale = TweenScale::Begin(a, 1, Vector3(2));
    // A factor beyond 1 is clamped. EaseIn gives 1 - sin(45 degrees) = 0.29289 at one half, and
    // the steeper curve squares it: 0.08579. EaseOut mirrors both: 0.70711 and 1 - 0.08579 =
    // 0.91421.
    for (auto [method, steeper, factor, wanted] : {std::tuple{Linear, false, 1.5f, 1.0f},
                                                   {EaseIn, false, 0.5f, 0.29289f},
                                                   {EaseIn, true, 0.5f, 0.08579f},
                                                   {EaseOut, false, 0.5f, 0.70711f},
                                                   {EaseOut, true, 0.5f, 0.91421f},
                                                   {EaseInOut, false, 0.25f, 0.09085f},
                                                   {EaseInOut, true, 0.25f, 0.01651f},
                                                   {BounceIn, false, 0.3f, 0.68117f},
                                                   {BounceOut, false, 0.5f, 0.23438f}}) {
        scale->method = method;
        scale->steeperCurves = steeper;
        scale->Sample(factor, false);
        EXPECT_NEAR(scale->value().x - 1, wanted, 2e-5) << int(method) << steeper;
    }
    Ref<TweenHeight> height = TweenHeight::Begin(a, 1, 11);
    height->Sample(0.5f, false);
    EXPECT_EQ(height->value(), 10) << "a half goes to the even neighbour";
    // Without a duration the tweener is at its end as soon as it begins. It is the component that
    // height already refers to, as the next check shows.
    EXPECT_FALSE(TweenHeight::Begin(a, 0, 40)->isEnabled());
    EXPECT_EQ(height->value(), 40);
}

TEST_F(TweenTest, FinishCallbacksMayTurnATweenerRoundAndThoseOfANestedFinishAreSkipped) {
    Ref<TweenScale> outer = TweenScale::Begin(a, 0.2f, Vector3(2)), inner = TweenScale::Begin(b, 0, Vector3(2));
    inner->AddOnFinished([this] { heard += "inner"; });
    outer->AddOnFinished([this] { heard += "always "; });
    // Runs while outer is still finishing. The inner one takes no time and finishes inside this
    // call, so its own callback is skipped; outer is sent back to 1 and later finishes a second
    // time, when only the lasting callback is left.
    outer->AddOnFinished([&] { heard += "once ", inner->PlayForward(), outer->PlayReverse(); }, true);
    frames(20);
    EXPECT_EQ(heard, "always once always ");
    EXPECT_EQ(outer->value().x, 1);
    EXPECT_FALSE(outer->isEnabled());
    outer->onFinished.clear();
}

TEST_F(TweenTest, ARepeatingTweenReportsEachRunOnceUntilAListenerDisposesOfIt) {
    Ref<DorvoTweenMove> move = make<DorvoTweenMove>(0.2f, 0, 10);
    // Each run goes the opposite way to the one before, hence the ends 10, 0 and 10.
    move->repeatTeverseBool = true;
    std::vector<float> ends;
    move->addEventListener("onCompleteEvent", [&](DorvoEvent&) {
        ends.push_back(x());
        // Disposing inside the tween's own event must be possible and final. The 50 frames would
        // have room for eight runs of six frames.
        if (ends.size() == 3) move->Dispose();
    });
    move->play();
    frames(50);
    EXPECT_EQ(ends, (std::vector<float>{10, 0, 10}));
    EXPECT_EQ(x(), 10);
}

TEST_F(TweenTest, ATweenThatOneFrameOutlastsStillRepeatsAndReports) {
    Ref<DorvoTweenMove> pulse = make<DorvoTweenMove>(0.25f, 0, 10), next = make<DorvoTweenMove>(0.25f, 0, 1, "n");
    pulse->repeatBool = true;
    pulse->play();
    // One frame is now longer than the whole tween of 0.25 s. Each frame still has to give one
    // report, no more and no fewer.
    Clock::setStep(0.3);
    frames(3);
    EXPECT_EQ(heard, "...");
    Clock::setStep(1 / 30.0);
    // 25 frames are about 0.83 s, enough for at least two more runs on top of the three dots.
    frames(25);
    EXPECT_GE(heard.size(), 5u) << "it repeats as before";
    // The run under way may still end and report; the ten frames let it do so before heard is
    // emptied.
    pulse->repeatBool = false;
    frames(10);

    heard = "";
    std::swap(a, b);
    // The second move starts from inside the report of the first, on the same object and with a
    // duration shorter than a frame. It must neither be lost nor be reported twice.
    pulse->addEventListener("onCompleteEvent", [&](DorvoEvent&) { next->play(); });
    for (float duration : {0.01f, 0.0f}) {
        next->duration = duration;
        pulse->play();
        frames(12);
    }
    EXPECT_EQ(heard, ".n.n");
    pulse->play();
    frames(7);
    // By now the first has reported and its listener has started the second, which has not had its
    // turn. The stop must cancel this waiting start, so a dot is added but no n.
    next->stop();
    frames(5);
    EXPECT_EQ(heard, ".n.n.") << "it was stopped before its turn";
}

TEST_F(TweenTest, AMoveInTheWorldEndsThereAndAnEntranceKeepsItsPlaceOfRest) {
    Ref<DorvoTweenMove> move = make<DorvoTweenMove>(0.1f, 0, 3);
    move->worldSpace = true;
    move->play();
    frames(6);
    EXPECT_NEAR(a->transform().position().x, 3, 1e-3);

    move->posTween->worldSpace = false;
    move->fromAnchor = true;
    move->offsetX = 100;
    move->duration = 1;
    a->transform().setLocalPosition({7, 0, 0});
    // The entrance starts at 7 + 100 = 107 and comes back to 7. It is started anew twice while
    // still beyond 50; if a start took the current place for the place of rest, the last run would
    // end far from 7.
    for (int count : {10, 10, 40}) {
        move->play();
        frames(count);
        EXPECT_EQ(x() > 50, count == 10);
    }
    EXPECT_EQ(x(), 7);
}

TEST_F(TweenTest, AFillTakesItsWholeDurationOnAnImageWidgetOnly) {
    Ref<Image> image = a->get<Image>();
    a->add<DorvoImage>();
    Ref<DorvoTweenFillAmount> fill = make<DorvoTweenFillAmount>(2, 0, 0.5f);
    fill->play();
    // Half of the 2 s counts as passed, so 30 of the 60 frames remain. The fill itself does not
    // change before the next frame, which is why the first value is still 0.
    fill->setPassTime(1);
    std::vector<float> shown{image->fillAmount()};
    for (int i = 0; i < 35; ++i) {
        frames(1);
        if (image->fillAmount() != shown.back()) shown.push_back(image->fillAmount());
    }
    // The starting value and 30 steps. The first step is that of frame 31 out of 60.
    ASSERT_EQ(shown.size(), 31u);
    EXPECT_FLOAT_EQ(shown[1], 0.5f * 31 / 60);
    EXPECT_TRUE(std::ranges::is_sorted(shown) && shown.front() == 0 && shown.back() == 0.5f);

    fill->play();
    // The timer is removed by its label in the middle of the tween. Changing to unscaled time
    // afterwards must not bring it back, so 70 frames pass without a second dot.
    TimeManager::Instance()->removeAllTimeByDomain("DorvoTweenFillAmount");
    fill->setUnscaledTime();
    frames(70);
    EXPECT_EQ(heard, ".") << "its timer went with its label";

    std::swap(a, b);
    // This widget has a progress bar but no DorvoImage, so the fill neither runs nor reports.
    a->add<DorvoProgressBar>();
    make<DorvoTweenFillAmount>(0.1f, 0, 1)->play();
    frames(10);
    EXPECT_EQ(heard, ".");
}

TEST_F(TweenTest, ABarReportsEachStepAndEndsAtItsValue) {
    a->add<Slider>();
    Ref<DorvoProgressBar> bar = a->add<DorvoProgressBar>();
    std::vector<double> steps;
    bar->addEventListener("onProgressEvent", [&](DorvoEvent& event) { steps.push_back(event.data.real()); });
    bar->addEventListener("onCompleteEvent", [&](DorvoEvent&) { heard += "."; });
    bar->tweenToVal(1, 0.5f);
    frames(20);
    // Half a second has 15 frames. The first 14 report their progress, from 1/15 to 14/15, and the
    // last sets the value to exactly 1 and sends the completion instead.
    ASSERT_EQ(steps.size(), 14u);
    EXPECT_NEAR(steps.front(), 1 / 15.0, 1e-5);
    EXPECT_NEAR(steps.back(), 14 / 15.0, 1e-5);
    EXPECT_TRUE(bar->value() == 1 && heard == ".");
}

TEST_F(TweenTest, ATweenerNeedsItsComponentAndFindsItAgainWhenItWasReplaced) {
    Ref<SceneObject> plain = SceneObject::make();
    // The object has no Image. The failed start must not leave a tweener behind on it.
    EXPECT_THROW(TweenImageFillAmount::Begin(plain, 1, 1), NullReference);
    EXPECT_FALSE(plain->get<TweenImageFillAmount>());

    TweenPosition::Begin(plain, 0.2f, {4, 0, 0})->PlayForward();
    // Adding a RectTransform replaces the transform that the running tweener was started with.
    plain->add<RectTransform>();
    frames(10);
    EXPECT_EQ(plain->transform().localPosition().x, 4);
}

TEST_F(TweenTest, EachLoopBeginsAtTheStartForwardsAndBackwards) {
    a->transform().setLocalPosition(Vector3(0));
    Ref<Tween> tween = TransformTween::to(&a->transform(), TransformTween::Property::localPosition, {30, 0, 0}, 1);
    tween->ease = Ease::linear, tween->loops = 3;
    tween->onComplete = [this] { heard += "."; };
    tween->play();
    // The move covers one unit a frame. Forwards 10 gives 10; 25 more make 35, which is 5 in the
    // second loop; 15 back make 20; and 69 more make 89, which is 29 in the third loop.
    for (auto [forwards, count, place] : {std::tuple{true, 10, 10}, {true, 25, 5}, {false, 15, 20}, {true, 69, 29}}) {
        forwards ? tween->playForward() : tween->playBackwards();
        frames(count);
        EXPECT_NEAR(x(), place, 1e-3) << count;
    }
    EXPECT_EQ(heard, "");
    // The 90th frame ends the third loop. Completion is reported once for all loops, and the tween
    // is then killed.
    frames(2);
    EXPECT_TRUE(x() == 30 && heard == "." && tween->isKilled());
}

TEST_F(TweenTest, ANewSceneEndsAllTweensUnlessOneIsPlaying) {
    run(R"(done = make(DorvoAnimTweenScale, b, 0.1, '1,1,1', '2,2,2', 'd')
           paused = make(DorvoAnimTweenMove, a, 0.3, '0,0,0', '9,0,0', 'p')
           done:play() paused:play())");
    frames(5);
    // The second tween still plays at this change of scene, so nothing is ended: the finished one
    // can be resumed and reports again, three frames on, before the other reaches its end.
    run("DorvoLuaIO.setCurrentScene('town') done:resume()");
    frames(8);
    EXPECT_EQ(lua("return heard"), "ddp");

    run("paused:play()");
    frames(2);
    float there = x();
    // Paused this time, so no tween is playing and the change ends them all. Neither resume may
    // move anything or report.
    run("paused:pause() DorvoLuaIO.setCurrentScene('home') paused:resume() done:resume()");
    frames(15);
    EXPECT_EQ(lua("return heard"), "ddp");
    EXPECT_EQ(x(), there);
}

TEST_F(TweenTest, AQueueGetsPastChildrenThatTakeNoTimeOrNeverEnd) {
    Ref<Text> text = b->add<Text>();
    b->add<DorvoText>();
    Ref<DorvoTweenQueue> queue = make<DorvoTweenQueue>(0, 0, 0, "!");
    // An empty queue is complete at once, which gives the first exclamation mark.
    queue->play();
    queue->addChildTween(make<DorvoTweenMove>(0.1f, 0, 1, "a"));
    queue->addChildTween(make<DorvoTweenMove>(0, 1, 2, "b"));
    queue->addChildTween(make<DorvoTweenMove>(0.1f, 2, 3, "c"));
    std::swap(a, b);
    // From 5 to 5 there is nothing to count, and this child never reports. The queue has to go on
    // to the next one all the same.
    queue->addChildTween(make<DorvoTweenNumber>(1, 5, 5, "never"));
    queue->addChildTween(make<DorvoTweenNumber>(0, 5, 900, "d"));
    queue->play();
    frames(30);
    EXPECT_EQ(heard, "!abcd!");
    EXPECT_EQ(text->text(), "900");
}

TEST_F(TweenTest, AScriptGetsTheKindOfTweenThatItAsksFor) {
    for (std::string kind : {"DorvoTweenQueue", "DorvoTweenSound", "DorvoTweenBarValue"})
        EXPECT_EQ(lua("return tostring(" + kind + ".New(a, 1))"), kind);
    run(R"(local queue = make(DorvoTweenQueue, a, 0, nil, nil, '!')
           queue:addChildTween(make(DorvoTweenMove, a, 0.1, '0,0,0', '1,0,0', 'a'))
           queue:addChildTween(make(DorvoTweenMove, a, 0.1, '1,0,0', '2,0,0', 'b'))
           queue:play())");
    frames(15);
    EXPECT_EQ(lua("return heard"), "ab!");
}

TEST_F(TweenTest, AnEndThatIsNoNumberIsRefusedBeforeAnythingRuns) {
    // Lua divides before it joins the strings, so the end is the text of a NaN followed by ',0,0'.
    // The play must raise an error, which pcall catches.
    run("move = make(DorvoTweenMove, a, 0.1, '0,0,0', 0 / 0 .. ',0,0') assert(not pcall(move.play, move))");
    // No tweener may have been left running by the refused start.
    Ref<TweenPosition> tweener = a->get<TweenPosition>();
    EXPECT_FALSE(tweener && tweener->isEnabled());
}

TEST_F(TweenTest, AShakeInAShakeEndsAtTheFirstPlace) {
    a->transform().setLocalPosition(Vector3(0));  // not on the other, and whole on the screen
    Vector3 rest = a->transform().position();
    Ref<DorvoTweenShake> shake = a->add<DorvoTweenShake>();
    // The first round lets no frames pass after its checks, so the second play starts in the
    // middle of the first shake. 20 frames are then more than the 15 of half a second.
    for (int count : {0, 20}) {
        shake->play(5, 0.5f);
        EXPECT_TRUE(moves(3));
        frames(count);
        EXPECT_EQ(a->transform().position(), rest) << "it shakes in the picture only";
        // A copy made of the widget must stand at the place of rest too, not at a shaken one.
        EXPECT_EQ(a->copy(a->transform().parent())->transform().position(), rest);
    }
    EXPECT_FALSE(moves(3));
}

/// They put names over the heads that a camera sees, and these follow its shakes.
TEST_F(TweenTest, ScriptsFindWhatShakesAtRestUnlessItCarriesACamera) {
    Ref<SceneObject> rig = SceneObject::make("rig"), eye = SceneObject::make("eye");
    eye->transform().setParent(Ref<Transform>(&rig->transform()));
    eye->add<Camera>();
    give("rig", rig), give("main", GameMain::Instance());
    // The listener counts the frames in which a script sees the object away from its rest. For the
    // widget this must be none, as only its picture shakes; the rig has a camera below it, so its
    // transform really moves.
    for (std::string name : {"a", "rig"}) {
        run("shaken, moved = " + name + R"(.transform, 0
            rest = shaken.localPosition.x
            timer = main:addFrameListener(function()
                if shaken.localPosition.x ~= rest then moved = moved + 1 end
            end, 'TweenTest')
            make(DorvoAnimTweenShake, )" +
            name + ", 0.5, nil, '9,9,0'):play()");
        frames(20);
        EXPECT_EQ(lua("main:removeFrameListener(timer) return tostring(moved > 5)"), name == "a" ? "false" : "true");
        // In both cases the object is back where it was once the shake is over.
        EXPECT_EQ(lua("return tostring(math.abs(shaken.localPosition.x - rest) < 1e-3)"), "true");
    }
}

TEST_F(TweenTest, AShakeThatIsSwitchedOffLeavesNothingBeside) {
    Ref<DorvoTweenShake> shake = a->add<DorvoTweenShake>();
    a->transform().setLocalPosition(Vector3(0));
    const Vector3 rest = a->transform().localPosition();
    // Ten seconds are far longer than the test, so it is the switching off that ends the shake and
    // not its time.
    shake->play(5, 10);
    EXPECT_TRUE(moves(3));
    shake->setEnabled(false);
    EXPECT_FALSE(moves(3));
    EXPECT_EQ(a->transform().localPosition(), rest);
}

TEST_F(TweenTest, WhatIsPlacedAtTheEndOfAFrameWhileItShakesRestsThere) {
    // For three frames running the script writes a place after the frame's other work is done,
    // while the shake is on. The shake must take that as the new place of rest and not put back
    // the old one.
    run(R"(a:AddComponent('DorvoTweenShake'):play(5, 0.5)
           Engine.Looper.Start(function()
               for _ = 1, 3 do
                   coroutine.yield('endOfFrame')
                   a.transform.localPosition = Vector3(40, 50, 0)
                   coroutine.yield()
               end
           end))");
    frames(30);
    EXPECT_LT(glm::distance(a->transform().localPosition(), Vector3(40, 50, 0)), 1e-3f);
}

TEST_F(TweenTest, AShakenWidgetStaysInItsPlaceWhateverMovesMeanwhile) {
    Ref<SceneObject> window = box("window", {0, 0, 100, 100});
    a->transform().setParent(Ref<Transform>(&window->transform()));
    a->transform().setLocalPosition({7, 5, 0});
    a->get<Image>()->setColor({1, 0, 0, 1});
    Ref<DorvoPopupwin> popup = window->add<DorvoPopupwin>();
    give("window", popup);
    // Each happening strikes in the middle of a shake and names the place where the widget must
    // rest afterwards. They build on one another: the window is hidden by the second and shown
    // again by the third.
    const std::pair<const char*, Vector3> happenings[] = {
        {"", {7, 5, 0}},
        {"window:hide()", {7, 5, 0}},
        {"window:show() window.transform.localScale = Vector3(2, 2, 1)", {7, 5, 0}},
        {"a.transform.localPosition = a.transform.localPosition + Vector3(30, 0, 0)", {37, 5, 0}}};
    // The second script leaves its tween in the Lua global shake, which the third starts once
    // more.
    for (std::string shake :
         {"a:GetComponent('DorvoTweenShake'):play(9, 0.5)",
          "shake = make(DorvoAnimTweenShake, a, 0.5, nil, '9,9,0') shake.vibrato = 20 shake:play()", "shake:play()"}) {
        // The last happening has moved the widget by 30, so each kind of shake starts from the
        // first place again.
        a->transform().setLocalPosition({7, 5, 0});
        getOrAdd<DorvoTweenShake>(*a);
        for (const auto& [happening, place] : happenings) {
            SCOPED_TRACE(shake + happening);
            run(shake);
            // Nothing is seen to move while the window is hidden, which is the state left by the
            // happening before.
            EXPECT_EQ(moves(4), popup->isShow());
            run(happening);
            frames(3);
            run(shake);  // in the middle of the other
            frames(20);
            EXPECT_LT(glm::distance(a->transform().localPosition(), place), 1e-3f);
        }
    }
    run("shake:play()");
    frames(4);
    // Stopping halfway has to put the widget back as well, at the place it was last moved to.
    run("shake:stop()");
    EXPECT_LT(glm::distance(a->transform().localPosition(), Vector3(37, 5, 0)), 1e-3f);
}

TEST_F(TweenTest, AShakenWindowComesBackToItsPlace) {
    Ref<DorvoPopupwin> window = a->add<DorvoPopupwin>();
    const Vector3 place = a->transform().localPosition();
    // A shake of 0.5 s is hidden after three frames and shown again either before its time would
    // have run out or well after it.
    for (int shownAfter : {3, 30}) {
        window->addShakeUI(9, 0.5f);
        frames(3);
        window->hide();
        frames(shownAfter);
        window->show();
        frames(20);
        EXPECT_LT(glm::distance(a->transform().localPosition(), place), 1e-3f) << shownAfter;
    }
}

TEST_F(TweenTest, OfTwoTweensOnOneObjectEachEndsWhereItShould) {
    // The functions look up the global a only when called, so the object of a pair has to be given
    // before its start. Their order matters: the first four shake, then come two each for place,
    // scale and angles, on which leads() relies.
    run(R"(local function shaken(kind)
               return function()
                   local tween = make(DorvoAnimTweenShake, a, 0.4, nil, '0.5,0.5,0.5')
                   tween.shakeType, tween.vibrato, tween.randomness = kind, 20, 0.5
                   tween:play()
               end
           end
           local function led(class, from, to)
               return function() make(class, a, 0.4, from, to):play() end
           end
           starts = {function() a:AddComponent('DorvoTweenShake'):play(1, 0.4) end, shaken(0), shaken(1), shaken(2),
                     led(DorvoTweenMove, '0,0,0', '40,5,0'), led(DorvoAnimTweenMove, '0,0,0', '40,5,0'),
                     led(DorvoTweenScale, '1,1,1', '2,2,2'), led(DorvoAnimTweenScale, '1,1,1', '2,2,2'),
                     led(DorvoTweenRotation, '0,0,0', '0,0,60'), led(DorvoAnimTweenRotation, '0,0,0', '0,0,60')})");
    // For leads(), the kinds 4 and 5 give 2 when halved, 6 and 7 give 3, and 8 and 9 give 4, which
    // are the properties 0, 1 and 2.
    struct Pair {
        int first, second;
        Ref<SceneObject> object;
        /// Two kinds after the shakes each lead the place, then the scale, then the angles.
        bool leads(int property) const { return first / 2 == 2 + property || second / 2 == 2 + property; }
    };
    std::vector<Pair> pairs;
    // All hundred ordered pairs, each on a widget of its own, so that they can run at the same
    // time.
    for (int first = 0; first < 10; ++first)
        for (int second = 0; second < 10; ++second) pairs.push_back({first, second, box("pair", {7, 5, 10, 10})});
    const Vector3 rest = pairs.front().object->transform().localPosition();
    // The first tweens run for 5 of their 12 frames before the second ones join them; 20 more
    // frames see both to their ends.
    for (int Pair::* turn : {&Pair::first, &Pair::second}) {
        for (const Pair& pair : pairs) {
            give("a", pair.object);
            // Lua counts from 1, the pairs from 0.
            run("starts[" + std::to_string(pair.*turn + 1) + "]()");
        }
        frames(turn == &Pair::first ? 5 : 20);
    }
    for (const Pair& pair : pairs) {
        SCOPED_TRACE(std::to_string(pair.first) + ", then " + std::to_string(pair.second));
        const Transform& object = pair.object->transform();
        // A property that one of the two leads ends at the target of that tween, and each other
        // one must be as it was, whatever has shaken it.
        EXPECT_LT(glm::distance(object.localPosition(), pair.leads(0) ? Vector3(40, 5, 0) : rest), 1e-3f);
        EXPECT_LT(glm::distance(object.localScale(), Vector3(pair.leads(1) ? 2 : 1)), 1e-4f);
        EXPECT_LT(glm::distance(object.localEulerAngles(), Vector3(0, 0, pair.leads(2) ? 60 : 0)), 1e-2f);
    }
}

/// How many objects there are whose class has a name that begins so, when the scripts have let go of theirs.
std::size_t living(const std::string& name) {
    std::size_t count = 0;
    for (const LivingCount& one : livingObjects())
        if (one.className.starts_with(name)) count += one.count;
    return count;
}

TEST_F(TweenTest, ATweenThatNobodyHoldsPlaysToItsEndAndGoesWithItsTargetAtTheLatest) {
    // The listeners return the tween only to hold on to it. Tween and listener thus refer to each
    // other, a circle that must not keep them alive for good.
    run(R"(kinds = {'Move', 'Scale', 'Rotation', 'Shake', 'Bezier2D', 'Path', 'Queue'}
           function playAll(target)
               for _, kind in ipairs(kinds) do
                   local tween = _G['DorvoAnimTween' .. kind].New(target, 0.1)
                   if kind == 'Queue' then tween:AppendCallback(function() return tween end) end
                   if kind == 'Path' then tween.waypoints = {Vector3(1, 0, 0)} end
                   tween:addEventListener('onCompleteEvent', function() heard = heard .. '.' return tween end)
                   tween:play()
               end
           end)");
    Ref<SceneObject> doomed = box("doomed", {0, 0, 10, 10});
    give("doomed", doomed);
    for (bool toItsEnd : {true, false}) {
        // The first collection may only finalize objects and the second then frees them. The
        // running tweens must survive both, though no script variable holds them.
        run("heard = '' playAll(doomed) collectgarbage() collectgarbage()");
        // Ten frames are enough for all seven kinds. After a single frame only the queue has
        // reported, since it holds nothing but a callback.
        frames(toItsEnd ? 10 : 1);
        EXPECT_EQ(lua("return heard"), toItsEnd ? "......." : ".") << "the queue takes no time";
    }
    // Six tweens are still running when their target goes. They must go with it, circles of
    // references included.
    doomed->destroy();
    frames(2);
    run("doomed = nil collectgarbage() collectgarbage()");
    frames(3);
    EXPECT_EQ(living("DorvoAnimTween"), 0u);

    // No listener and no variable here, so the tweens have to disappear after their end without
    // waiting for the target.
    run(R"(for _, class in ipairs {DorvoAnimTweenShake, DorvoAnimTweenBezier2D, DorvoAnimTweenPath} do
               class.New(b, 0.1):play()
           end
           collectgarbage() collectgarbage())");
    frames(10);
    EXPECT_EQ(living("DorvoAnimTween"), 0u) << "nobody hears them any more, though the target is still there";
    EXPECT_FALSE(b->get<TweenAnimation>());
}

TEST_F(TweenTest, ADestroyedTargetEndsItsOwnTweenOnly) {
    for (std::string kind : {"DorvoTweenScale", "DorvoTweenMove", "DorvoAnimTweenScale", "DorvoAnimTweenShake"}) {
        for (bool inCallback : {false, true}) {
            Ref<SceneObject> doomed = box("doomed", {0, 0, 10, 10});
            give("doomed", doomed);
            // The first tween repeats, so without the destruction it would go on adding an x every
            // nine frames. The second is of the same kind but on the other widget, and must not
            // suffer.
            run("heard = '' first = make(" + kind + ", doomed, 0.3, '1,1,1', '2,2,2', 'x') first.repeatBool = true " +
                "first:play() make(" + kind + ", b, 0.6, '1,1,1', '2,2,2', 'other'):play()");
            // This listener is added after the one from make(), so the x is noted before the
            // target is destroyed within the same report.
            if (inCallback)
                run("first:addEventListener('onCompleteEvent', function() SceneObject.Destroy(doomed) end)");
            frames(3);
            if (!inCallback) doomed->destroy();
            frames(30);
            EXPECT_EQ(lua("return heard"), inCallback ? "xother" : "other") << kind;
        }
    }
}

TEST_F(TweenTest, ASequencePlaysInOrderBackwardsAndAgain) {
    // The scaling is joined to the first move and takes half its time, so j comes before a. Its
    // tween is already made by GetTween() when it is joined, which has to work as well. The
    // prepended callback comes first although it is added last.
    run(R"(queue = make(DorvoAnimTweenQueue, a, 0, nil, nil, '!')
           queue:Append(make(DorvoAnimTweenMove, a, 0.2, '0,0,0', '10,0,0', 'a'))
           local grow = make(DorvoAnimTweenScale, a, 0.1, '1,1,1', '2,2,2', 'j')
           grow:GetTween()
           queue:Join(grow)
           queue:AppendInterval(0.1)
           queue:AppendCallback(function() heard = heard .. 'c' end)
           queue:Append(make(DorvoAnimTweenMove, a, 0.2, '0,0,0', '30,0,0', 'b'))
           queue:PrependCallback(function() heard = heard .. 'p' end)
           queue:play())");
    // The first move took six frames and the interval lasts until the ninth, so x rests at 10. The
    // whole sequence has 15 frames.
    frames(8);
    EXPECT_EQ(x(), 10);
    frames(12);
    EXPECT_EQ(x(), 30);
    // Resuming a finished sequence plays it backwards to its start.
    run("queue:resume()");
    frames(20);
    EXPECT_EQ(x(), 0);
    run("queue:play()");
    frames(20);
    run("queue:play()");
    frames(20);
    // Three groups for the three forward runs; the run backwards reports nothing.
    EXPECT_EQ(lua("return heard"), "pjacb!pjacb!pjacb!");
}

TEST_F(TweenTest, ASequenceTakesTweensAtItsStartAndInBetween) {
    // Prepending 0.2 s shifts what is already there: the move runs from 0.2 to 0.5 s, and the
    // scaling inserted at 0.1 now runs from 0.3 to 0.4 s.
    run(R"(queue = make(DorvoAnimTweenQueue, a, 0, nil, nil, '!')
           queue:Append(make(DorvoAnimTweenMove, a, 0.3, '0,0,0', '10,0,0', 'a'))
           queue:Insert(0.1, make(DorvoAnimTweenScale, b, 0.1, '1,1,1', '2,2,2', 'i'):GetTween())
           queue:Prepend(make(DorvoAnimTweenRotation, b, 0.2, '0,0,0', '0,0,90', 'p'):GetTween())
           queue:play())");
    frames(7);
    EXPECT_EQ(lua("return heard"), "p");
    frames(4);
    // After 11 frames, about 0.37 s, the move is under way and the scaling has not ended.
    float there = x();
    EXPECT_TRUE(there > 0 && there < 10);
    run("queue:stop()");
    frames(10);
    EXPECT_EQ(x(), there);
    // This kind of queue goes on from where it was stopped: p is not heard a second time.
    run("queue:play()");
    frames(10);
    EXPECT_EQ(lua("return heard"), "pia!");
}

TEST_F(TweenTest, AQueueThatIsStoppedBeginsAnew) {
    Ref<DorvoTweenQueue> queue = make<DorvoTweenQueue>(0, 0, 0, "!");
    // Two moves of six frames, from 0 to 1 and from 1 to 2, reporting a and b.
    for (float end : {1.0f, 2.0f}) queue->addChildTween(make<DorvoTweenMove>(0.2f, end - 1, end, end > 1 ? "b" : "a"));
    queue->play();
    frames(10);
    queue->stop();
    float there = x();
    frames(10);
    EXPECT_TRUE(x() == there && heard == "a");
    // In contrast to a stopped DorvoAnimTweenQueue, this one starts again with its first child,
    // hence the second a.
    queue->play();
    frames(20);
    EXPECT_EQ(heard, "aab!");
}

TEST_F(TweenTest, WrappersRepeatTurnRoundAndStop) {
    run("m = make(DorvoAnimTweenMove, a, 0.1, '0,0,0', '9,0,0') m.repeatBool = true m:play()");
    frames(18);
    EXPECT_GE(lua("return heard").size(), 4u);
    // The current run may still end and report, but no further one may begin.
    run("m.repeatBool = false");
    frames(5);
    std::string done = lua("return heard");
    frames(5);
    EXPECT_EQ(lua("return heard"), done);

    a->transform().setPosition(Vector3(0));
    run(R"(heard = ''
           path = make(DorvoAnimTweenPath, a, 0.5) path.waypoints = {Vector3(10, 0, 0)} path:play())");
    frames(10);
    float there = a->transform().position().x;
    // Resuming a tween that is running turns it round, so x falls; playForward() then takes it to
    // its end.
    run("path:resume()");
    frames(5);
    EXPECT_LT(a->transform().position().x, there);
    run("path:playForward()");
    frames(20);
    EXPECT_NEAR(a->transform().position().x, 10, 1e-3);

    run(R"(c = make(DorvoAnimTweenBezier2D, a, 0.4, nil, nil, 'c')
           c.p0, c.p1, c.p2 = Vector3(10, 0, 0), Vector3(5, 2, 0), Vector3(0, 0, 0)
           c:play())");
    // Each halt must hold the place for 20 frames, longer than the 12 of the whole curve. The
    // resume after the stop must not finish it, so the only dot is that of the path.
    for (const char* halt : {"pause", "stop"}) {
        frames(4);
        run(std::string("c:") + halt + "()");
        there = a->transform().position().x;
        frames(20);
        EXPECT_EQ(a->transform().position().x, there) << halt;
        run("c:resume()");
    }
    frames(20);
    EXPECT_EQ(lua("return heard"), ".") << "it was stopped for good";
    // A stopped tween can still be played afresh from its start, and then reports.
    run("c:play()");
    frames(20);
    EXPECT_EQ(lua("return heard"), ".c");
}

TEST_F(TweenTest, WrappersStartAtOneOffsetFollowTheirPathsAndType) {
    a->transform().setLocalPosition({5, 0, 0});
    run("local m = make(DorvoAnimTweenMove, a, 0.1, nil, '5,0,0') m.fromAnchor, m.offsetX = true, 20 m:play()");
    // The offset is applied by play() itself: 5 + 20 = 25 before any frame has passed.
    EXPECT_EQ(x(), 25);
    frames(5);
    run(R"(local c = make(DorvoAnimTweenBezier2D, a, 0.2)
           c.p0, c.p1, c.p2 = Vector3(0, 0, 0), Vector3(1, 2, 0), Vector3(3, 0, 0)
           c:play())");
    frames(10);
    EXPECT_NEAR(glm::distance(a->transform().position(), Vector3(3, 0, 0)), 0, 1e-3);
    Ref<Text> text = b->add<Text>();
    // Half of the second has passed after 15 frames, so two of the four visible characters are
    // shown. The tags do not count as characters, and the open one is closed in the shortened
    // text.
    run(R"(local t = make(DorvoAnimTweenText, b, 1)
           t.textStr, t.richText, t.easeType = '你<b>好吗</b>?', true, Ease.Linear
           t:play())");
    frames(15);
    EXPECT_EQ(text->text(), "你<b>好</b>");
    EXPECT_EQ(lua("return heard"), "..");
}

TEST(EaseTest, EachEaseGoesFromZeroToOneWithoutAJump) {
    // Relies on inOutBounce being the last of the enumeration. Each curve is walked in 1000 steps,
    // and neighbouring values may differ by 0.05 at the most.
    for (int number = 0; number <= int(Ease::inOutBounce); ++number)
        for (int i = 0; i < 1000; ++i)
            ASSERT_NEAR(eased(Ease(number), i / 1000.0f), eased(Ease(number), (i + 1) / 1000.0f), 0.05) << number;
    // 1 - 0.5 * 0.5 = 0.75, and 4 * 0.25 cubed = 0.0625.
    EXPECT_FLOAT_EQ(eased(Ease::outQuad, 0.5f), 0.75f);
    EXPECT_FLOAT_EQ(eased(Ease::inOutCubic, 0.25f), 0.0625f);
}

}  // namespace
}  // namespace dorvo
