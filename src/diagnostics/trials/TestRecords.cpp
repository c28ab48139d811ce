#include "diagnostics/trials/TestRecords.h"

#include "engine/log/Log.h"

namespace dorvo {

void AnimationEditor::describe(ClassOf<AnimationEditor>& it) {
    it.extends<Component>();
    it.field("clip", &AnimationEditor::clip);
}

void TestEnum::describe(ClassOf<TestEnum>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("Test", &TestEnum::Test);
}

void test1::test222(const Ref<Transform>&) { log::information("2222"); }

void test1::describe(ClassOf<test1>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("test222", &test1::test222);
}

DORVO_CLASS(testAltas);
DORVO_CLASS(AnimationEditor);
DORVO_CLASS(TestEnum);
DORVO_CLASS(test1);

}  // namespace dorvo
