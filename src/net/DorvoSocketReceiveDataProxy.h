#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// A message that came in.
class DorvoSocketReceiveDataProxy : public Object {
public:
    static void describe(ClassOf<DorvoSocketReceiveDataProxy>& it) { it.extends<Object>(); }
};

}  // namespace dorvo
