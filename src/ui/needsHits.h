#pragma once
#include <string>

#include "core/DorvoEventEnum.h"

namespace dorvo {

/// Whether listening to an event makes a widget's image a target of the pointer.
inline bool needsHits(const std::string& event) {
    using Event = DorvoEventEnum;
    return event == Event::onClickEvent || event == Event::onMouseUpEvent || event == Event::onMouseDownEvent ||
           event == Event::onDragStart || event == Event::onDragDropMove || event == Event::onDragDropRelease;
}

}  // namespace dorvo
