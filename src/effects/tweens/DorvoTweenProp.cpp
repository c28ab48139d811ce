/*
 * Registers the tween; its ends come from the `TweenTransform`, not from `fromPos` and `toPos`.
 */
#include "effects/tweens/DorvoTweenProp.h"

namespace dorvo {

void DorvoTweenProp::describe(ClassOf<DorvoTweenProp>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
}
DORVO_CLASS(DorvoTweenProp);

}  // namespace dorvo
