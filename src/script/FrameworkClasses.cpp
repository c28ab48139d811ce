#include "script/FrameworkClasses.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

// One line a class, without its header.
// clang-format off
using Listed = ClassList<
    class CloseSplash,
    class ConfigCache,
    class Delay,
    class DisposeData,
    class DorvoBaseLua,
    class DorvoBehaviour,
    class DorvoCamera,
    class DorvoComponent,
    class DorvoConfirmWinData,
    class DorvoCore,
    class DorvoDebug,
    class DorvoDyBehaviour,
    class DorvoDyComponent,
    class DorvoEvent,
    class DorvoGame,
    class DorvoHttp2,
    class DorvoHttp,
    class DorvoInputManager,
    class DorvoIO,
    class DorvoLuaEngine,
    class DorvoLuaIO,
    class DorvoLuaUtil,
    class DorvoMathUtils,
    class DorvoPanel,
    class DorvoPopupwinData,
    class DorvoPopupwinManager,
    class DorvoServices,
    class DorvoSocketManager,
    class DorvoTimeUtils,
    class DorvoUIRoot,
    class DorvoUITools,
    class DorvoVideoPlayer,
    class EventDispatcher,
    class GameLoading,
    class GameMain,
    class GameMediator,
    class GameModelLocator,
    class GameSaveData,
    class GameuiPanel,
    class GC,
    class GetGPS,
    class ImageDESManager,
    class IosInteractive,
    class JsonObject,
    class Loading,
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
    class UICamera,
    class UILoading,
    class UIMaterialManager,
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

void registerFrameworkClasses() {
    ClassRegistry::add(Listed());
    ClassRegistry::add(Tolvane::Listed());
}

}  // namespace dorvo
