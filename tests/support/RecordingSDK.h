#pragma once
#include <map>
#include <utility>

#include "sdk/SDKProxyManager.h"

namespace dorvo::testing {

/// Takes the place of the device's SDK, and notes what it is sent. It never replies.
class RecordingSDK : public Tolvane::ISDKProxy {
public:
    static RecordingSDK& install() {
        Tolvane::SDKProxyManager::m_SDKProxy = std::make_unique<RecordingSDK>();
        return static_cast<RecordingSDK&>(*Tolvane::SDKProxyManager::m_SDKProxy);
    }
    /// Since the last call, with spaces between: commands as they came, "key=value" and "key?".
    std::string take() { return std::exchange(heard_, ""); }

    bool InitializeHandler() override { return true; }
    void FinalizeHandler() override {}
    std::string Get(const std::string& key) override {
        note(key + "?");
        return values[key];
    }
    std::string Get(const std::string& key, const std::string& argument) override {
        return Get(key + "(" + argument + ")");
    }
    void Set(const std::string& key, const std::string& value) override { note(key + "=" + value); }
    void Send(const std::string& command) override { note(command); }

    std::map<std::string, std::string> values;

private:
    void note(const std::string& what) { heard_ += (heard_.empty() ? "" : " ") + what; }
    std::string heard_;
};

}  // namespace dorvo::testing
