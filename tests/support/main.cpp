// Statics are never reset, so every test gets a process of its own: asked for several, the program starts itself once
// for each. Asked for one (--gtest_filter=Suite.Test), it runs that in place, where a debugger sees it.
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>

#include "engine/scene/World.h"
#include "engine/threads/Worker.h"

namespace {

class OneProcessEach : public testing::EmptyTestEventListener {
public:
    explicit OneProcessEach(std::vector<char*> arguments) : arguments_(std::move(arguments)) {}

    void OnTestProgramStart(const testing::UnitTest& all) override {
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
        return status == 0;
    }

    std::vector<char*> arguments_;
};

}  // namespace

int main(int argc, char** argv) {
    auto* oneProcessEach = new OneProcessEach({argv, argv + argc});
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(oneProcessEach);
    int result = RUN_ALL_TESTS();
    dorvo::Worker::joinAll(5);
    dorvo::World::end();  // closes script states too, whose memory the leak checker can't look into
    return result;
}
