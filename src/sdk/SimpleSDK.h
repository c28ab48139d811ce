#pragma once
#include <memory>

#include "sdk/ISDKProxy.h"

namespace dorvo::Tolvane {

/// Stands in where the device's SDK doesn't start: every value is empty, and commands are logged and never answered.
class SimpleSDK : public ISDKProxy {
public:
    static std::unique_ptr<SimpleSDK> Load() { return std::make_unique<SimpleSDK>(); }

    bool InitializeHandler() override { return true; }
    void FinalizeHandler() override {}
    std::string Get(const std::string&) override { return ""; }
    std::string Get(const std::string&, const std::string&) override { return ""; }
    void Set(const std::string& key, const std::string& value) override;
    void Send(const std::string& command) override;
};

}  // namespace dorvo::Tolvane
