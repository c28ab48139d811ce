#include "engine/platform/DeviceFacts.h"

#include <openssl/evp.h>
#include <unistd.h>

#include <fstream>
#include <map>
#include <set>

#include "engine/net/Address.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Platform.h"

namespace dorvo {
namespace {

std::string hostName() {
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    return name;
}

/// The same on every run on this machine, and of no use to anybody else: the machine's own id stays secret.
std::string uniqueId() {
    std::string machine;
    std::ifstream("/etc/machine-id") >> machine;
    std::string text = "dorvo " + (machine.empty() ? hostName() : machine);
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(text.data(), text.size(), digest, &length, EVP_sha256(), nullptr);
    std::string id;
    for (int i = 0; i < 16; ++i) {
        static constexpr char digits[] = "0123456789abcdef";
        id += {digits[digest[i] >> 4], digits[digest[i] & 15]};
    }
    return id;
}

std::map<std::string, std::string, std::less<>>& facts() {
    static std::map<std::string, std::string, std::less<>> all = [] {
        // clang-format off
        std::map<std::string, std::string, std::less<>> known{
            {"operatingSystem", "Windows 10"}, {"processorType", "x86-64"}, {"processorCount", "8"},
            {"systemMemorySize", "8192"}, {"deviceName", hostName()}, {"npotSupport", "Full"}, {"deviceModel", "PC"},
            {"graphicsMemorySize", "1024"}, {"graphicsDeviceName", "dorvo"}, {"graphicsShaderLevel", "30"},
            {"graphicsDeviceVendor", "dorvo"}, {"graphicsDeviceType", "Software"}, {"graphicsDeviceID", "0"},
            {"graphicsDeviceVersion", "1"}, {"systemLanguage", "English"},
            {"deviceUniqueIdentifier", uniqueId()}, {"deviceType", "Desktop"}, {"displayWidth", "1920"},
            {"displayHeight", "1080"}, {"network", "local"}, {"applicationId", "com.dorvo.game"},
            {"applicationVersion", "1.0.0"}};
        // clang-format on
        if (Platform::isMacEditor()) known["operatingSystem"] = "macOS 13";
        if (Platform::isPhone()) {
            known["operatingSystem"] = Platform::isAndroid() ? "Android 13" : "iOS 16";
            known["processorType"] = "ARM64";
            known["deviceModel"] = Platform::isAndroid() ? "Android phone" : "iPhone";
            known["deviceType"] = "Handheld";
            known["displayWidth"] = "1080";
            known["displayHeight"] = "1920";
        }
        return known;
    }();
    return all;
}

/// Those that were set.
std::set<std::string, std::less<>>& settled() {
    static std::set<std::string, std::less<>> names;
    return names;
}

std::string& factNamed(std::string_view name) {
    auto found = facts().find(name);
    if (found == facts().end()) throw ArgumentError("there is no device fact '" + std::string(name) + "'");
    return found->second;
}

}  // namespace

const std::string& DeviceFacts::get(std::string_view name) { return factNamed(name); }
void DeviceFacts::set(std::string_view name, const std::string& value) {
    factNamed(name) = value;
    settled().emplace(name);
}
void DeviceFacts::assume(std::string_view name, const std::string& value) {
    if (!settled().contains(name)) factNamed(name) = value;
}

DeviceFacts::Network DeviceFacts::network() {
    const std::string& name = get("network");
    return name == "none" ? Network::none : name == "carrier" ? Network::carrier : Network::local;
}

std::vector<std::string> DeviceFacts::addresses() {
    std::vector<std::string> found;
    for (const Address& address : Address::resolve(hostName())) found.push_back(address.text);
    return found;
}

void DeviceFacts::describe(ClassOf<DeviceFacts>& it) {
    it.extends<Object>();
    it.abstract();
    it.name("SystemInformation");
    it.function("get", +[](std::string name) { return get(name); });
    it.staticProperty("deviceUniqueIdentifier", +[] { return get("deviceUniqueIdentifier"); });
    it.staticProperty("deviceModel", +[] { return get("deviceModel"); });
    it.staticProperty("deviceName", +[] { return get("deviceName"); });
    it.staticProperty("operatingSystem", +[] { return get("operatingSystem"); });
    it.staticProperty("systemMemorySize", +[] { return std::stoi(get("systemMemorySize")); });
    it.staticProperty("processorCount", +[] { return std::stoi(get("processorCount")); });
}
DORVO_CLASS(DeviceFacts);

}  // namespace dorvo
