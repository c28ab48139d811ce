#pragma once
#include "core/DorvoDyBehaviour.h"

namespace dorvo {

/// Loads what a request names and makes an object of it.
class DorvoAssetLoader : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoAssetLoader>& it) { it.extends<DorvoDyBehaviour>(); }
};

}  // namespace dorvo
