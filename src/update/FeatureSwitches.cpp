/*
 * Carries the server's list of numbers over into static flags around the framework. A table pairs
 * each number with its flag and says whether being listed turns it on or off. apply settles the
 * script loader first, then writes the whole table, and ends with the steps that must see or
 * override the result. Flags are written whether on or off, so a later call undoes what an earlier
 * one set.
 */
#include "update/FeatureSwitches.h"

#include "base/GameSaveData.h"
#include "base/StringConcat.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "core/TimeManager.h"
#include "effects/EffectInfoEditor.h"
#include "launch/Loading.h"
#include "media/DorvoVideo.h"
#include "resources/DorvoLoader.h"
#include "resources/loading/BundleGroupLoader.h"
#include "script/DorvoLuaBinder.h"
#include "sdk/GameReport.h"
#include "sdk/SDK.h"
#include "ui/widgets/images/DorvoImage.h"
#include "ui/widgets/lists/ItemTemplate.h"
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBase.h"
#include "update/UpdateVerControl.h"
#include "update/VersionListVO.h"
#include "update/download/DorvoLoadPKGManager.h"

namespace dorvo {
namespace {

/// A static is on when its number is listed, or when it isn't.
enum OnWhen : bool { absent, present };

// Listing 75 turns TimeManager::flag2 on, while listing 74 turns GameReport::toggle_1 off. With an
// empty list the `absent` flags are on and the `present` ones off. A new switch needs only a row
// here.
constexpr struct {
    std::int32_t number;
    OnWhen onWhen;
    bool* flag;
} switches[] = {
    {74, absent, &GameReport::toggle_1},
    {75, present, &TimeManager::flag2},
    {83, absent, &EffectInfoEditor::flag},
    {84, present, &DorvoLoadPKGManager::userCURL},
    {85, present, &StringUtils::flag2},
    {86, present, &StringUtils::flag3},
    {91, absent, &StringConcat::flag3},
    {93, present, &UpdateVerControl::flag3},
    {94, absent, &BundleGroupLoader::flag1},
    {97, absent, &UpdateVerControl::flag5},
    {98, absent, &DorvoLoader::load_flag3},
    {99, present, &DorvoVideo::flag11},
    {105, present, &DorvoImage::downloadNeedCompress},
    {107, present, &SDK::flag33},
    {110, absent, &DorvoComponent::flag_11},
    {112, present, &DorvoScrollContainerBase::flag12},
    {116, absent, &BundleGroupLoader::flag2},
    {117, present, &DorvoLuaBinder::flag1},
    {121, present, &SDK::flag6},
    {124, absent, &ItemTemplate::pooling},  // `DorvoChatTextAreaBase.flag124` to scripts
    {1000, present, &DorvoVer::bIsSkipDownloadPatches},
    {1001, present, &DorvoVer::bIsDelayInitSDK},
};

constexpr std::int32_t newScriptLoader = 66, oldScriptLoader = 122, forgetIdentity = 80;

}  // namespace

void FeatureSwitches::apply(VersionListVO& remote) {
    // The old loader's number wins: with both 66 and 122 listed the result is false.
    remote.new_lua_loader = remote.isOpen(newScriptLoader) && !remote.isOpen(oldScriptLoader);
    DorvoDebug::Log("VersionListVO.parserJson  new_lua_loader : " + Value(remote.new_lua_loader).toText() +
                    ", DorvoLoadPKGManager.userCURL : " + Value(DorvoLoadPKGManager::userCURL).toText());
    // `absent` is false and `present` is true, so the comparison turns the answer round for
    // `absent`: a number that isn't listed gives false == false, and the flag is on.
    for (auto& one : switches) *one.flag = remote.isOpen(one.number) == one.onWhen;
    // Both conditions must hold, so listing 80 clears nothing when isFirstInstall is false.
    if (remote.isOpen(forgetIdentity) && Loading::isFirstInstall) GameSaveData::clear();
    // Placed after the loop to read the value that number 84 has just set.
    if (DorvoLoadPKGManager::userCURL) DorvoDebug::Log("use DorvoLoadPKGManager");
    // Stays last, because the loop also writes TimeManager::flag2 and would undo this. On a PC
    // both are on whatever 66, 75 and 122 say.
    if (ToolUtils::isPC()) remote.new_lua_loader = TimeManager::flag2 = true;
}

}  // namespace dorvo
