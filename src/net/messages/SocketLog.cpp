/*
 * Describes a message's bytes, log line and payload to the class system; `data` is inherited.
 */
#include "net/messages/SocketLog.h"

namespace dorvo {

void SocketLog::describe(ClassOf<SocketLog>& it) {
    it.extends<RequestMessage>();
    it.property("bytea", &SocketLog::bytea);
    it.property("log", &SocketLog::log);
    it.property("data", &SocketLog::data);
}
DORVO_CLASS(SocketLog);

}  // namespace dorvo
