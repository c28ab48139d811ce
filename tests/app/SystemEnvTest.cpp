#include <gtest/gtest.h>

#include "app/SystemEnv.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

TEST(SystemEnvTest, OnlyAnAndroidPhoneKnowsItsModel) {
    for (Platform::Kind platform : {Platform::Kind::iphone, Platform::Kind::android}) {
        Platform::current = platform;
        SceneObject::make("environment")->add<SystemEnv>();
        World::frame();
        bool isAndroid = platform == Platform::Kind::android;
        EXPECT_EQ(SystemEnv::model().find(" / ") != std::string::npos, isAndroid) << SystemEnv::model();
        EXPECT_EQ(SystemEnv::getNetWorkType() == -1, !isAndroid);
    }
}

TEST(SystemEnvTest, EveryFactHasItsLine) {
    DeviceFacts::set("deviceName", "Ann's");
    std::vector<std::string> lines = text::split(SystemEnv::getSystemInfo(), "\n");
    ASSERT_EQ(lines.size(), 16);
    EXPECT_EQ(lines[4], "deviceName:Ann's");
    EXPECT_EQ(lines[15].substr(0, 9), "screen:w=");
}

}  // namespace
}  // namespace dorvo
