#pragma once
#include <gtest/gtest.h>

#include "config/DorvoCore.h"
#include "engine/assets/Resources.h"
#include "engine/assets/SceneFile.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"
#include "scene/SceneStage.h"
#include "script/FrameworkClasses.h"
#include "support/Paths.h"

namespace dorvo::testing {

/// An empty world at the high render level, with the built-in resources. A frame takes an eighth of a second. A test
/// fails when it leaves something in `errors`.
class WorldFixture : public ::testing::Test {
protected:
    WorldFixture() {
        registerEngineClasses();
        registerFrameworkClasses();
        Folders::set({folder / "data", folder / "files", contentFolder(), folder / "settings"});
        Clock::setStep(0.125);
        Screen::setSize(120, 120);
        DorvoCore::renderLevel = 3;
        listener_ = log::listen([this](const log::Line& line) {
            if (line.kind >= log::Kind::error) errors += line.message + "\n";
        });
    }
    void TearDown() override {
        log::stopListening(listener_);
        EXPECT_EQ(errors, "");
    }

    static Ref<SceneObject> build(const std::string& description) {
        SceneObject::Assembly assembly;
        return SceneFile(description).build(assembly, *Resources::source()).front();
    }
    static void frames(int count) {
        for (int i = 0; i < count; ++i) World::frame();
    }
    static Picture drawn() { return Screen::draw(), Screen::picture(); }

    TemporaryFolder folder;
    SceneStage stage;
    std::string errors;

private:
    int listener_;
};

}  // namespace dorvo::testing
