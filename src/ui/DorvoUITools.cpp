#include "ui/DorvoUITools.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void DorvoUITools::addChild(const Ref<SceneObject>& child, const Ref<Transform>& parent, bool inited) {
    Transform& transform = child->transform();
    transform.setParent(parent);
    if (!inited) return;
    transform.setLocalPosition(Vector3(0));
    transform.setLocalScale(Vector3(1));
    transform.setLocalRotation({1, 0, 0, 0});
}

void DorvoUITools::describe(ClassOf<DorvoUITools>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("addChild", &DorvoUITools::addChild);
    it.function("addChild", +[](Ref<SceneObject> child, SceneObject& parent, bool inited) {
        DorvoUITools::addChild(child, Ref<Transform>(&parent.transform()), inited);
    });
    it.function("findChild", &DorvoUITools::findChild);
    it.function("BringForward", &DorvoUITools::BringForward);
    it.function("GetSceneObjectPath", &DorvoUITools::GetSceneObjectPath);
}
DORVO_CLASS(DorvoUITools);

}  // namespace dorvo
