#include "engine/animation/Animation.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

TEST(AnimationTest, ACurveRunsSmoothlyThroughItsKeys) {
    Curve curve;
    EXPECT_FLOAT_EQ(curve.at(-1), 0);
    EXPECT_FLOAT_EQ(curve.at(0.5f), 0.5f);
    EXPECT_FLOAT_EQ(curve.at(9), 1);
    EXPECT_FLOAT_EQ(curve.at(NAN), 0);
    EXPECT_THROW(curve.add({NAN, 1, 0, 0}), ArgumentError);

    float never = std::numeric_limits<float>::infinity();
    Curve step({{1, 5, 0, 0}, {0, 2, 0, never}});
    EXPECT_FLOAT_EQ(step.at(0.99f), 2);
    EXPECT_FLOAT_EQ(step.at(1), 5);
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
    EXPECT_NEAR(child->transform().localPosition().x, 5, 1e-4);
    EXPECT_TRUE(animation->isPlaying("open"));
    for (int i = 0; i < 3; ++i) World::frame();
    EXPECT_NEAR(child->transform().localPosition().x, 10, 1e-4);
    EXPECT_FALSE(animation->isPlaying());

    animation->play();
    EXPECT_EQ(child->transform().localPosition().x, 0);  // before any frame shows it
    panel->setActive(false);
    for (int i = 0; i < 3; ++i) World::frame();
    EXPECT_TRUE(animation->isPlaying());
    World::frame();
    EXPECT_FALSE(animation->isPlaying());
    panel->setActive(true);
    World::frame();
    EXPECT_NEAR(child->transform().localPosition().x, 10, 1e-4);
}

}  // namespace
}  // namespace dorvo
