#include "host/Start.h"

#include "app/GameMain.h"
#include "engine/assets/Scenes.h"
#include "engine/files/Folders.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Application.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"
#include "launch/GameLoading.h"
#include "script/FrameworkClasses.h"
#include "script/LuaConst.h"

namespace dorvo {

void start(const Options& options) {
    Platform::current = options.platform;
    if (options.step > 0) Clock::setStep(options.step);
    if (options.seed) Random::seed(static_cast<std::uint64_t>(*options.seed));
    Folders::set({options.content, options.data + "/files", options.content, options.data + "/settings"});
    if (options.width > 0) Application::setWindowSize(options.width, options.height);
    registerEngineClasses();
    registerFrameworkClasses();
    LuaConst::looseScripts = options.scripts;
    GameMain::BeforeSceneLoad();
    GameLoading::prepare();
    Scenes::open("main");
}

}  // namespace dorvo
