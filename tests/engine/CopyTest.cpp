/*
 * Puts each registered component that can be made onto a fresh object and checks that a copy of
 * that object has it too.
 */
#include <gtest/gtest.h>

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/EngineClasses.h"
#include "script/FrameworkClasses.h"

namespace dorvo {
namespace {

TEST(CopyTest, EveryComponentCanBeCopied) {
    registerEngineClasses();
    registerFrameworkClasses();
    int copied = 0;
    for (const ClassInfo* info : ClassRegistry::all()) {
        if (!info->make || !info->isA(classOf<Component>())) continue;
        try {
            SceneObject::Assembly assembly;  // nothing wakes up
            Ref<SceneObject> object = SceneObject::make(info->name);
            object->add(*info);
            EXPECT_TRUE(object->copy()->get(*info)) << info->name;
            ++copied;
            // Success leaves through the catch as well, so a component's own error shows there as
            // a message other than "done".
            throw FormatError("done");
        } catch (const Error& error) {
            EXPECT_STREQ(error.what(), "done") << info->name;
        }
    }
    // With an empty registry the loop would check nothing and still pass.
    EXPECT_GT(copied, 20);
}

}  // namespace
}  // namespace dorvo
