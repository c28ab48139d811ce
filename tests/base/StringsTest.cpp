#include <gtest/gtest.h>

#include "base/Strings.h"
#include "config/DorvoLang.h"
#include "config/PackConfig.h"
#include "engine/files/Folders.h"
#include "engine/object/ClassOf.h"
#include "script/FrameworkClasses.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

TEST(StringsTest, TheAppShipsItsTextsAndItsConfiguration) {
    Folders::set({.packagedAssets = dorvo::testing::contentFolder()});
    registerFrameworkClasses();
    EXPECT_EQ(DorvoLang::s1, "");
    DorvoLang::Init();
    EXPECT_EQ(DorvoLang::s200, "OK");
    EXPECT_NE(DorvoLang::s31.find("\n"), std::string::npos);
    EXPECT_EQ(DorvoLang::s24, "s24");  // nobody shows it
    EXPECT_EQ(Strings::Instance(), Strings::Instance());
    EXPECT_EQ(PackConfig::GetInstance()->Secret_Key.size(), 13u);
}

TEST(StringsTest, WithoutATableTheKeysShow) {
    DorvoLang::Init();
    EXPECT_EQ(DorvoLang::s1 + DorvoLang::s700, "s1s700");
    Strings::Instance()->UpdateData({"a"}, {"one℅two℅"});
    EXPECT_EQ(Strings::Instance()->Get("a"), "one\ntwo\n");
    EXPECT_EQ(Strings::Instance()->Get("b"), "b");
}

}  // namespace
}  // namespace dorvo
