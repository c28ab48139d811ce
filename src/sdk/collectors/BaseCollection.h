#pragma once
#include <cstdint>
#include <string>

#include "sdk/SDKEventManager.h"
#include "sdk/collectors/Collection.h"

namespace dorvo::Tolvane {

/// Base of the collectors: a switch that the next launch remembers, and the way to the SDK. Whoever reports fills a
/// collector's fields and calls its `Report`, which does nothing while it is off.
class BaseCollection {
public:
    virtual ~BaseCollection() = default;

    const char* GetPrefKey() const { return prefKey_; }
    /// Always stored; without immediate effect it holds from the next launch on.
    virtual void SetSwitch(bool isOpen, bool isImmediateEffect);
    /// As it is stored.
    bool GetSwitchConf(bool fallback) const;
    /// Of this version of the app. Only the collector that asks first hears yes.
    bool IsFirstLaunch();

    bool bSwitch = false;

protected:
    using Fields = SDKEventManager::Fields;
    BaseCollection(const char* prefKey, bool isOnAtFirst);
    static void Send(const std::string& eventName, const Fields& data) { SDKEventManager::Send(eventName, data); }
    /// Behaviour records don't leave the device.
    static void SendGameBehaviourEvent(const std::string& eventType, const Fields& data) {}

private:
    enum class Launch { unknown, first, later };
    const char* prefKey_;
    Launch sLaunchStatus = Launch::unknown;
};

}  // namespace dorvo::Tolvane
