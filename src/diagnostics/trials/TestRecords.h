#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class AnimationClip;

// What developers' scenes and scripts name, with next to no behaviour of its own.

/// Marks an object that shows an atlas.
class testAltas : public Component {
public:
    static void describe(ClassOf<testAltas>& it) { it.extends<Component>(); }
};

/// Keeps the clip that an artist works on.
class AnimationEditor : public Component {
public:
    static void describe(ClassOf<AnimationEditor>& it);
    Ref<AnimationClip> clip;
};

/// For trying whether an enumeration gets across from a script.
class TestEnum : public Object {
public:
    static void describe(ClassOf<TestEnum>& it);
    void Test(std::int32_t space) {}
};

/// The same for an object.
class test1 : public Object {
public:
    static void describe(ClassOf<test1>& it);
    void test222(const Ref<Transform>&);
};

/// An object whose widgets are due to be set up, and the frame for it.
struct compData {
    Ref<SceneObject> comp;
    std::int32_t frame = 0;
};

}  // namespace dorvo
