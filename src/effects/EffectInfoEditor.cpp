#include "effects/EffectInfoEditor.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(EffectInfoEditor);

}  // namespace dorvo
