#pragma once
#include <optional>
#include <string_view>

#include "engine/object/Math.h"

namespace dorvo {

/// What a colour tag of a rich text names: "#RRGGBB", "#RRGGBBAA" or a word such as "red". None for anything else.
std::optional<Color32> tagColor(std::u16string_view text);

}  // namespace dorvo
