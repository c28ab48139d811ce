#pragma once
#include "engine/object/Object.h"

namespace dorvo {

/// Base of the data records that scripts and the framework share.
class DisposeData : public Object {
public:
    static void describe(ClassOf<DisposeData>& it);
    virtual void Dispose() {}
};

}  // namespace dorvo
