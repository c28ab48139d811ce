#pragma once
#include <algorithm>

#include "engine/object/Error.h"
#include "engine/panels/Panels.h"

namespace dorvo::testing {

/// The middle of the control with this text, among the panels of the last frame. Fails when there is none.
inline Vector2 panelControl(const std::string& text) {
    auto found = std::ranges::find(Panels::pieces(), text, &Panels::Piece::text);
    if (found == Panels::pieces().end()) throw Error("no panel shows " + text);
    return found->box.center();
}

}  // namespace dorvo::testing
