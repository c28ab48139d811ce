/*
 * Enters the framework's classes in the class registry, from two compile-time lists: one for the
 * classes of `dorvo` itself, one for those of the nested namespace `Tolvane`. The lists are types
 * and hold no objects; the function at the end passes one value of each to the registry. The
 * script binders read that registry later, `DorvoLuaBinder` by walking through all of it and
 * `DorvoLuaBinderOne` by looking up single names. A class therefore has to be entered before they
 * look for it.
 */
#include "script/FrameworkClasses.h"

#include "engine/object/ClassOf.h"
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
#include "core/DisposeData.h"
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

// One line a class, without its header.
// clang-format off
using Listed = ClassList<
    class CloseSplash,
    class CompGroup,
    class ConfigCache,
    class Delay,
    class DisposeData,
    class DorvoBaseLua,
    class DorvoBehaviour,
    class DorvoButton,
    class DorvoCamera,
    class DorvoClickUI,
    class DorvoComponent,
    class DorvoConfirmWinData,
    class DorvoCore,
    class DorvoDebug,
    class DorvoDyBehaviour,
    class DorvoDyComponent,
    class DorvoEvent,
    class DorvoFadeoutText,
    class DorvoGame,
    class DorvoHttp2,
    class DorvoHttp,
    class DorvoInputManager,
    class DorvoIO,
    class DorvoLaterShow,
    class DorvoLoaderPKG,
    class DorvoLoadPKGManager,
    class DorvoLuaEngine,
    class DorvoLuaIO,
    class DorvoLuaUtil,
    class DorvoMathUtils,
    class DorvoPanel,
    class DorvoPopupwinData,
    class DorvoPopupwinManager,
    class DorvoScrollRect,
    class DorvoScrollRectSimple,
    class DorvoScrollTxtBar,
    class DorvoScrollView,
    class DorvoRenderSort,
    class DorvoServices,
    class DorvoSocketManager,
    class DorvoText,
    class DorvoTextArea,
    class DorvoTextLink,
    class DorvoTextList,
    class DorvoThemeManager,
    class DorvoTimeUtils,
    class DorvoTweenAlpha,
    class DorvoTweenBarValue,
    class DorvoTweenBase,
    class DorvoTweenBezier2D,
    class DorvoTweenFillAmount,
    class DorvoTweenHeight,
    class DorvoTweenImageFillAmount,
    class DorvoTweenMove,
    class DorvoTweenNumber,
    class DorvoTweenProp,
    class DorvoTweenQueue,
    class DorvoTweenRectTransform,
    class DorvoTweenRotation,
    class DorvoTweenScale,
    class DorvoTweenShake,
    class DorvoTweenTextNumber,
    class DorvoTweenWidth,
    class DorvoTouchUI,
    class DorvoUIRoot,
    class DorvoUITools,
    class DorvoVideoPlayer,
    class DownloadFileProxy,
    class EventDispatcher,
    class GameLoading,
    class GameMain,
    class GameMediator,
    class GameModelLocator,
    class GameSaveData,
    class GameuiPanel,
    class GC,
    class GetGPS,
    class GuiStatistics,
    class GuiStatisticsItem2,
    class ImageDESManager,
    class IosInteractive,
    class JsonObject,
    class Loading,
    class override_ScrollRect,
    class PackConfig,
    class ProfilerPanel,
    class Replay,
    class ResTempData,
    class SDK,
    class ShakePhone,
    class SpriteMeshMask,
    class Strings,
    class StringSplitter,
    class StringUtils,
    class SystemEnv,
    class TaskManager,
    class ThreadManager,
    class TimeManager,
    class ToolUtils,
    class TweenAlpha,
    class TweenBezier2D,
    class TweenFOV,
    class TweenHeight,
    class TweenImageFillAmount,
    class TweenPerferredHeight,
    class TweenPosition,
    class TweenRectTransform,
    class TweenRotation,
    class TweenScale,
    class TweenTextNumber,
    class TweenTransform,
    class TweenValues,
    class TweenWidth,
    class UIAtlas,
    class UICamera,
    class UIDepth,
    class UIEventListener,
    class UIFont,
    class UIImage,
    class UILoading,
    class UIMaterialManager,
    class UITweener,
    class VersionListVO,
    class WriteLog>;
// clang-format on

namespace Tolvane {
// clang-format off
using Listed = ClassList<
    class AppConfig2,
    class AppConfigManager2>;
// clang-format on
}  // namespace Tolvane

// Has to run before the script binders start. `DorvoLuaBinder` works out its shares from the whole
// registry in each step, so classes that were added between two steps would move the bounds, and
// some could be skipped or registered twice. In lazy mode, `registerCode` logs an error and
// answers false for a name that isn't in the registry yet. The startup classes that `preBind` asks
// for, such as `GameMain` and `DorvoLuaIO`, stand in the first list, so taking one out there also
// touches the start of the scripts. Nothing here guards against a second call.
void registerFrameworkClasses() {
    // The type of the argument carries the class names, so a new class needs a line in the list
    // and no change here. Because the entries are written as `class Name`, the compiler takes an
    // unknown or misspelled name for the declaration of a new, incomplete class instead of
    // rejecting it at that spot.
    ClassRegistry::add(Listed());
    // Needs the qualifier: both lists are called `Listed`, and the bare name means the one of
    // `dorvo` here. A class of `Tolvane` belongs in the inner list, since the same entry in the
    // outer one would name a different class.
    ClassRegistry::add(Tolvane::Listed());
}

}  // namespace dorvo
