/*
 * Registers a component that adds no behaviour of its own.
 */
#include "app/GameMediator.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(GameMediator);

}  // namespace dorvo
