#pragma once
#include <cstdint>

namespace dorvo {

/// Where the program runs, or plays to run: a setting, Windows player by default. The numbers are what scripts see.
class Platform {
public:
    enum class Kind : std::int32_t { macEditor = 0, windowsPlayer = 2, windowsEditor = 7, iphone = 8, android = 11 };

    static inline Kind current = Kind::windowsPlayer;

    static bool isAndroid() { return current == Kind::android; }
    static bool isIphone() { return current == Kind::iphone; }
    static bool isPhone() { return isAndroid() || isIphone(); }
    static bool isWindowsPlayer() { return current == Kind::windowsPlayer; }
    static bool isWindowsEditor() { return current == Kind::windowsEditor; }
    static bool isMacEditor() { return current == Kind::macEditor; }
    static bool isEditor() { return isWindowsEditor() || isMacEditor(); }
};

}  // namespace dorvo
