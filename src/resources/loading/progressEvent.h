#pragma once
#include "core/DorvoEvent.h"
#include "core/DorvoEventEnum.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// "onProgressEvent" with the share, from 0 to 1, and its whole percents as a text.
inline Ref<DorvoEvent> progressEvent(float share) {
    const int percents = static_cast<int>(share * 100 + 0.001f);  // 0.53 is a little less than that
    return create<DorvoEvent>(DorvoEventEnum::onProgressEvent, share, std::to_string(percents) + "%");
}

}  // namespace dorvo
