/*
 * Makes the marker components known to the class system. They add no behaviour to their bases;
 * each describe names the base, and only the sprite list has data of its own.
 */
#include "effects/motions/Markers.h"

#include "engine/drawing/Sprite.h"

namespace dorvo {

void DorvoMotion_bone::describe(ClassOf<DorvoMotion_bone>& it) { it.extends<DorvoComponent>(); }
DORVO_CLASS(DorvoMotion_bone);

void Dorvo3DEffectInUIComp::describe(ClassOf<Dorvo3DEffectInUIComp>& it) { it.extends<DorvoComponent>(); }
DORVO_CLASS(Dorvo3DEffectInUIComp);

void Dorvo3DMotion::describe(ClassOf<Dorvo3DMotion>& it) { it.extends<DorvoBehaviour>(); }
DORVO_CLASS(Dorvo3DMotion);

void DorvoSpriteAnimationConfig::describe(ClassOf<DorvoSpriteAnimationConfig>& it) {
    it.extends<Component>();
    // The one piece of data here, registered so that it can be reached by name.
    it.field("sprites", &DorvoSpriteAnimationConfig::sprites);
}
DORVO_CLASS(DorvoSpriteAnimationConfig);

}  // namespace dorvo
