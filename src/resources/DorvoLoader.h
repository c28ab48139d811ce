#pragma once
#include "core/DorvoDyBehaviour.h"

namespace dorvo {

/// Loads one resource.
class DorvoLoader : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoLoader>& it) { it.extends<DorvoDyBehaviour>(); }

    static inline std::int32_t loadTimeout = 10;  // seconds of silence after which a web request fails
};

}  // namespace dorvo
