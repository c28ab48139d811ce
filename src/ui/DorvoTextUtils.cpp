/*
 * Looks for a 16-bit unit from 0x4E00 to 0x9FA5, both included; empty text has none.
 */
#include "ui/DorvoTextUtils.h"

#include <algorithm>

#include "engine/object/Text.h"

namespace dorvo {

bool DorvoTextUtils::haveChinaChar(const std::string& text) {
    return std::ranges::any_of(text::toUnits(text), [](char16_t unit) { return unit >= 0x4E00 && unit <= 0x9FA5; });
}

}  // namespace dorvo
