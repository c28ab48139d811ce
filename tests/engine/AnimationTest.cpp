/*
 * Checks animation by advancing the world frame by frame and reading where objects stand. A test
 * sets a fixed clock step, builds tracks and clips in memory, hands them to an Animation or an
 * Animator, and calls World::frame() until the wanted time has passed. AnimatorTest supplies a
 * body with two parts, and ClipEventTest extends it with clips that call an operation at their
 * start and end. The engine's classes are registered first, because tracks and events name
 * components, fields and operations as text.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"
#include "engine/time/Routine.h"

namespace dorvo {
namespace {

TEST(AnimationTest, ACurveRunsSmoothlyThroughItsKeys) {
    Curve curve;
    // A curve made without any keys given rises from 0 at time 0 to 1 at time 1. Outside that span
    // it keeps its end values, and a time that is no number gives 0.
    EXPECT_FLOAT_EQ(curve.at(-1), 0);
    EXPECT_FLOAT_EQ(curve.at(0.5f), 0.5f);
    EXPECT_FLOAT_EQ(curve.at(9), 1);
    EXPECT_FLOAT_EQ(curve.at(NAN), 0);
    EXPECT_THROW(curve.add({NAN, 1, 0, 0}), ArgumentError);

    float never = std::numeric_limits<float>::infinity();
    // The keys come out of order, so the curve has to sort them. The infinite slope leaving the
    // key at 0 turns the stretch into a step: 0.99 still gives 2, and 1 gives 5.
    Curve step({{1, 5, 0, 0}, {0, 2, 0, never}});
    EXPECT_FLOAT_EQ(step.at(0.99f), 2);
    EXPECT_FLOAT_EQ(step.at(1), 5);
    // The result is the index among the sorted keys: 0.5 falls between 0 and 1.
    EXPECT_EQ(step.add({0.5f, 3, 0, 0}), 1);
    EXPECT_FLOAT_EQ(step.at(0.5f), 3);
    EXPECT_FLOAT_EQ(Curve(std::vector<Curve::Key>()).at(1), 0);
}

TEST(AnimationTest, AClipMovesAFieldBelowItsObjectAndEnds) {
    registerEngineClasses();
    Clock::setStep(0.25);
    Ref<SceneObject> panel = SceneObject::make("panel");
    Ref<SceneObject> child = SceneObject::make("child");
    child->transform().setParent(Ref<Transform>(&panel->transform()));

    Ref<AnimationTrack> track = create<AnimationTrack>();
    track->path = "child";
    track->component = "Transform";
    track->field = "localPosition";
    track->from = Vector3(0);
    track->to = Vector3(10, 0, 0);
    Ref<AnimationClip> clip = create<AnimationClip>();
    clip->tracks = {track};
    Ref<Animation> animation = panel->add<Animation>();
    animation->addClip(clip, "open");

    World::frame();
    EXPECT_FALSE(animation->play("close"));
    EXPECT_TRUE(animation->play());
    World::frame();
    World::frame();
    // Two frames of 0.25 are half of the track's one second, so x is half-way from 0 to 10.
    EXPECT_NEAR(child->transform().localPosition().x, 5, 1e-4);
    EXPECT_TRUE(animation->isPlaying("open"));
    // With these it is 1.25 seconds, past the end. The field keeps the clip's last value.
    for (int i = 0; i < 3; ++i) World::frame();
    EXPECT_NEAR(child->transform().localPosition().x, 10, 1e-4);
    EXPECT_FALSE(animation->isPlaying());

    animation->play();
    EXPECT_EQ(child->transform().localPosition().x, 0);  // before any frame shows it
    panel->setActive(false);
    // Time runs on while the panel is hidden: three frames give 0.75 and the fourth reaches 1.
    // Once shown again, the child stands where the clip ended.
    for (int i = 0; i < 3; ++i) World::frame();
    EXPECT_TRUE(animation->isPlaying());
    World::frame();
    EXPECT_FALSE(animation->isPlaying());
    panel->setActive(true);
    World::frame();
    EXPECT_NEAR(child->transform().localPosition().x, 10, 1e-4);
}

/// Clips that hold a part of a body at a place; frames of a tenth of a second.
struct AnimatorTest : ::testing::Test {
    AnimatorTest() {
        registerEngineClasses();
        Clock::setStep(0.1);
        for (const char* name : {"hip", "arm"}) {
            Ref<SceneObject> part = SceneObject::make(name);
            part->transform().setParent(Ref<Transform>(&body->transform()));
            part->transform().setLocalPosition({2, 0, 0});
        }
    }
    static Ref<AnimationClip> hold(const std::string& part, float x) {
        Ref<AnimationTrack> track = create<AnimationTrack>();
        track->path = part, track->component = "Transform", track->field = "localPosition";
        // With both ends alike the part stays at x whatever the time, so the numbers in the tests
        // depend on weights and fades alone.
        track->from = track->to = Vector3(x, 0, 0);
        Ref<AnimationClip> clip = create<AnimationClip>();
        clip->tracks = {track};
        return clip;
    }
    static float x(const Ref<SceneObject>& body, const char* part) {
        return body->transform().find(part)->localPosition().x;
    }
    void frames(int count) {
        while (count-- > 0) World::frame();
    }

    // Both members are made before the constructor's body runs, which hangs the parts below body.
    // The animator has to be declared after body, since it is added to it.
    Ref<SceneObject> body = SceneObject::make("body");
    Ref<Animator> animator = body->add<Animator>();
};

TEST_F(AnimatorTest, WhatAClipDoesNotMoveIsWhereItRests) {
    animator->addState("idle", hold("hip", 5));
    animator->addState("wave", hold("arm", 10), 1);
    // The arm rests at 2 and the clip holds it at 10, so a weight of 0.25 gives 2 + 0.25 * 8 = 4.
    for (auto [weight, arm] : {std::pair(0.25f, 4.0f), {1.0f, 10.0f}, {0.5f, 6.0f}, {0.0f, 2.0f}}) {
        animator->setLayerWeight(1, weight);
        frames(5);
        EXPECT_FLOAT_EQ(x(body, "arm"), arm) << weight;
    }
    body->transform().find("arm")->setLocalPosition({3, 0, 0});  // nothing moves it now
    frames(5);
    EXPECT_EQ(x(body, "arm"), 3);

    animator->addState("wave", hold("arm", 13));
    animator->crossFade("wave", 1, 0);
    // Half-way through the fade the hip, which this clip doesn't move, is between 5 and its rest:
    // (5 + 2) / 2 = 3.5. The arm starts from its new rest: (3 + 13) / 2 = 8.
    for (auto [hip, arm] : {std::pair(3.5f, 8.0f), {2.0f, 13.0f}}) {
        frames(hip > 2 ? 6 : 10);
        EXPECT_NEAR(x(body, "hip"), hip, 1e-3);
        EXPECT_NEAR(x(body, "arm"), arm, 1e-3);
    }
    // The copy is made while the arm is held at 13. That it returns to 3 shows that the resting
    // place was copied too, not just what was showing. Weight 0 keeps out the clip of layer 1,
    // which holds the arm at 10.
    Ref<SceneObject> copy = body->copy();
    copy->get<Animator>()->setLayerWeight(1, 0);
    for (const Ref<SceneObject>& one : {body, copy}) one->get<Animator>()->play("idle");
    frames(2);
    EXPECT_EQ(x(body, "arm"), 3);
    EXPECT_EQ(x(copy, "arm"), 3);
}

TEST_F(AnimatorTest, ACrossFadeThatIsInterruptedGoesOnFromWhatShows) {
    for (const auto& [name, place] : {std::pair("idle", 0.0f), {"run", 10.0f}, {"jump", -10.0f}})
        animator->addState(name, hold("hip", place));
    frames(2);
    float last = 0;
    for (const char* state : {"run", "idle", "run", "jump", "run", "jump"}) {
        animator->crossFade(state, 1);
        for (int i = 0; i < 3; ++i) {
            frames(1);
            // The longest way, from 10 to -10, is 20 in ten frames or 2 a frame. A fade that
            // started from a state's full place instead of the place shown would jump further.
            EXPECT_NEAR(x(body, "hip"), last, 2.1f) << state;
            last = x(body, "hip");
        }
    }
    frames(10);
    EXPECT_EQ(last = x(body, "hip"), -10);
}

/// Hears what clips call.
class Ear : public Component {
public:
    static void describe(ClassOf<Ear>& it) {
        it.extends<Component>();
        // Makes the method callable by the name that an event gives as text.
        it.operation("hear", &Ear::hear);
    }
    void hear(const std::string& what) { heard += what; }

    std::string heard;
};

/// As soon as a clip is over the next begins, before the animation's own step.
Routine playOn(Ref<Animation> animation) {
    for (const char* clip : {"a", "a", "b", "a"}) {
        while (animation->isPlaying()) co_await nextFrame();
        animation->play(clip);
    }
}

struct ClipEventTest : AnimatorTest {
    ClipEventTest() {
        for (const char* name : {"a", "b"}) {
            Ref<AnimationClip> clip = hold("hip", 1);
            // A full run adds the clip's name at 0 and an exclamation mark at 1, the very moment
            // at which the clip ends.
            for (float time : {0.0f, 1.0f}) {
                Ref<AnimationEvent> event = create<AnimationEvent>();
                event->time = time, event->operation = "hear", event->argument = time == 0 ? name : "!";
                clip->events.push_back(event);
            }
            animation->addClip(clip, name);
        }
        frames(1);
    }
    Ref<Ear> ear = body->add<Ear>();
    Ref<Animation> animation = body->add<Animation>();
};

TEST_F(ClipEventTest, NoClipLosesItsLastEventToTheNext) {
    RoutineQueue::start(playOn(animation));
    // Four clips of ten frames each need about 40, so the last one ends in time.
    frames(50);
    EXPECT_EQ(ear->heard, "a!a!b!a!");
}

Routine hideAtTheEnd(Ref<Animation> animation, bool stopsIt) {
    while (animation->isPlaying()) co_await nextFrame();
    if (stopsIt) animation->stop();
    animation->sceneObject().setActive(false);
}

TEST_F(ClipEventTest, WhatIsHiddenAsSoonAsItsClipIsOverHearsNothingWhenItShowsAgain) {
    for (bool stopsIt : {false, true}) {
        ear->heard = "";
        animation->play("a");
        RoutineQueue::start(hideAtTheEnd(animation, stopsIt));
        // The clip is over after about ten frames and the body is hidden for the rest. Its closing
        // event must then be dropped, with or without the stop, and not be kept until the body
        // shows again.
        frames(15);
        body->setActive(true);
        frames(3);
        EXPECT_EQ(ear->heard, "a") << stopsIt;
    }
}

}  // namespace
}  // namespace dorvo
