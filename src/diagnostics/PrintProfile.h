#pragma once
#include <string>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// Dumps the counters of the running game, and those of its scripts. Their functions answer one text, in which "@"
/// separates the lines; one that is missing leaves its section empty.
class PrintProfile {
public:
    PrintProfile() = delete;
    static void describe(ClassOf<PrintProfile>& it);

    /// The short dump.
    static std::string getInfos();
    /// Hands it to "DorvoLuaHooks.showProfiler".
    static void profile();
    /// Writes the full dump; in an editor F9 does it too. The Windows player then opens the data folder.
    static void gameInfo();

    /// On devices each dump replaces this file. Empty: "gameInfo.txt" in the data folder.
    static inline std::string file;
    /// In the editors each is a new file in this folder, with the time in its name. Empty: the data folder.
    static inline std::string folder;
};

}  // namespace dorvo
