/*
 * Runs LoadSequence with a DorvoLoader, whose giving up counts as a failed entry.
 */
#include "resources/queues/DorvoLoadQueue.h"

#include "core/DorvoEventEnum.h"
#include "resources/DorvoLoader.h"

namespace dorvo {

void DorvoLoadQueue::load(Entries entries) {
    DorvoDebug::loadLog("startloadQueue:", entries.size());
    if (entries.empty()) return dispatchEvent(DorvoEventEnum::onAllCompleteEvent);
    // Has to come before the list is taken over, since unload() empties url_a.
    unload();
    url_a = std::move(entries);
    load();
}

void DorvoLoadQueue::unload() {
    // The base class stops only the overtime timer; this stops the pause as well.
    clearTimers();
    loadIndex = 0;
    LoadSequence::unload();
}

std::string DorvoLoadQueue::getLoadError() const { return loader_ ? as<DorvoLoader>(loader_)->getError() : ""; }

Ref<ResLoader> DorvoLoadQueue::makeLoader() {
    Ref<DorvoLoader> loader = create<DorvoLoader>();
    loader->onGiveUp = {this, &DorvoLoadQueue::fail};
    return loader;
}

void DorvoLoadQueue::describe(ClassOf<DorvoLoadQueue>& it) { it.extends<LoadSequence>(); }
DORVO_CLASS(DorvoLoadQueue);

}  // namespace dorvo
