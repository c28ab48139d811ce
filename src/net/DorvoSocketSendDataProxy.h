#pragma once
#include <atomic>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// A message on its way to the server.
class DorvoSocketSendDataProxy : public Object {
public:
    static void describe(ClassOf<DorvoSocketSendDataProxy>& it) { it.extends<Object>(); }

    static inline std::atomic<bool> logEnabled = true;  // follows the debug-log switch
};

}  // namespace dorvo
