/*
 * Loads each resource the content source names and builds each scene file without waking its
 * objects, and fails if anything is missing, broken or logged on the way.
 */
#include <gtest/gtest.h>

#include "engine/assets/AssetSource.h"
#include "engine/assets/Resources.h"
#include "engine/assets/SceneFile.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/script/EngineClasses.h"
#include "script/FrameworkClasses.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

TEST(ContentTest, EverythingThatShipsCanBeLoaded) {
    registerEngineClasses();
    registerFrameworkClasses();
    Folders::set({"", "", testing::contentFolder(), ""});
    std::string logged;
    log::listen([&](const log::Line& line) { logged += line.message + "\n"; });
    for (const std::string& name : Resources::source()->names())
        EXPECT_TRUE(Resources::load(name, classOf<Object>())) << name;
    for (const Ref<FileEntry>& file : Files::list(testing::contentFolder() + "/scenes")) {
        // Success throws as well, so both outcomes end in the same comparison: a scene that builds
        // gives "all is well", and one that doesn't shows the text of its own error in the
        // failure.
        try {
            SceneObject::Assembly assembly;  // nothing wakes up
            EXPECT_FALSE(SceneFile(Files::readText(file->path)).build(assembly, *Resources::source()).empty());
            throw FormatError("all is well");
        } catch (const Error& error) {
            EXPECT_STREQ(error.what(), "all is well");
        }
    }
    EXPECT_EQ(logged, "");
}

}  // namespace
}  // namespace dorvo
