#pragma once
#include "resources/ResLoadBundle.h"

namespace dorvo {

/// The loaded resources, by what they are called.
class ResLoadScene : public Object {
public:
    static void describe(ClassOf<ResLoadScene>& it) { it.extends<Object>(); }

    /// None for no request, and for a resource that isn't there.
    static Ref<ResLoadBundle> getResLoad(const Ref<ResTempData>& request) {
        log::notBuiltYet("ResLoadScene::getResLoad");
        return nullptr;
    }
};

}  // namespace dorvo
