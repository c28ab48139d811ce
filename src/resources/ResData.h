#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// A loaded resource.
class ResData : public Object {
public:
    static void describe(ClassOf<ResData>& it) { it.extends<Object>(); }

    Ref<Object> getAsset() {
        log::notBuiltYet("ResData::getAsset");
        return nullptr;
    }
    Ref<Object> loaded;
};

}  // namespace dorvo
