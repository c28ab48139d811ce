/*
 * Passes requests to the system through SDL and publishes the app's facts and settings to scripts.
 * Whatever needs the desktop first asks whether SDL's video is up; without it, opening an address
 * ends at the log and the clipboard is a string in this process. Failures of SDL become warnings,
 * so callers get no error back.
 */
#include "engine/platform/Application.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_clipboard.h>

#include <cstdio>
#include <cstdlib>

#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

// Holds the text for as long as the process runs, so what is set without a window can be read
// again.
std::string& ownClipboard() {
    static std::string text;
    return text;
}
// Asks for SDL's video subsystem, not for a particular window.
bool hasWindow() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

}  // namespace

const std::string& Application::identifier() { return DeviceFacts::get("applicationId"); }
const std::string& Application::version() { return DeviceFacts::get("applicationVersion"); }

void Application::open(const std::string& address) {
    // Logged before the check below, so a request that goes no further still leaves a trace.
    log::information("opens " + secrets::address(address));
    // The address goes to the system's opener as one argument; no shell reads it. What starts with a dash would be
    // taken for an option.
    if (!hasWindow() || address.empty() || address[0] == '-') return;
    if (SDL_OpenURL(address.c_str()) != 0) log::warning("nothing opens " + secrets::address(address));
}

std::string Application::clipboard() {
    if (!hasWindow()) return ownClipboard();
    char* text = SDL_GetClipboardText();
    // SDL hands over memory that the caller must free, so the text is copied first. A null would
    // not do for a string.
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}
void Application::setClipboard(const std::string& text) {
    if (!hasWindow())
        ownClipboard() = text;
    else if (SDL_SetClipboardText(text.c_str()) != 0)
        log::warning(std::string("no clipboard: ") + SDL_GetError());
}

void Application::endProcess(int status) {
    // _Exit leaves C streams unflushed, so without this the last buffered output could be lost.
    // Null means all output streams.
    std::fflush(nullptr);
    std::_Exit(status);
}

void Application::describe(ClassOf<Application>& it) {
    it.extends<Object>();
    it.abstract();
    it.staticProperty("identifier", &Application::identifier);
    it.staticProperty("version", &Application::version);
    // The plus turns the lambda into a plain function pointer.
    it.staticProperty("platform", +[] { return Platform::current; });
    it.staticProperty("isEditor", &Platform::isEditor);
    it.staticProperty("isPlaying", +[] { return true; });
    it.staticProperty("targetFrameRate", &Application::targetFrameRate, &Application::setTargetFrameRate);
    it.staticProperty("sleepTimeout", &Application::sleepTimeout, &Application::setSleepTimeout);
    it.staticProperty("qualityLevel", &Application::qualityLevel, &Application::setQualityLevel);
    it.staticProperty("backgroundLoadingPriority", &Application::backgroundLoadingPriority,
                      &Application::setBackgroundLoadingPriority);
    it.staticProperty("internetReachability", &DeviceFacts::network);
    it.function("OpenURL", &Application::open);
    it.function("Quit", &World::quit);
}
DORVO_CLASS(Application);

}  // namespace dorvo
