// Statics are never reset, so every test gets a process of its own: asked for several, the program starts itself once
// for each. Asked for one (--gtest_filter=Suite.Test), it watches over that one, and a debugger sees it in place.
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <fstream>
#include <iostream>

#include "engine/log/Log.h"
#include "engine/platform/Application.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "support/Errors.h"

namespace {

std::atomic<bool> areErrorsExpected = false;

void failForErrors(const dorvo::log::Line& line) {
    if (line.kind != dorvo::log::Kind::exception || areErrorsExpected) return;
    ADD_FAILURE() << "logged an exception: " << line.message << "\n" << line.stack;
}

bool succeeded(int status) { return WIFEXITED(status) && WEXITSTATUS(status) == 0; }

/// Lets a test count as passed only when it has said so itself. Its process's status alone doesn't tell: whatever
/// quits on the way, a phone's app for one, may well answer 0.
class Verdict {
public:
    /// Goes on in a new process, and ends this one as that ends.
    void await() {
        if (isDebugged()) return;
        void* shared = mmap(nullptr, sizeof *passed_, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        if (shared == MAP_FAILED) std::abort();
        passed_ = static_cast<bool*>(shared);
        std::cout << std::flush;
        pid_t parent = getpid(), child = fork();
        if (child == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);  // with the time limit of whoever runs the tests
            if (getppid() != parent) _exit(1);
            return;
        }
        int status = -1;
        waitpid(child, &status, 0);
        if (!*passed_ && succeeded(status)) std::cout << "the test has ended its process before its verdict\n";
        if (WIFSIGNALED(status)) std::cout << "the test was ended by signal " << WTERMSIG(status) << "\n";
        std::cout << std::flush;
        _exit(*passed_ && succeeded(status) ? 0 : 1);
    }
    void passed() {
        if (passed_) *passed_ = true;
    }

private:
    static bool isDebugged() {
        std::ifstream status("/proc/self/status");
        for (std::string word; status >> word;)
            if (word == "TracerPid:") return status >> word && word != "0";
        return false;
    }

    bool* passed_ = nullptr;  // seen by both processes
};
Verdict verdict;

class OneProcessEach : public testing::EmptyTestEventListener {
public:
    explicit OneProcessEach(std::vector<char*> arguments) : arguments_(std::move(arguments)) {}

    void OnTestProgramStart(const testing::UnitTest& all) override {
        if (all.test_to_run_count() == 1) verdict.await();
        if (all.test_to_run_count() < 2) return;
        std::string failed;
        for (int i = 0; i < all.total_test_suite_count(); ++i) {
            const testing::TestSuite& suite = *all.GetTestSuite(i);
            for (int j = 0; j < suite.total_test_count(); ++j) {
                std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(j)->name();
                if (suite.GetTestInfo(j)->should_run() && !passes(name)) failed += "failed: " + name + "\n";
            }
        }
        std::cout << (failed.empty() ? "all " + std::to_string(all.test_to_run_count()) + " passed\n" : failed);
        std::exit(failed.empty() ? 0 : 1);
    }

private:
    bool passes(const std::string& name) const {
        std::string filter = "--gtest_filter=" + name;
        std::vector<char*> arguments = arguments_;
        arguments.insert(arguments.end(), {filter.data(), nullptr});
        pid_t child;
        int status = -1;
        if (posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, arguments.data(), environ) == 0)
            waitpid(child, &status, 0);
        return succeeded(status);
    }

    std::vector<char*> arguments_;
};

}  // namespace

void dorvo::testing::expectErrors() { areErrorsExpected = true; }

int main(int argc, char** argv) {
    auto* oneProcessEach = new OneProcessEach({argv, argv + argc});
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(oneProcessEach);
    dorvo::Application::sparesProcess = true;  // also a phone's test is to reach its verdict and the leak check
    dorvo::log::listen(failForErrors);
    int result = RUN_ALL_TESTS();
    dorvo::Worker::joinAll(5);
    dorvo::World::end();  // closes script states too, whose memory the leak checker can't look into
    if (testing::UnitTest::GetInstance()->Failed()) return 1;  // also what a worker has found only now
    if (result == 0) verdict.passed();
    return result;
}
