#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// The one canvas under which the whole user interface lives.
class DorvoUIRoot : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoUIRoot>& it) { it.extends<DorvoBehaviour>(); }
};

}  // namespace dorvo
