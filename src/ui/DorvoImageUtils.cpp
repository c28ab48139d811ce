/*
 * Turns colours into hexadecimal text and back, leaving the digits to GuiTools and checking them
 * beforehand.
 */
#include "ui/DorvoImageUtils.h"

#include <algorithm>

#include "engine/object/Text.h"
#include "ui/GuiTools.h"

namespace dorvo {

std::string DorvoImageUtils::ColorToHex(Color32 color) { return GuiTools::EncodeColor24(color); }

Color DorvoImageUtils::HexToColor(const std::string& text) {
    std::u16string digits = text::toUnits(text).substr(0, 6);
    // "FF8800CC" is cut to "FF8800" and passes; "FF88" has only four digits and throws.
    if (std::ranges::count_if(digits, GuiTools::IsHex) < 6) throw FormatError("\"" + text + "\" is no colour");
    return GuiTools::ParseColor24(digits, 0);
}

}  // namespace dorvo
