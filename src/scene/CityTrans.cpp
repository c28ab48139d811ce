/*
 * Registers the component and its three fields, each under the name of its member.
 */
#include "scene/CityTrans.h"

namespace dorvo {

void CityTrans::describe(ClassOf<CityTrans>& it) {
    it.extends<Component>();
    it.field("target", &CityTrans::target);
    it.field("camPos", &CityTrans::camPos);
    it.field("camRot", &CityTrans::camRot);
}
DORVO_CLASS(CityTrans);

}  // namespace dorvo
