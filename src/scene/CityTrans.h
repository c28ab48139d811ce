#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace dorvo {

/// A view of the city that a scene keeps ready.
class CityTrans : public Component {
public:
    static void describe(ClassOf<CityTrans>& it);

    std::string target;  // the name of what it looks at
    Vector3 camPos{0};
    Vector3 camRot{0};  // in degrees
};

}  // namespace dorvo
