#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Base of scene behaviours that the scripts drive.
class DorvoBaseLua : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoBaseLua>& it) { it.extends<DorvoBehaviour>(); }
};

}  // namespace dorvo
