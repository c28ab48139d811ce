/*
 * Gives scripts the names of an operation that does nothing and of three variables; the list
 * initComps gets no name here.
 */
#include "app/DorvoCompInit.h"

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void DorvoCompInit::describe(ClassOf<DorvoCompInit>& it) {
    it.function("initComp", &DorvoCompInit::initComp);
    it.variable("comps", &DorvoCompInit::comps);
    it.variable("init_index", &DorvoCompInit::init_index);
    it.variable("tmp_index", &DorvoCompInit::tmp_index);
}
DORVO_CLASS(DorvoCompInit);

}  // namespace dorvo
