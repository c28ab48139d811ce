#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// The codes of the keep-alive messages.
class ServerInterface : public Object {
public:
    static void describe(ClassOf<ServerInterface>& it) { it.extends<Object>(); }
};

}  // namespace dorvo
