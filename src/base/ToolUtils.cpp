#include "base/ToolUtils.h"

#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "diagnostics/ProfilerPanel.h"
#include "engine/data/Base64.h"
#include "engine/files/Folders.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/Application.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

bool ToolUtils::isAndroid() { return Platform::isAndroid(); }
bool ToolUtils::isIphone() { return Platform::isIphone(); }
bool ToolUtils::isPhone() { return Platform::isPhone(); }
bool ToolUtils::isWinPlayer() { return Platform::isWindowsPlayer() || isWindowEditor(); }
bool ToolUtils::isWindowEditor() { return Platform::isWindowsEditor(); }
bool ToolUtils::isMacEditor() { return Platform::isMacEditor(); }
bool ToolUtils::isEditor() { return DorvoDebug::isEditor; }
bool ToolUtils::isPC() { return isWindowEditor() || isMacEditor() || isEditor(); }
bool ToolUtils::isRelease3() { return isPhone() || Platform::isWindowsPlayer(); }
bool ToolUtils::isRelease() { return DorvoCore::forcePC() || isRelease3(); }

bool ToolUtils::isRelease2() {
    if (!c_isRelease2) return false;
    const Ref<ProfilerPanel>& panel = ProfilerPanel::profile;
    bool watched = DorvoDebug::enabled && panel && panel->sceneObject().isActive();
    return !watched || !panel->isEnabled();
}

void ToolUtils::openURL(const std::string& url) { Application::open(url); }
std::string ToolUtils::base64Encode(const std::string& text) { return base64::encode(text); }

std::string ToolUtils::GetProjectName() {
    std::vector<std::string> parts = text::split(Folders::data(), "/");
    return parts.size() < 2 ? "" : parts[parts.size() - 2];
}

void ToolUtils::describe(ClassOf<ToolUtils>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("isRelease3", &ToolUtils::isRelease3);
    it.function("isRelease2", &ToolUtils::isRelease2);
    it.function("isRelease", &ToolUtils::isRelease);
    it.function("isWinPlayer", &ToolUtils::isWinPlayer);
    it.function("isPC", &ToolUtils::isPC);
    it.function("isWindowEditor", &ToolUtils::isWindowEditor);
    it.function("isMacEditor", &ToolUtils::isMacEditor);
    it.function("isEditor", &ToolUtils::isEditor);
    it.function("isPhone", &ToolUtils::isPhone);
    it.function("isIphone", &ToolUtils::isIphone);
    it.function("isIpad", &ToolUtils::isIpad);
    it.function("isAndroid", &ToolUtils::isAndroid);
    it.function("GetProjectName", &ToolUtils::GetProjectName);
    it.function("openURL", &ToolUtils::openURL);
    it.function("base64Encode", &ToolUtils::base64Encode);
    it.variable("c_isRelease2", &ToolUtils::c_isRelease2);
}
DORVO_CLASS(ToolUtils);

}  // namespace dorvo
