/*
 * Describes the keep-alive ids as class constants, which is where
 * `ServerCodeCollection::initServerInterface` looks for ids and their names.
 */
#include "net/routing/ServerInterface.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void ServerInterface::describe(ClassOf<ServerInterface>& it) {
    it.extends<Object>();
    it.constant("keeyConnectMsg", keeyConnectMsg);
    it.constant("chat_keeyConnectMsg", chat_keeyConnectMsg);
}
DORVO_CLASS(ServerInterface);

}  // namespace dorvo
