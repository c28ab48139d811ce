/*
 * Describes the record that all events share; `Use` during `updateSelected` keeps that frame's
 * keys from becoming moves or a submit.
 */
#include "engine/ui/events/BaseEventData.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void BaseEventData::describe(ClassOf<BaseEventData>& it) {
    it.extends<Object>();
    it.constructor<>();
    it.property("used", &BaseEventData::used);
    it.operation("Use", +[](BaseEventData& self) { self.used = true; });
}
DORVO_CLASS(BaseEventData);

}  // namespace dorvo
