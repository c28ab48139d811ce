#pragma once
#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class ByteArray;
class DorvoSocketReceiveDataProxy;

/// Base of the objects whose operations parse messages. A parser is described under the name of its message.
class ServerCodeProxy : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<ServerCodeProxy>& it);

    /// A record over the payload, with the head read.
    static Ref<DorvoSocketReceiveDataProxy> createSocketReceiveDataProxy(ByteArray& buffer);
    /// Whether an answer with this code has texts in the place of its body.
    static bool checkIsError(std::int32_t errorCode) { return errorCode > 100; }
    /// Reads those texts, until the record has a thousand items.
    static void parserError(DorvoSocketReceiveDataProxy& record);
};

}  // namespace dorvo
