#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// A growable buffer with the field readers and writers of the messages.
class ByteArray : public Object {
public:
    static void describe(ClassOf<ByteArray>& it) { it.extends<Object>(); }
};

}  // namespace dorvo
