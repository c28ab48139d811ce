#include <signal.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Application.h"
#include "engine/platform/NativeSide.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundMixer.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"
#include "host/InputRecording.h"
#include "host/Options.h"
#include "host/Start.h"
#include "host/Window.h"

using namespace dorvo;

namespace {

std::atomic<bool> isInterrupted = false;

/// Ctrl-C and `kill` quit as the window's button does. A script that never returns can't keep the program: the same
/// signal again ends it at once, and the alarm does after a while.
void quitOnSignals() {
    struct sigaction action{};
    action.sa_flags = SA_RESETHAND | SA_RESTART;
    action.sa_handler = [](int) {
        constexpr unsigned secondsToQuit = 10;
        isInterrupted = true;
        alarm(secondsToQuit);
    };
    for (int number : {SIGINT, SIGTERM}) sigaction(number, &action, nullptr);
}

/// Waits for the moment of the next frame. A frame that took too long is not made up for.
void keepFrameRate() {
    using Steady = std::chrono::steady_clock;
    static Steady::time_point next;
    auto length = std::chrono::duration_cast<Steady::duration>(
        std::chrono::duration<double>(1.0 / std::max(Application::targetFrameRate(), 1)));
    next = std::max(next + length, Steady::now());
    std::this_thread::sleep_until(next);
}

void writeScreenshot(const std::string& path) {
    Files::write(path, Screen::picture().toPng());
    log::information("the last frame is in " + path);
}

/// Runs until somebody quits or the wanted number of frames is over.
void runFrames(Options& options, InputRecording* recording) {
    int width = Application::windowWidth(), height = Application::windowHeight();
    Screen::setSize(width, height);
    std::unique_ptr<Window> window;
    if (!options.headless) {
        window = Window::open(width, height);
        if (!window) {
            log::information("there is no display: this runs for a few seconds without a window");
            if (options.frames == 0) options.frames = 5 * Application::targetFrameRate();
            if (options.screenshot.empty())  // other users have left theirs
                options.screenshot =
                    std::filesystem::temp_directory_path() / ("dorvo-" + std::to_string(getuid()) + ".png");
        } else if (!SoundMixer::open()) {
            log::information("there is no sound device");
        }
    }
    Input::setSource([&] {
        if (window) window->poll(&isInterrupted);
        if (recording) recording->poll();
    });
    while (!World::isQuitting()) {
        World::frame();
        if (window) window->show();
        if (isInterrupted || (options.frames > 0 && Clock::frame() >= options.frames)) World::quit();
        // The game may ask for another size; a player who has chosen one keeps it.
        if (options.width == 0 && (width != Application::windowWidth() || height != Application::windowHeight())) {
            width = Application::windowWidth(), height = Application::windowHeight();
            window ? window->resize(width, height) : Screen::setSize(width, height);
        }
        if (window || options.step == 0) keepFrameRate();
    }
    Input::setSource(nullptr);
}

void sayWhatLives() {
    std::vector<LivingCount> living = livingObjects();
    for (const LivingCount& one : living)
        std::fprintf(stderr, "still living: %zu %s\n", one.count, one.className.c_str());
    if (living.empty()) std::fputs("nothing is left living\n", stderr);
}

}  // namespace

int main(int count, char** arguments) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // what scripts print appears at once, also in a pipe or a file
    Options options;
    std::unique_ptr<InputRecording> recording;
    try {
        options = Options::read({arguments + 1, arguments + count});
        Platform::current = options.platform;
        if (!options.sdk.empty()) NativeSide::load(options.sdk);
        if (!options.input.empty()) recording = std::make_unique<InputRecording>(options.input);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "dorvo: %s\n", error.what());
        return 2;
    }
    if (options.help) return std::fputs(Options::helpText(), stdout) < 0;

    quitOnSignals();
    int status = 0;
    try {
        start(options);
        runFrames(options, recording.get());
        if (!options.screenshot.empty()) writeScreenshot(options.screenshot);
    } catch (const std::exception& error) {
        log::exception("dorvo", error);
        status = 1;
    }

    Application::sparesProcess = options.living || status != 0;
    World::callQuitHooks();
    if (!Worker::joinAll(5)) Application::endProcess(status);  // what they still use must stay
    World::end();
    SoundMixer::close();
    if (options.living) sayWhatLives();
    return status;
}
