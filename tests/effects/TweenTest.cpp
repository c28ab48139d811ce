#include <gtest/gtest.h>

#include "effects/tweeners/TweenHeight.h"
#include "effects/tweeners/TweenScale.h"
#include "effects/tweens/DorvoTweenBarValue.h"
#include "effects/tweens/DorvoTweenFillAmount.h"
#include "effects/tweens/DorvoTweenMove.h"
#include "effects/tweens/DorvoTweenNumber.h"
#include "effects/tweens/DorvoTweenQueue.h"
#include "effects/tweens/DorvoTweenShake.h"
#include "engine/tween/Ease.h"
#include "engine/ui/Text.h"
#include "support/UiTest.h"
#include "ui/widgets/DorvoText.h"

namespace dorvo {
namespace {

/// Notes each value that a tween gives it.
class Gauge : public DorvoComponent, public ITweenedBar {
public:
    static void describe(ClassOf<Gauge>& it) { it.extends<DorvoComponent>(); }
    float fillAmount() override { return values.back(); }
    void setFillAmount(float amount) override { values.push_back(amount); }
    float tweenedValue() override { return values.back(); }
    void setTweenedValue(float value) override { values.push_back(value); }

    std::vector<float> values{0};
};

class TweenTest : public testing::UiTest {
protected:
    void SetUp() override {
        give("a", a);
        give("b", b);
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
        Ref<T> tween = create<T>(a, seconds);
        tween->setFromPos({from, 0, 0});
        tween->setToPos({to, 0, 0});
        tween->addEventListener("onCompleteEvent", [this, name](DorvoEvent&) { heard += name; });
        return tween;
    }
    void run(const std::string& chunk) { ASSERT_EQ(lua(chunk + " return 'ok'"), "ok"); }
    float x() const { return a->transform().localPosition().x; }

