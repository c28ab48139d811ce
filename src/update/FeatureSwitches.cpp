#include "update/FeatureSwitches.h"

#include "base/GameSaveData.h"
#include "base/StringConcat.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "core/TimeManager.h"
#include "engine/object/ClassInfo.h"
#include "launch/Loading.h"
#include "script/DorvoLuaBinder.h"
#include "sdk/GameReport.h"
#include "update/UpdateVerControl.h"
#include "update/VersionListVO.h"
#include "update/download/DorvoLoadPKGManager.h"

namespace dorvo {

class BundleGroupLoader;
class DorvoChatTextAreaBase;
class DorvoComponent;
class DorvoImage;
class DorvoLoader;
class DorvoScrollContainerBase;
class DorvoVideo;
class EffectInfoEditor;
class SDK;

namespace {

/// A static is on when its number is listed, or when it isn't.
enum OnWhen : bool { absent, present };

constexpr struct {
    std::int32_t number;
    OnWhen onWhen;
    bool* flag;
} switches[] = {
    {74, absent, &GameReport::toggle_1},
    {75, present, &TimeManager::flag2},
    {84, present, &DorvoLoadPKGManager::userCURL},
    {85, present, &StringUtils::flag2},
    {86, present, &StringUtils::flag3},
    {91, absent, &StringConcat::flag3},
    {93, present, &UpdateVerControl::flag3},
    {97, absent, &UpdateVerControl::flag5},
    {117, present, &DorvoLuaBinder::flag1},
    {1000, present, &DorvoVer::bIsSkipDownloadPatches},
    {1001, present, &DorvoVer::bIsDelayInitSDK},
};

/// Those of loaders, widgets, effects and the SDK are set as a script would set them.
constexpr struct {
    std::int32_t number;
    OnWhen onWhen;
    const ClassInfo& (*owner)();
    const char* flag;
} namedSwitches[] = {
    {83, absent, classOf<EffectInfoEditor>, "flag"},
    {94, absent, classOf<BundleGroupLoader>, "flag1"},
    {98, absent, classOf<DorvoLoader>, "load_flag3"},
    {99, present, classOf<DorvoVideo>, "flag11"},
    {105, present, classOf<DorvoImage>, "downloadNeedCompress"},
    {107, present, classOf<SDK>, "flag33"},
    {110, absent, classOf<DorvoComponent>, "flag_11"},
    {112, present, classOf<DorvoScrollContainerBase>, "flag12"},
    {116, absent, classOf<BundleGroupLoader>, "flag2"},
    {121, present, classOf<SDK>, "flag6"},
    {124, absent, classOf<DorvoChatTextAreaBase>, "flag124"},
};

constexpr std::int32_t newScriptLoader = 66, oldScriptLoader = 122, forgetIdentity = 80;

void setStatic(const ClassInfo& owner, const char* name, bool on) {
    const Property* flag = owner.findStatic(name);
    if (!flag) throw ArgumentError(owner.name + " has no switch " + name);
    flag->setter.operations.at(0).call(nullptr, {on});
}

}  // namespace

void FeatureSwitches::apply(VersionListVO& remote) {
    remote.new_lua_loader = remote.isOpen(newScriptLoader) && !remote.isOpen(oldScriptLoader);
    DorvoDebug::Log("VersionListVO.parserJson  new_lua_loader : " + Value(remote.new_lua_loader).toText() +
                    ", DorvoLoadPKGManager.userCURL : " + Value(DorvoLoadPKGManager::userCURL).toText());
    for (auto& one : switches) *one.flag = remote.isOpen(one.number) == one.onWhen;
    for (auto& one : namedSwitches) setStatic(one.owner(), one.flag, remote.isOpen(one.number) == one.onWhen);
    if (remote.isOpen(forgetIdentity) && Loading::isFirstInstall) GameSaveData::clear();
    if (DorvoLoadPKGManager::userCURL) DorvoDebug::Log("use DorvoLoadPKGManager");
    if (ToolUtils::isPC()) remote.new_lua_loader = TimeManager::flag2 = true;
}

}  // namespace dorvo
