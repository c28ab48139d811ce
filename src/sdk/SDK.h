#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace dorvo {

/// The game's side of the publisher's native SDK: device facts, and what the device keeps for the game.
class SDK : public Component {
public:
    static void describe(ClassOf<SDK>& it);

    /// The app's version as the device knows it, three numbers with dots; empty while it doesn't say.
    std::string GetVersion();
    std::string GetCrashReportID();
    /// What the device keeps about the player between installs.
    std::string getGameInfo();
    void saveGameInfo(const std::string& info);
    std::string GetValueByKeyChain(const std::string& key);
    void SaveValueByKeyChain(const std::string& key, const std::string& value);
};

}  // namespace dorvo
