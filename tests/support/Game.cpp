/*
 * Starts the app inside the test's process on a temporary folder, runs its frames by hand and
 * shuts it down again. The constructor writes a main script and starts the app with that folder;
 * tests may replace scripts before the frames that load them.
 */
#include "support/Game.h"

#include <fstream>

#include "core/DorvoDebug.h"
#include "diagnostics/ProfilerPanel.h"
#include "engine/assets/Scenes.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "engine/threads/Background.h"
#include "engine/threads/Worker.h"
#include "host/Start.h"

namespace dorvo::testing {

Game::Game(double step) {
    log::setPrinting(false);
    ProfilerPanel::isDrawn = false;  // the overlay would be in every picture, and switch the log off
    script("GameMain", "GameMain = GameMain or {}\nfunction GameMain.Start() end");
    start(Options::read({"--scripts", folder / "scripts", "--data", folder.path(), "--step", text::of(step)}));
    World::frame();  // of the first scene
    Background::finishReady();
    Scenes::switchReady();
}

Game::~Game() {
    World::callQuitHooks();
    // The folder is a member, so it is removed only after this body has ended.
    Worker::joinAll(5);  // their folder goes now
}

void Game::script(const std::string& name, const std::string& text) {
    std::filesystem::create_directories(folder / "scripts");
    // The stream is a temporary and closes with this statement, so the file is complete on return.
    std::ofstream(folder / ("scripts/" + name + ".lua")) << text;
}

void Game::frames(int count) {
    while (count-- > 0) World::frame();
}

void playOn(Platform::Kind device) {
    Platform::current = device;
    DorvoDebug::isEditor = Platform::isEditor();
}

}  // namespace dorvo::testing
