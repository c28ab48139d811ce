#pragma once
#include "launch/LaunchStage.h"

namespace dorvo {

/// Fills an empty cache with the configuration and the script archive that the app ships, and hands back to
/// `Loading3`. Each file takes its place whole, and the archive comes last: a start that finds both can trust them.
class Loading2 : public LaunchStage {
public:
    static void describe(ClassOf<Loading2>& it);
    Loading2() : LaunchStage("Loading2") {}

    void writeApkVersionToCache();

private:
    void unziplua(const std::string& configuration);
    void onLoaderComplete3();
    void cacheLuaZipError(const std::exception& error);
    bool quitGame(const Value&);
};

}  // namespace dorvo