    Ref<SceneObject> a = box("a", {0, 0, 10, 10}), b = box("b", {0, 0, 10, 10});
    std::string heard;
};

TEST_F(TweenTest, ATweenerEasesAndRounds) {
    using enum UITweener::Method;
    Ref<TweenScale> scale = TweenScale::Begin(a, 1, Vector3(2));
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
    EXPECT_FALSE(TweenHeight::Begin(a, 0, 40)->isEnabled());
    EXPECT_EQ(height->value(), 40);
}

TEST_F(TweenTest, FinishCallbacksMayTurnATweenerRoundAndThoseOfANestedFinishAreSkipped) {
    Ref<TweenScale> outer = TweenScale::Begin(a, 0.2f, Vector3(2)), inner = TweenScale::Begin(b, 0, Vector3(2));
    inner->AddOnFinished([this] { heard += "inner"; });
    outer->AddOnFinished([this] { heard += "always "; });
    outer->AddOnFinished([&] { heard += "once ", inner->PlayForward(), outer->PlayReverse(); }, true);
    frames(20);
    EXPECT_EQ(heard, "always once always ");
    EXPECT_EQ(outer->value().x, 1);
    EXPECT_FALSE(outer->isEnabled());
    outer->onFinished.clear();
}

TEST_F(TweenTest, ARepeatingTweenReportsEachRunOnceUntilAListenerDisposesOfIt) {
    Ref<DorvoTweenMove> move = make<DorvoTweenMove>(0.2f, 0, 10);
    move->repeatTeverseBool = true;
    std::vector<float> ends;
    move->addEventListener("onCompleteEvent", [&](DorvoEvent&) {
        ends.push_back(x());
        if (ends.size() == 3) move->Dispose();
    });
    move->play();
    frames(50);
    EXPECT_EQ(ends, (std::vector<float>{10, 0, 10}));
    EXPECT_EQ(x(), 10);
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
    for (int count : {10, 10, 40}) {
        move->play();
        frames(count);
        EXPECT_EQ(x() > 50, count == 10);
    }
    EXPECT_EQ(x(), 7);
}

TEST_F(TweenTest, SteppedTweensTakeTheirWholeDuration) {
    Ref<Gauge> gauge = a->add<Gauge>();
    Ref<DorvoTweenFillAmount> fill = make<DorvoTweenFillAmount>(2, 0, 0.5f);
    fill->play();
    fill->setPassTime(1);
    frames(35);
    ASSERT_EQ(gauge->values.size(), 32u);
    EXPECT_FLOAT_EQ(gauge->values[2], 0.5f * 31 / 60);
    EXPECT_TRUE(std::ranges::is_sorted(gauge->values));

    gauge->values = {0};
    make<DorvoTweenBarValue>(0.5f, 0, 1)->play();
    frames(20);
    ASSERT_EQ(gauge->values.size(), 16u);
    EXPECT_NEAR(gauge->values[14], 14 / 15.0, 1e-5);
    EXPECT_EQ(heard, "..");
}

TEST_F(TweenTest, AQueueGetsPastChildrenThatTakeNoTimeOrNeverEnd) {
    Ref<Text> text = b->add<Text>();
    b->add<DorvoText>();
    Ref<DorvoTweenQueue> queue = make<DorvoTweenQueue>(0, 0, 0, "!");
    queue->play();
    queue->addChildTween(make<DorvoTweenMove>(0.1f, 0, 1, "a"));
    queue->addChildTween(make<DorvoTweenMove>(0, 1, 2, "b"));
    queue->addChildTween(make<DorvoTweenMove>(0.1f, 2, 3, "c"));
    std::swap(a, b);
    queue->addChildTween(make<DorvoTweenNumber>(1, 5, 5, "never"));
    queue->addChildTween(make<DorvoTweenNumber>(0, 5, 900, "d"));
    queue->play();
    frames(30);
    EXPECT_EQ(heard, "!abcd!");
    EXPECT_EQ(text->text(), "900");
}

TEST_F(TweenTest, AShakeInAShakeEndsAtTheFirstPlace) {
    Vector3 rest = a->transform().position();
    Ref<DorvoTweenShake> shake = a->add<DorvoTweenShake>();
    for (int count : {3, 20}) {
        shake->play(5, 0.5f);
        frames(count);
        EXPECT_EQ(glm::distance(a->transform().position(), rest) > 1e-3f, count == 3);
    }
}

TEST_F(TweenTest, ADestroyedTargetEndsItsOwnTweenOnly) {
    for (std::string kind : {"DorvoTweenScale", "DorvoTweenMove", "DorvoAnimTweenScale", "DorvoAnimTweenShake"}) {
        for (bool inCallback : {false, true}) {
            Ref<SceneObject> doomed = box("doomed", {0, 0, 10, 10});
            give("doomed", doomed);
            run("heard = '' first = make(" + kind + ", doomed, 0.3, '1,1,1', '2,2,2', 'x') first.repeatBool = true " +
                "first:play() make(" + kind + ", b, 0.6, '1,1,1', '2,2,2', 'other'):play()");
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
    frames(8);
    EXPECT_EQ(x(), 10);
    frames(12);
    EXPECT_EQ(x(), 30);
    run("queue:resume()");
    frames(20);
    EXPECT_EQ(x(), 0);
    run("queue:play()");
    frames(20);
    run("queue:play()");
    frames(20);
    EXPECT_EQ(lua("return heard"), "pjacb!pjacb!pjacb!");
}

TEST_F(TweenTest, WrappersStartAtOneOffsetFollowTheirPathsAndType) {
    a->transform().setLocalPosition({5, 0, 0});
    run("local m = make(DorvoAnimTweenMove, a, 0.1, nil, '5,0,0') m.fromAnchor, m.offsetX = true, 20 m:play()");
    EXPECT_EQ(x(), 25);
    frames(5);
    run(R"(local c = make(DorvoAnimTweenBezier2D, a, 0.2)
           c.p0, c.p1, c.p2 = Vector3(0, 0, 0), Vector3(1, 2, 0), Vector3(3, 0, 0)
           c:play())");
    frames(10);
    EXPECT_NEAR(glm::distance(a->transform().position(), Vector3(3, 0, 0)), 0, 1e-3);
    Ref<Text> text = b->add<Text>();
    run(R"(local t = make(DorvoAnimTweenText, b, 1)
           t.textStr, t.richText, t.easeType = '你<b>好吗</b>?', true, Ease.Linear
           t:play())");
    frames(15);
    EXPECT_EQ(text->text(), "你<b>好</b>");
    EXPECT_EQ(lua("return heard"), "..");
}

TEST(EaseTest, EachEaseGoesFromZeroToOneWithoutAJump) {
    for (int number = 0; number <= int(Ease::inOutBounce); ++number)
        for (int i = 0; i < 1000; ++i)
            ASSERT_NEAR(eased(Ease(number), i / 1000.0f), eased(Ease(number), (i + 1) / 1000.0f), 0.05) << number;
    EXPECT_FLOAT_EQ(eased(Ease::outQuad, 0.5f), 0.75f);
    EXPECT_FLOAT_EQ(eased(Ease::inOutCubic, 0.25f), 0.0625f);
}

}  // namespace
}  // namespace dorvo
