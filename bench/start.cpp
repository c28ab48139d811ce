// How long it takes from the start of the process to the call of `GameMain.Start`, without a window, and where the time
// goes. Every run is a process of its own; the figures are medians, in milliseconds. Starts with a server run at the
// game's 30 frames a second, as players have them.
//
//     bench_start [RUNS [MIB]]     9 runs, and a package of 32 MiB
#include "host/Start.h"

#include <curl/curl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <vector>

#include "config/DorvoEngConfig.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "launch/Loading.h"
#include "support/ContentServer.h"

using namespace dorvo;

namespace {

// The names go by index with the moments that run() sends. A new step needs a name here and a
// moment there, as measure() reads exactly this many numbers.
constexpr const char* steps[] = {"the program is loaded", "the first scene stands", "the launch begins",
                                 "the update stage begins", "GameMain.Start was called"};
// In milliseconds, so two minutes, counted from the first moment of the child.
constexpr double patience = 120e3;

// The monotonic clock is shared by all processes of the machine, so the parent can subtract its
// own reading from one of the child. 2 s and 500,000 ns give 2000.5.
double milliseconds() {
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

// Sorts its own copy. An even count gives the upper of the two middle values, the third of four;
// an empty list has none, so at least one run is needed.
double median(std::vector<double> times) {
    std::ranges::sort(times);
    return times[times.size() / 2];
}

/// Starts the app and writes down the moment of each step.
int run(int answers, const std::vector<std::string>& arguments) {
    std::vector<double> moments{milliseconds()};
    log::setPrinting(false);
    const Options options = Options::read(arguments);
    start(options);
    moments.push_back(milliseconds());
    // Each condition is asked only after the one before it has held, which is why the second can
    // use Loading::Instance() and ld1 without a test.
    const std::function<bool()> reached[] = {[] { return Loading::Instance() && Loading::Instance()->ld1; },
                                             [] { return !Loading::Instance()->ld1->appVer.empty(); },
                                             [] { return DorvoEngConfig::scriptsStarted; }};
    double nextFrame = 0;
    for (const auto& isReached : reached) {
        while (!isReached()) {
            // Ends without an answer, which the parent notices as a read that comes up short.
            if (milliseconds() > moments[0] + patience) _exit(1);
            // With a step given in the options the frames follow each other without a pause. The
            // first frame doesn't wait either, as nextFrame is still 0.
            if (double wait = nextFrame - milliseconds(); wait > 0 && options.step == 0) usleep(wait * 1000);
            // Counted from the beginning of the frame, so its work is part of the 33.3 ms, and a
            // slow frame is followed at once by the next.
            nextFrame = milliseconds() + 1000.0 / 30;
            World::frame();
        }
        moments.push_back(milliseconds());
    }
    // Leaves without running destructors or the shutdown of the app, which aren't measured.
    _exit(write(answers, moments.data(), sizeof(double) * moments.size()) > 0 ? 0 : 1);
}

void measure(const char* title, int runs, std::vector<std::string> arguments, const std::function<void()>& prepare) {
    // The program's name, a mark that tells a reader what this process is, and a place for the
    // number of the pipe, filled in for each run.
    arguments.insert(arguments.begin(), {"bench_start", "--answer", ""});
    std::vector<double> times[std::size(steps)];
    for (int i = 0; i < runs; ++i) {
        prepare();
        int answers[2];
        if (pipe(answers) != 0) std::exit(1);
        // The pipe stays open across execv, so its number in words is enough for the child to
        // write to it.
        arguments[2] = std::to_string(answers[1]);
        std::vector<char*> words;
        for (std::string& word : arguments) words.push_back(word.data());
        words.push_back(nullptr);
        double last = milliseconds();
        if (fork() == 0) {
            execv("/proc/self/exe", words.data());
            // Reached only if execv fails. A plain exit would run the parent's exit handlers in
            // the copy.
            _exit(1);
        }
        // While the parent holds this end, a child that dies without an answer would leave the
        // read below waiting forever.
        close(answers[1]);
        double moments[std::size(steps)];
        if (read(answers[0], moments, sizeof moments) != sizeof moments) throw Error("the game didn't start");
        close(answers[0]);
        wait(nullptr);
        // Turns moments into durations: with a start at 100 and moments 105 and 112, the steps
        // took 5 and 7.
        for (std::size_t step = 0; step < std::size(steps); ++step)
            times[step].push_back(moments[step] - std::exchange(last, moments[step]));
    }
    std::printf("%s\n", title);
    // A sum of medians, which can differ from the median of the whole times.
    double sum = 0;
    for (std::size_t step = 0; step < std::size(steps); ++step) {
        std::printf("%8.1f  until %s\n", median(times[step]), steps[step]);
        sum += median(times[step]);
    }
    std::printf("%8.1f  in all\n\n", sum);
}

double plainDownload(const std::string& url, const std::string& path) {
    const double begin = milliseconds();
    std::FILE* file = std::fopen(path.c_str(), "wb");
    CURL* transfer = curl_easy_init();
    curl_easy_setopt(transfer, CURLOPT_URL, url.c_str());
    // Without this an error page of the server would count as a download.
    curl_easy_setopt(transfer, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(transfer, CURLOPT_WRITEDATA, file);
    if (curl_easy_perform(transfer) != CURLE_OK) throw Error("the plain download failed");
    curl_easy_cleanup(transfer);
    std::fclose(file);
    return milliseconds() - begin;
}

}  // namespace

int main(int count, char** arguments) {
    // By hand there are at most two arguments, so a count above three means a child started by
    // measure().
    if (count > 3) return run(std::atoi(arguments[2]), {arguments + 3, arguments + count});
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    // Text that is no number reads as 0 and is raised to 1, since a median needs a value.
    const int runs = count > 1 ? std::max(std::atoi(arguments[1]), 1) : 9;
    const std::size_t mib = count > 2 ? std::max(std::atoi(arguments[2]), 1) : 32;

    testing::ContentServer server;
    testing::TemporaryFolder data;
    server.publish();
    measure("Loose scripts, frames as fast as they come", runs,
            {"--step", "0.0333", "--scripts", server.what.scripts, "--data", data / "loose"}, [] {});

    server.resource("ballast.txt", testing::noise(mib << 20));
    const std::string package = server.publishPatch().patches + "/0_1.pkg";
    const std::vector<std::string> installed{"--content", server.app(), "--data", data / "phone"};
    measure("An empty phone, and the package to fetch", runs, installed, [&] { Files::remove(data / "phone"); });
    // Relies on the measurement before it, whose last run has left the folder filled.
    measure("Nothing to update", runs, installed, [] {});

    std::vector<double> plain;
    for (int i = 0; i < runs; ++i) plain.push_back(plainDownload(server.http.url(package), data / "plain"));
    std::printf("%8.1f  for a plain download of that package\n", median(plain));
}
