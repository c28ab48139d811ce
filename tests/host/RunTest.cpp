#include <gtest/gtest.h>

#include "engine/drawing/Picture.h"
#include "engine/files/Files.h"
#include "support/Paths.h"
#include "support/Pictures.h"
#include "support/Program.h"

namespace dorvo::testing {
namespace {

// Builds and starts what players get, so it takes its time: .ci/run asks for it by name.
TEST(RunTest, DISABLED_AnEmptyPhoneComesIntoTheDressingRoom) {
    const TemporaryFolder folder;
    const ProgramRun run = runCommand(sourceFolder() + "/run",
                                      {"--headless", "--platform", "android", "--data", folder / "phone", "--size",
                                       "640x1136", "--frames", "600", "--screenshot", folder / "last.png"});
    EXPECT_EQ(run.status, 0) << run.log;
    EXPECT_EQ(run.log.find("exception: "), std::string::npos) << run.log;
    const std::optional<Picture> picture = Picture::decode(Files::read(folder / "last.png"));
    ASSERT_TRUE(picture) << run.log;
    EXPECT_TRUE(looksLike(*picture, "dressing_room", 0.05));  // she breathes, and the cat wags its tail
}

}  // namespace
}  // namespace dorvo::testing
