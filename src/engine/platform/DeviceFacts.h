#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

/// What is known of the device. It plays the one that `Platform` names; a file may say otherwise (see `NativeSide`).
///
/// The facts, by name: "operatingSystem", "processorType", "processorCount", "systemMemorySize" in megabytes,
/// "systemLanguage", "deviceName", "npotSupport", "deviceModel", "graphicsMemorySize", "graphicsDeviceName",
/// "graphicsShaderLevel", "graphicsDeviceVendor", "graphicsDeviceType", "graphicsDeviceID", "graphicsDeviceVersion",
/// "deviceUniqueIdentifier", "deviceType", "displayWidth", "displayHeight", "network", "applicationId",
/// "applicationVersion".
class DeviceFacts : public Object {
public:
    static void describe(ClassOf<DeviceFacts>& it);

    /// Fails when there is no such fact.
    static const std::string& get(std::string_view name);
    static void set(std::string_view name, const std::string& value);
    /// What holds unless it has been set.
    static void assume(std::string_view name, const std::string& value);

    /// How the device reaches the internet. The fact "network" says "none", "carrier" or "local".
    enum class Network { none = 0, carrier = 1, local = 2 };
    static Network network();
    /// The addresses that the device's own host name leads to, in the order of the answer; those of version 4 have
    /// dots.
    static std::vector<std::string> addresses();
};

}  // namespace dorvo
