#pragma once
#include <string>

namespace dorvo::Tolvane {

/// The one channel to the publisher's SDK on the device: commands as JSON texts, and values by key. Where the device
/// has none, every value is empty and no command is answered.
class SDKProxyManager {
public:
    /// Once, before the first scene.
    static void Initialize();
    static void Send(const std::string& command);
    static std::string Get(const std::string& key, const std::string& argument = {});
    static void Set(const std::string& key, const std::string& value);

private:
    static bool initialized_, available_;
};

}  // namespace dorvo::Tolvane
