#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class DorvoAnimTweenBase;
class SceneObject;

/// For developers: a button for each of the tween objects, which plays it on `target` from where that stood at the
/// start. Scenes may also call it "TestAnimTweenb".
class TestAnimTween : public Component {
public:
    static void describe(ClassOf<TestAnimTween>& it);

    void onStart() override;
    void onUpdate() override;
    void onDestroyed() override { putBack(); }

    Ref<SceneObject> target;
    Ref<SceneObject> label;  ///< has the text that is typed

private:
    void putBack();

    Vector3 rest_{0};
    Ref<DorvoAnimTweenBase> playing_;
};

}  // namespace dorvo
