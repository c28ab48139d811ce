/*
 * Holds the proxy to the device's SDK and passes commands and keyed values on to it through static
 * methods. Initialize tries the Android proxy first and falls back to the one that only logs. The
 * calls that pass on test the shared pointer, so before Initialize and after Deinitialize nothing
 * is sent and a value comes back empty.
 */
#include "sdk/SDKProxyManager.h"

#include "base/JsonObject.h"
#include "core/DorvoDebug.h"
#include "engine/log/Secrets.h"
#include "engine/scene/SceneObject.h"
#include "sdk/AndroidSDKProxy.h"
#include "sdk/SimpleSDK.h"

namespace dorvo::Tolvane {
namespace {

/// The scripts keep what they like in the identity record, under any name, and a share's "msg" is the player's own.
std::string forTheLog(const std::string& command) {
    const std::string name = JsonObject(command).GetString("eventName");
    // These two go to the log as their bare name; any other command keeps its text, masked.
    return name == "saveGameInfo" || name == "doShare" ? name : secrets::masked(command);
}

}  // namespace

constinit std::unique_ptr<ISDKProxy> SDKProxyManager::m_SDKProxy;
constinit Ref<SceneObject> SDKProxyManager::m_SceneObject;

void SDKProxyManager::Initialize() {
    if (m_SceneObject) return;
    m_SceneObject = SceneObject::make("SDKProxyManager");
    m_SceneObject->add<SDKProxyManager>();
    m_SceneObject->keepAcrossScenes();

    m_SDKProxy = std::make_unique<AndroidSDKProxy>();
    // If the Android proxy doesn't start, the assignment below destroys it and puts the logging
    // one in its place.
    if (m_SDKProxy->InitializeHandler()) return;
    m_SDKProxy = SimpleSDK::Load();
    m_SDKProxy->InitializeHandler();
}

void SDKProxyManager::Deinitialize() {
    // The field is emptied before the host is destroyed, so onDestroyed finds no match and leaves
    // it alone.
    if (Ref<SceneObject> host = std::exchange(m_SceneObject, nullptr)) host->destroy();
    FinalizeHandler();
    m_SDKProxy = nullptr;
}

void SDKProxyManager::FinalizeHandler() {
    if (m_SDKProxy) m_SDKProxy->FinalizeHandler();
}

void SDKProxyManager::onDestroyed() {
    // Only the registered host clears the field, after which Initialize can run again.
    if (m_SceneObject.behind() == &sceneObject()) m_SceneObject = nullptr;
}

void SDKProxyManager::Send(const std::string& command) {
    if (DorvoDebug::enabled) DorvoDebug::Log("sdk send. strJson : ", forTheLog(command));
    if (m_SDKProxy) m_SDKProxy->Send(command);
}

void SDKProxyManager::Send(const Ref<JsonObject>& command) { Send(command->Serialize()); }
std::string SDKProxyManager::Get(const std::string& key) { return m_SDKProxy ? m_SDKProxy->Get(key) : ""; }

std::string SDKProxyManager::Get(const std::string& key, const std::string& argument) {
    return m_SDKProxy ? m_SDKProxy->Get(key, argument) : "";
}

void SDKProxyManager::Set(const std::string& key, const std::string& value) {
    if (m_SDKProxy) m_SDKProxy->Set(key, value);
}

void SDKProxyManager::describe(ClassOf<SDKProxyManager>& it) { it.extends<Component>(); }

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::SDKProxyManager);
}  // namespace dorvo
