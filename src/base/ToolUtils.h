#pragma once
#include <string>
#include <string_view>

#include "engine/object/Object.h"

namespace dorvo {

/// Where the program runs, and whether it is a release build.
class ToolUtils : public Object {
public:
    static void describe(ClassOf<ToolUtils>& it);

    static bool isAndroid();
    static bool isIphone();
    static bool isPhone();
    static bool isIpad() { return false; }
    /// The Windows player or the Windows editor.
    static bool isWinPlayer();
    static bool isWindowEditor();
    static bool isMacEditor();
    static bool isEditor();
    /// An editor. A player on the desktop isn't one.
    static bool isPC();
    /// A player on any platform, or a desktop build that plays a phone.
    static bool isRelease();
    static bool isRelease3();
    /// Off until `c_isRelease2` is on; then false while developers look at the profiler.
    static bool isRelease2();

    /// Opens an address in the system's browser.
    static void openURL(const std::string& url);
    static std::string base64Encode(const std::string& text);
    /// The folder that holds the data folder.
    static std::string GetProjectName();

    static inline bool c_isRelease2 = false;
};

}  // namespace dorvo
