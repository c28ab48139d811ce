#include "script/FrameworkClasses.h"

#include "app/CloseSplash.h"
#include "app/DorvoGame.h"
#include "app/GameMain.h"
#include "app/GameMediator.h"
#include "app/GameModelLocator.h"
#include "app/GameuiPanel.h"
#include "app/GetGPS.h"
#include "app/IosInteractive.h"
#include "app/ShakePhone.h"
#include "app/SystemEnv.h"
#include "base/DorvoIO.h"
#include "base/DorvoMathUtils.h"
#include "base/GameSaveData.h"
#include "base/ImageDESManager.h"
#include "base/JsonObject.h"
#include "base/StringSplitter.h"
#include "base/StringUtils.h"
#include "base/Strings.h"
#include "base/ToolUtils.h"
#include "config/AppConfig2.h"
#include "config/AppConfigManager2.h"
#include "config/ConfigCache.h"
#include "config/DorvoCore.h"
#include "config/DorvoServices.h"
#include "config/PackConfig.h"
#include "core/Delay.h"
#include "core/DorvoBaseLua.h"
#include "core/DorvoBehaviour.h"
#include "core/DorvoDebug.h"
#include "core/DorvoDyBehaviour.h"
#include "core/DorvoEvent.h"
#include "core/DorvoTimeUtils.h"
#include "core/EventDispatcher.h"
#include "core/GC.h"
#include "core/ThreadManager.h"
#include "core/TimeManager.h"
#include "core/WriteLog.h"
#include "diagnostics/ProfilerPanel.h"
#include "engine/object/ClassOf.h"
#include "launch/GameLoading.h"
#include "launch/Loading.h"
#include "launch/UILoading.h"
#include "media/DorvoVideoPlayer.h"
#include "media/Replay.h"
#include "net/DisposeData.h"
#include "net/DorvoHttp.h"
#include "net/DorvoHttp2.h"
#include "net/DorvoSocketManager.h"
#include "resources/ResTempData.h"
#include "scene/DorvoCamera.h"
#include "sdk/SDK.h"
#include "services/DorvoLuaEngine.h"
#include "services/DorvoLuaIO.h"
#include "services/DorvoLuaUtil.h"
#include "ui/DorvoComponent.h"
#include "ui/DorvoConfirmWinData.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoPanel.h"
#include "ui/DorvoPopupwinData.h"
#include "ui/DorvoPopupwinManager.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DorvoUITools.h"
#include "ui/SpriteMeshMask.h"
#include "ui/UICamera.h"
#include "ui/UIMaterialManager.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

template <class T>
void add() {
    ClassRegistry::add(classOf<T>());
}

}  // namespace

void registerFrameworkClasses() {
    add<Tolvane::AppConfig2>();
    add<Tolvane::AppConfigManager2>();
    add<CloseSplash>();
    add<ConfigCache>();
    add<Delay>();
    add<DisposeData>();
    add<DorvoBaseLua>();
    add<DorvoBehaviour>();
    add<DorvoCamera>();
    add<DorvoComponent>();
    add<DorvoConfirmWinData>();
    add<DorvoCore>();
    add<DorvoDebug>();
    add<DorvoDyBehaviour>();
    add<DorvoEvent>();
    add<DorvoGame>();
    add<DorvoHttp2>();
    add<DorvoHttp>();
    add<DorvoInputManager>();
    add<DorvoIO>();
    add<DorvoLuaEngine>();
    add<DorvoLuaIO>();
    add<DorvoLuaUtil>();
    add<DorvoMathUtils>();
    add<DorvoPanel>();
    add<DorvoPopupwinData>();
    add<DorvoPopupwinManager>();
    add<DorvoServices>();
    add<DorvoSocketManager>();
    add<DorvoTimeUtils>();
    add<DorvoUIRoot>();
    add<DorvoUITools>();
    add<DorvoVideoPlayer>();
    add<EventDispatcher>();
    add<GameLoading>();
    add<GameMain>();
    add<GameMediator>();
    add<GameModelLocator>();
    add<GameSaveData>();
    add<GameuiPanel>();
    add<GC>();
    add<GetGPS>();
    add<ImageDESManager>();
    add<IosInteractive>();
    add<JsonObject>();
    add<Loading>();
    add<PackConfig>();
    add<ProfilerPanel>();
    add<Replay>();
    add<ResTempData>();
    add<SDK>();
    add<ShakePhone>();
    add<SpriteMeshMask>();
    add<Strings>();
    add<StringSplitter>();
    add<StringUtils>();
    add<SystemEnv>();
    add<TaskManager>();
    add<ThreadManager>();
    add<TimeManager>();
    add<ToolUtils>();
    add<UICamera>();
    add<UILoading>();
    add<UIMaterialManager>();
    add<VersionListVO>();
    add<WriteLog>();
}

}  // namespace dorvo
