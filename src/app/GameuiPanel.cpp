#include "app/GameuiPanel.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(GameuiPanel);

}  // namespace dorvo
