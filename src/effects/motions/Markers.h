#pragma once
#include <vector>

#include "core/DorvoBehaviour.h"
#include "engine/scene/Component.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

class Sprite;

// Components that only mark their object, for templates and scripts to find.

/// A motion that is made of bones.
class DorvoMotion_bone : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoMotion_bone>& it);
};

/// An effect in 3D that is shown inside the UI.
class Dorvo3DEffectInUIComp : public DorvoComponent {
public:
    static void describe(ClassOf<Dorvo3DEffectInUIComp>& it);
};

/// A motion in 3D.
class Dorvo3DMotion : public DorvoBehaviour {
public:
    static void describe(ClassOf<Dorvo3DMotion>& it);
};

/// The sprites of a motion, as its template lists them.
class DorvoSpriteAnimationConfig : public Component {
public:
    static void describe(ClassOf<DorvoSpriteAnimationConfig>& it);

    std::vector<Ref<Sprite>> sprites;
};

}  // namespace dorvo
