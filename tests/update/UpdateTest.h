/*
 * Sets up a test over a temporary folder: the cache and the settings lie in it, the clock goes in
 * fixed steps of 0.25, and the classes are registered before a test makes objects of them.
 */
#pragma once
#include <gtest/gtest.h>

#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoServices.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"
#include "script/FrameworkClasses.h"
#include "support/ContentServer.h"
#include "support/Frames.h"
#include "update/VersionListVO.h"

namespace dorvo::testing {

/// A release build with an empty cache, before anything has started.
class UpdateTest : public ::testing::Test {
protected:
    UpdateTest() {
        Folders::set({contentFolder(), cache, contentFolder(), folder / "settings"});
        CacheFolder::path = DorvoServices::cacheFold = cache;
        Clock::setStep(0.25);
        log::setPrinting(false);
        registerEngineClasses();
        registerFrameworkClasses();
    }
    /// Writes a package into the cache, and answers its path.
    std::string package(const std::string& name, const packing::NamedFiles& files,
                        const packing::PackageForm& form = {}) const {
        Files::write(packages + "/" + name, packing::package(files, form));
        return packages + "/" + name;
    }

    TemporaryFolder folder;
    // `folder` has to be declared first, since both paths are made from it while the members are
    // initialised; the constructor's body then uses `cache`.
    const std::string cache = folder / "cache", packages = cache + "/update/1.0.0";
};

}  // namespace dorvo::testing
