#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

class ResTempData;

/// One loaded resource, and the scenes that need it.
class ResLoadBundle : public Object {
public:
    static void describe(ClassOf<ResLoadBundle>& it) { it.extends<Object>(); }

    /// The request's scene needs it.
    void addResRef(const Ref<ResTempData>& request) { log::notBuiltYet("ResLoadBundle::addResRef"); }
};

}  // namespace dorvo
