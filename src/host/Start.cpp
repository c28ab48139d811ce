/*
 * Carries the options over into the engine's global state, then runs the game's own start and
 * opens its first scene. The settings and class registrations come before
 * GameMain::BeforeSceneLoad, so that it and the scene find them in place.
 */
#include "host/Start.h"

#include "app/GameMain.h"
#include "config/PackConfig.h"
#include "engine/assets/Scenes.h"
#include "engine/data/Xml.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Application.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"
#include "script/FrameworkClasses.h"
#include "script/LuaConst.h"

namespace dorvo {
namespace {

/// The device knows which version of the app is installed on it.
void installApp(const std::string& content) {
    try {
        const auto configuration = xml::parse(Files::readText(content + "/resources/config/AppConfig.xml"));
        const std::string version = configuration.child("AppConfig").attribute("APPVERSION").value();
        // An empty version is not passed on.
        if (!version.empty()) DeviceFacts::assume("applicationVersion", version);
    } catch (const Error&) {
        // The launch reads it too, and says what is wrong.
    }
}

}  // namespace

void start(const Options& options) {
    Platform::current = options.platform;
    if (options.step > 0) Clock::setStep(options.step);
    // The cast keeps the value, as Options::read lets no negative seed through.
    if (options.seed) Random::seed(static_cast<std::uint64_t>(*options.seed));
    // The content folder fills two places; the data folder is split, so /data/dorvo gives
    // /data/dorvo/files and /data/dorvo/settings.
    Folders::set({options.content, options.data + "/files", options.content, options.data + "/settings"});
    installApp(options.content);
    // Testing the width is enough: --size sets both sides or fails.
    if (options.width > 0) Application::setWindowSize(options.width, options.height);
    registerEngineClasses();
    registerFrameworkClasses();
    LuaConst::looseScripts = options.scripts;
    if (!options.scripts.empty()) PackConfig::GetInstance()->is_Read_Config_From_Local = true;  // no server is asked
    GameMain::BeforeSceneLoad();
    Scenes::open("first");
}

}  // namespace dorvo
