#include "diagnostics/trials/TestButtons.h"

#include "engine/panels/Panel.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void TestButtons::onUpdate() {
    Panel panel({position.x, position.y, 190, 0});
    for (const std::string& operation : std::vector(operations))
        if (panel.button(operation)) sceneObject().send(operation);
}

void TestButtons::describe(ClassOf<TestButtons>& it) {
    it.extends<Component>();
    it.field("operations", &TestButtons::operations);
    it.field("position", &TestButtons::position);
}
DORVO_CLASS(TestButtons);

}  // namespace dorvo
