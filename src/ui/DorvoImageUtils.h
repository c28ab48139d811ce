#pragma once
#include <string>

#include "engine/object/Math.h"

namespace dorvo {

/// Colours as RRGGBB.
class DorvoImageUtils {
public:
    static std::string ColorToHex(Color32 color);
    /// Opaque. A text that doesn't begin with six hexadecimal digits is an error.
    static Color HexToColor(const std::string& text);
};

}  // namespace dorvo
