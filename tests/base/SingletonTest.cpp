#include <gtest/gtest.h>

#include "base/Singleton.h"
#include "core/Delay.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

class Speaker : public Singleton<Speaker> {
public:
    static void describe(ClassOf<Speaker>& it) { it.extends<Component>(); }
};

TEST(SingletonTest, ASecondOneDestroysItself) {
    log::setPrinting(false);
    EXPECT_FALSE(Speaker::Instance());
    Ref<Speaker> first = SceneObject::make("a")->add<Speaker>(), second = SceneObject::make("b")->add<Speaker>();
    World::frame();
    EXPECT_EQ(Speaker::Instance(), first);
    EXPECT_FALSE(second);
    first->destroy();
    World::frame();
    EXPECT_FALSE(Speaker::Instance());
    Ref<Speaker> third = SceneObject::make("c")->add<Speaker>();
    EXPECT_EQ(Speaker::Instance(), third);

    for (bool withItsObject : {false, true}) {  // replaced within one frame
        if (withItsObject)
            Speaker::Instance()->sceneObject().destroy();
        else
            Speaker::Instance()->destroy();
        Ref<Speaker> next = SceneObject::make("next")->add<Speaker>();
        World::frame();
        EXPECT_TRUE(next);
        EXPECT_EQ(Speaker::Instance(), next);
    }
}

TEST(DelayTest, ShowsItsObjectLater) {
    Clock::setStep(0.25);
    Ref<SceneObject> object;
    {
        SceneObject::Assembly template_;  // its field is set before it is created
        object = SceneObject::make("late");
        object->add<Delay>()->delayTime = 0.5f;
    }
    EXPECT_FALSE(object->isActive());
    World::frame();
    EXPECT_FALSE(object->isActive());
    World::frame();
    EXPECT_TRUE(object->isActive());
}

}  // namespace
}  // namespace dorvo
