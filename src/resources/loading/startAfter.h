#pragma once
#include "core/Task.h"
#include "engine/object/Callback.h"

namespace dorvo {

/// A running task that calls `then` when the operation is done, and in the next frame at the earliest.
Ref<Task> startAfter(const Ref<PendingOperation>& operation, const Callback<void()>& then);

}  // namespace dorvo
