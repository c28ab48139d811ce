#pragma once
#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "sdk/ISDKProxy.h"

namespace dorvo {
class JsonObject;
}  // namespace dorvo

namespace dorvo::Tolvane {

/// The one channel to the publisher's SDK on the device: commands as JSON texts, and values by key. Where the device
/// has none, and while the channel is closed, every value is empty and no command is answered.
class SDKProxyManager : public Component {
public:
    static void describe(ClassOf<SDKProxyManager>& it);

    /// Once, before the first scene.
    static void Initialize();
    static void Deinitialize();
    /// Closes the proxy, and keeps it.
    static void FinalizeHandler();

    /// The log gets a masked copy.
    static void Send(const std::string& command);
    static void Send(const Ref<JsonObject>& command);
    static std::string Get(const std::string& key);
    static std::string Get(const std::string& key, const std::string& argument);
    static void Set(const std::string& key, const std::string& value);

    static const Ref<SceneObject>& go() { return m_SceneObject; }
    /// The proxy that `Initialize` has chosen. Whoever ports the game puts the platform's own here.
    static std::unique_ptr<ISDKProxy> m_SDKProxy;

    void onDestroyed() override;

private:
    static Ref<SceneObject> m_SceneObject;
};

}  // namespace dorvo::Tolvane
