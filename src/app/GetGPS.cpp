/*
 * Enters GetGPS in the class system, with nothing beyond its base.
 */
#include "app/GetGPS.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(GetGPS);

}  // namespace dorvo
