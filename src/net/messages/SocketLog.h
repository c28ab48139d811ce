#pragma once
#include "core/threads/RequestMessageQueue.h"

namespace dorvo {

class ByteArray;

/// A message as bytes, and as a line for the log. Of an outgoing one, `data` is the payload without compression.
class SocketLog : public RequestMessage {
public:
    static void describe(ClassOf<SocketLog>& it);

    Ref<ByteArray> bytea;
    std::string log;
};

}  // namespace dorvo
