/*
 * Passes each call straight to the static functions of `NativeSide` and keeps nothing itself. Two
 * of these objects would therefore drive the same native side, which `InitializeHandler` starts
 * and `FinalizeHandler` stops.
 */
#pragma once
#include "engine/platform/NativeSide.h"
#include "sdk/ISDKProxy.h"

namespace dorvo::Tolvane {

/// The SDK on the device.
class AndroidSDKProxy : public ISDKProxy {
public:
    bool InitializeHandler() override { return NativeSide::start(); }
    void FinalizeHandler() override { NativeSide::stop(); }
    std::string Get(const std::string& key) override { return NativeSide::get(key); }
    std::string Get(const std::string& key, const std::string& argument) override {
        return NativeSide::get(key, argument);
    }
    void Set(const std::string& key, const std::string& value) override { NativeSide::set(key, value); }
    void Send(const std::string& command) override { NativeSide::send(command); }
};

}  // namespace dorvo::Tolvane
