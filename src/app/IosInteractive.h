#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// The counterpart of `AndroidInteractive`: on an iPhone there is nobody to ask.
class IosInteractive : public Component {
public:
    static void describe(ClassOf<IosInteractive>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
