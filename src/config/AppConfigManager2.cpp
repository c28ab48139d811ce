#include "config/AppConfigManager2.h"

#include <algorithm>

#include "engine/files/Folders.h"
#include "engine/object/Text.h"
#include "engine/platform/Application.h"
#include "engine/scene/SceneObject.h"

namespace dorvo::Tolvane {
namespace {

/// What the current configuration says; empty without one.
std::string said(std::string ClientConfig::* field) {
    return AppConfigManager2::m_clientCfg ? (*AppConfigManager2::m_clientCfg).*field : "";
}

}  // namespace

constinit Ref<IClientConfigListener> AppConfigManager2::m_ClientListener;
constinit Ref<ClientConfig> AppConfigManager2::m_clientCfg;
constinit Ref<SceneObject> AppConfigManager2::m_SceneObject;
std::string AppConfigManager2::m_sChannelCode, AppConfigManager2::m_sCurVersion, AppConfigManager2::GameCacheHomePath;

void AppConfigManager2::Deinitialize() {
    if (m_SceneObject) m_SceneObject->destroy();
    m_SceneObject = nullptr;
}

std::string AppConfigManager2::PatchesHomePath() { return Folders::persistentData() + "/patches/"; }

ResNotifyMode AppConfigManager2::GetResNotifyMode() {
    return static_cast<ResNotifyMode>(text::to<std::int32_t>(said(&ClientConfig::res_notify_mode)).value_or(0));
}
std::int32_t AppConfigManager2::GetResNotifySize() {
    std::optional<std::int32_t> kilobytes = text::to<std::int32_t>(said(&ClientConfig::res_notify_size));
    if (!kilobytes) return -1;
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(std::int64_t(*kilobytes) * 1024, INT32_MIN, INT32_MAX));
}
bool AppConfigManager2::GetIsAllowReportStart() { return said(&ClientConfig::report_start) != "0"; }
bool AppConfigManager2::GetIsAllowReportPatch() { return said(&ClientConfig::report_patch) != "0"; }
bool AppConfigManager2::GetIsAllowReportException() { return said(&ClientConfig::report_exception) != "0"; }
bool AppConfigManager2::GetIsAllowReportPageEvent() { return said(&ClientConfig::report_page_event) != "0"; }
bool AppConfigManager2::GetIsUseReviewUrl() { return said(&ClientConfig::review_open_state) == "1"; }
bool AppConfigManager2::GetIsMainLand() { return said(&ClientConfig::mainland_status) != "0"; }

bool AppConfigManager2::GetIsInReviewState() {
    std::vector<std::string> reviewed = text::split(said(&ClientConfig::sh_version_list), ",");
    return std::find(reviewed.begin(), reviewed.end(), Application::version()) != reviewed.end();
}

std::string AppConfigManager2::FixProtocol(const std::string& url) {
    std::string_view address = url;
    for (std::string_view scheme : {"https://", "http://"})
        if (address.starts_with(scheme)) address.remove_prefix(scheme.size());
    return (m_bUseHttps ? "https://" : "http://") + std::string(address);
}

std::int32_t AppConfigManager2::CheckVersion(const std::string& version1, const std::string& version2) {
    std::vector<std::string> first = text::split(version1, "."), second = text::split(version2, ".");
    if (first.size() != 3 || second.size() != 3) return 0;
    for (std::size_t i = 0; i < 3; ++i) {
        std::int32_t a = text::to<std::int32_t>(first[i]).value_or(0),
                     b = text::to<std::int32_t>(second[i]).value_or(0);
        if (a != b) return a > b ? 1 : -1;
    }
    return 0;
}

void AppConfigManager2::LoadRemoteClientConfig() {
    if (m_SceneObject) m_SceneObject->send("LoadRemoteClientCfg");
}
void AppConfigManager2::ShowBulletin() {
    if (m_SceneObject) m_SceneObject->send("DoShowBulletin");
}

void AppConfigManager2::describe(ClassOf<AppConfigManager2>& it) {
    it.extends<Component>();
    it.variable("m_ClientListener", &AppConfigManager2::m_ClientListener);
    it.variable("m_clientCfg", &AppConfigManager2::m_clientCfg);
    it.variable("m_SceneObject", &AppConfigManager2::m_SceneObject);
}

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::AppConfigManager2);
DORVO_CLASS(Tolvane::IClientConfigListener);
}  // namespace dorvo
