/*
 * Runs a callback from a task once an operation is done, without waiting if it already is.
 */
#include "resources/loading/startAfter.h"

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

// Takes copies, because the routine can outlive the call that made it.
Routine after(Ref<PendingOperation> operation, Callback<void()> then) {
    if (!operation->isDone()) {
        Wait wait = until(operation);
        co_await wait;
    }
    then();
}

}  // namespace

Ref<Task> startAfter(const Ref<PendingOperation>& operation, const Callback<void()>& then) {
    return create<Task>(after(operation, then), true);
}

}  // namespace dorvo
