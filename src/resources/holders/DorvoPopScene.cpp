/*
 * Registers a marker component that only extends its base class.
 */
#include "resources/holders/DorvoPopScene.h"

namespace dorvo {

void DorvoPopScene::describe(ClassOf<DorvoPopScene>& it) { it.extends<DorvoBehaviour>(); }
DORVO_CLASS(DorvoPopScene);

}  // namespace dorvo
