/*
 * Fills a new Dictionary at each conversion, even for an empty hit, so a miss is told by its
 * transform, not by a missing record.
 */
#include "engine/physics/RaycastHit.h"

#include "engine/object/Collections.h"

namespace dorvo {

RaycastHit::operator Value() const {
    Ref<Dictionary> record = create<Dictionary>();
    record->set("transform", transform);
    record->set("collider", collider);
    record->set("point", point);
    record->set("normal", normal);
    record->set("distance", distance);
    return record;
}

}  // namespace dorvo
