// How long it takes from the start of the process to the call of `GameMain.Start`, without a window, and where the time
// goes. Every run is a process of its own; the figures are medians, in milliseconds.
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <vector>

#include "config/DorvoEngConfig.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "host/Start.h"

using namespace dorvo;

constexpr const char* steps[] = {"the program is loaded", "the main scene stands", "the login screen shows",
                                 "GameMain.Start was called"};

static double milliseconds() {
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

/// Starts the app and writes down the moment of each step.
static int run(const std::string& folder, int answers) {
    std::vector<double> moments{milliseconds()};
    log::setPrinting(false);
    start(Options::read({"--headless", "--step", "0.0333", "--scripts", folder, "--data", folder}));
    moments.push_back(milliseconds());
    World::frame(), World::frame();
    moments.push_back(milliseconds());
    while (!DorvoEngConfig::scriptsStarted) World::frame();
    moments.push_back(milliseconds());
    bool written = write(answers, moments.data(), sizeof(double) * moments.size()) > 0;
    _exit(written ? 0 : 1);
}

int main(int count, char** arguments) {
    if (count == 3) return run(arguments[1], std::atoi(arguments[2]));
    char folder[] = "/tmp/dorvo-bench-XXXXXX";
    if (!mkdtemp(folder)) return 1;
    std::ofstream(std::string(folder) + "/GameMain.lua") << "GameMain = GameMain or {}\nfunction GameMain.Start() end\n";

    std::vector<double> times[std::size(steps)];
    for (int i = 0; i < 30; ++i) {
        int answers[2];
        if (pipe(answers) != 0) return 1;
        double last = milliseconds();
        if (fork() == 0) {
            execl("/proc/self/exe", arguments[0], folder, std::to_string(answers[1]).c_str(), nullptr);
            _exit(1);
        }
        close(answers[1]);
        double moments[std::size(steps)];
        if (read(answers[0], moments, sizeof moments) != sizeof moments) return 1;
        close(answers[0]);
        wait(nullptr);
        for (std::size_t step = 0; step < std::size(steps); ++step) {
            times[step].push_back(moments[step] - last);
            last = moments[step];
        }
    }
    double sum = 0;
    for (std::size_t step = 0; step < std::size(steps); ++step) {
        std::nth_element(times[step].begin(), times[step].begin() + 15, times[step].end());
        std::printf("%8.1f  until %s\n", times[step][15], steps[step]);
        sum += times[step][15];
    }
    std::printf("%8.1f  in all\n", sum);
    std::filesystem::remove_all(folder);
}
