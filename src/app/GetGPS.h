#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Where a scene would ask the device for its place. There is no provider: the scripts keep the place themselves.
class GetGPS : public Component {
public:
    static void describe(ClassOf<GetGPS>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
