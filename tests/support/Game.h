#pragma once
#include <string>

#include "engine/platform/Platform.h"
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

/// Goes on as another device. The first scene has noted whether the game runs in an editor, so that changes too.
void playOn(Platform::Kind device);

}  // namespace dorvo::testing
