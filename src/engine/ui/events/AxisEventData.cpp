/*
 * Describes the record of a move, which can be made without arguments and gives its step as
 * `moveVector`.
 */
#include "engine/ui/events/AxisEventData.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void AxisEventData::describe(ClassOf<AxisEventData>& it) {
    it.extends<BaseEventData>();
    it.constructor<>();
    it.property("moveVector", &AxisEventData::vector);
}
DORVO_CLASS(AxisEventData);

}  // namespace dorvo
