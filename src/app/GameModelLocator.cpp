/*
 * Builds the message layer's helpers on first request and hands out the same ones afterwards. The
 * two list getters return copies of their lists, yet the entries still refer to the shared
 * objects.
 */
#include "app/GameModelLocator.h"

#include "net/routing/GameServerCode.h"
#include "net/routing/ReceiveSocketDataMediator.h"
#include "net/routing/ServerInterface.h"

namespace dorvo {

constinit Ref<GameModelLocator> GameModelLocator::instance_;

const Ref<GameModelLocator>& GameModelLocator::Instance() {
    if (!instance_) instance_ = create<GameModelLocator>();
    return instance_;
}

std::vector<Ref<Object>> GameModelLocator::getServerCode() {
    if (serverCode_.empty()) serverCode_.push_back(create<ServerInterface>());
    return serverCode_;
}

std::vector<Ref<Object>> GameModelLocator::getParserServerCode() {
    if (parserServerCode_.empty()) parserServerCode_.push_back(create<GameServerCode>());
    return parserServerCode_;
}

Ref<DorvoCommand> GameModelLocator::getReceiveSocketDataCommand() {
    if (!mediator_) mediator_ = create<ReceiveSocketDataMediator>();
    return mediator_;
}

// Drops the helpers but leaves the shared instance in place, so the next call to a getter finds
// its member empty and builds a fresh helper.
void GameModelLocator::releaseHeld() {
    serverCode_.clear();
    parserServerCode_.clear();
    mediator_ = nullptr;
}

void GameModelLocator::describe(ClassOf<GameModelLocator>& it) {
    it.extends<DorvoModelLocator>();
    it.variable("instance", &instance_);
}
DORVO_CLASS(GameModelLocator);

}  // namespace dorvo
