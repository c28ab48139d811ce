/*
 * Describes DisposeData as a constructible class whose Dispose operation does nothing by default.
 */
#include "core/DisposeData.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void DisposeData::describe(ClassOf<DisposeData>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("Dispose", &DisposeData::Dispose);
}
DORVO_CLASS(DisposeData);

}  // namespace dorvo
