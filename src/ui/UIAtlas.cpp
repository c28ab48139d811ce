/*
 * Adds UIAtlas to the described classes as a kind of Component.
 */
#include "ui/UIAtlas.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(UIAtlas);

}  // namespace dorvo
