#pragma once
#include <string>

#include "support/Paths.h"

namespace dorvo::testing {

/// The app in the test's own process: the main scene, and a folder of scripts that a test fills before its frames.
/// The scripts start in the fifth.
struct Game {
    explicit Game(double step = 0.0333);
    ~Game();
    void script(const std::string& name, const std::string& text);
    void frames(int count);

    TemporaryFolder folder;
};

}  // namespace dorvo::testing
