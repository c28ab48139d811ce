#include "base/ToolUtils.h"

#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "diagnostics/ProfilerPanel.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace {

bool runsOn(Platform::Kind kind) { return Platform::current == kind; }

}  // namespace

bool ToolUtils::isAndroid() { return runsOn(Platform::Kind::android); }
bool ToolUtils::isIphone() { return runsOn(Platform::Kind::iphone); }
bool ToolUtils::isPhone() { return isAndroid() || isIphone(); }
bool ToolUtils::isWinPlayer() { return runsOn(Platform::Kind::windowsPlayer) || isWindowEditor(); }
bool ToolUtils::isWindowEditor() { return runsOn(Platform::Kind::windowsEditor); }
bool ToolUtils::isMacEditor() { return runsOn(Platform::Kind::macEditor); }
bool ToolUtils::isEditor() { return Platform::isEditor(); }
bool ToolUtils::isPC() { return isWindowEditor() || isMacEditor() || isEditor(); }
bool ToolUtils::isRelease3() { return isPhone() || runsOn(Platform::Kind::windowsPlayer); }
bool ToolUtils::isRelease() { return DorvoCore::forcePC() || isRelease3(); }

bool ToolUtils::isRelease2() {
    const Ref<ProfilerPanel>& panel = ProfilerPanel::profile;
    bool watched = DorvoDebug::enabled && panel && panel->sceneObject().isActive();
    return c_isRelease2 && !(watched && panel->isEnabled());
}

}  // namespace dorvo
