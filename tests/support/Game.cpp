#include "support/Game.h"

#include <fstream>

#include "app/GameMain.h"
#include "engine/assets/Scenes.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"
#include "launch/GameLoading.h"
#include "script/FrameworkClasses.h"
#include "script/LuaConst.h"

namespace dorvo::testing {

Game::Game(double step) {
    log::setPrinting(false);
    Platform::current = Platform::Kind::windowsEditor;  // as with --scripts
    Clock::setStep(step);
    Folders::set({contentFolder(), folder / "files", contentFolder(), folder / "settings"});
    registerEngineClasses();
    registerFrameworkClasses();
    LuaConst::looseScripts = folder / "scripts";
    script("GameMain", "GameMain = GameMain or {}\nfunction GameMain.Start() end");
    GameMain::BeforeSceneLoad();
    GameLoading::prepare();
    Scenes::open("main");
}

Game::~Game() {
    World::callQuitHooks();
    Worker::joinAll(5);  // their folder goes now
}

void Game::script(const std::string& name, const std::string& text) {
    std::filesystem::create_directories(folder / "scripts");
    std::ofstream(folder / ("scripts/" + name + ".lua")) << text;
}

void Game::frames(int count) {
    while (count-- > 0) World::frame();
}

}  // namespace dorvo::testing
