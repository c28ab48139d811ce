#pragma once
#include "core/DorvoDyBehaviour.h"

namespace dorvo {

/// Base of the framework's managers.
class DorvoManaBase : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoManaBase>& it) { it.extends<DorvoDyBehaviour>(); }
};

}  // namespace dorvo
