#include <gtest/gtest.h>

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "config/PackConfig.h"
#include "engine/files/Folders.h"
#include "engine/files/Preferences.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"
#include "support/Paths.h"
#include "support/Script.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

TEST(ToolUtilsTest, PredicatesByPlatform) {
    using K = Platform::Kind;
    struct {
        K platform;
        const char* holds;
    } cases[] = {{K::macEditor, "mac pc"},
                 {K::windowsPlayer, "win release"},
                 {K::windowsEditor, "win editor pc"},
                 {K::iphone, "iphone phone release"},
                 {K::android, "android phone release"}};
    for (auto& [platform, holds] : cases) {
        Platform::current = platform;
        std::string found;
        std::pair<const char*, bool> predicates[] = {{"mac", ToolUtils::isMacEditor()},
                                                     {"win", ToolUtils::isWinPlayer()},
                                                     {"editor", ToolUtils::isWindowEditor()},
                                                     {"iphone", ToolUtils::isIphone()},
                                                     {"android", ToolUtils::isAndroid()},
                                                     {"phone", ToolUtils::isPhone()},
                                                     {"pc", ToolUtils::isPC()},
                                                     {"release", ToolUtils::isRelease()},
                                                     {"ipad", ToolUtils::isIpad()}};
        for (auto& [name, value] : predicates)
            if (value) found += (found.empty() ? "" : " ") + std::string(name);
        EXPECT_EQ(found, holds);
    }
    Platform::current = K::windowsEditor;
    PackConfig::GetInstance()->is_Simulate_Mobile = true;
    EXPECT_TRUE(ToolUtils::isRelease());
    EXPECT_FALSE(ToolUtils::isRelease3());
}

TEST(DorvoCoreTest, BudgetAndRecords) {
    DorvoEngConfig::targetFrameRate = 59;
    struct {
        std::int32_t configured, budget;
    } cases[] = {{0, 29}, {-5, 29}, {12, 12}};
    for (auto& one : cases) {
        DorvoCore::_clearMemSpeed = one.configured;
        EXPECT_EQ(DorvoCore::clearMemSpeed(), one.budget);
    }
    EXPECT_TRUE(DorvoCore::useNewLuaLoader());
    EXPECT_TRUE(DorvoCore::packclientVersion->isInPack);
    EXPECT_FALSE(DorvoCore::clientVersion->isInPack);
    Ref<VersionListVO> loaded = create<VersionListVO>();
    DorvoCore::httpVersion = loaded;
    EXPECT_EQ(DorvoCore::httpVersion.get(), loaded);

    EXPECT_FALSE(DorvoCore::getdelObjs());
    Ref<SceneObject> objects = SceneObject::make("delObjs");
    EXPECT_EQ(DorvoCore::getdelObjs(), &objects->transform());
}

TEST(DorvoCoreTest, ScriptsReadAndWriteTheSwitches) {
    testing::Script script;
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"DorvoCore.disposeTime1 = 9 return DorvoCore.disposeTime1 + DorvoCore.disposeTime2", "15"},
        {"DorvoCore.clientVersion.PRODUCTCODE = 'p' DorvoCore.clientVersion.PRODUCTID = '3' return DorvoCore.getKey()",
         "p_3_dv"},
        {"DorvoCore.httpVersion = nil return DorvoCore.httpVersion", ""},
        {"DorvoCore.instance:initAll() return DorvoCore.renderLevel .. tostring(DorvoCore.inited)", "3true"},
        {"DorvoCore.renderLevel = 1 DorvoCore.instance:initAll() return DorvoCore.renderLevel", "1"},
        {"return pcall(function() DorvoCore.forcePC = true end)", "False"},
    };
    for (auto& one : cases) EXPECT_EQ(script(one.chunk), one.result) << one.chunk;
}

TEST(DorvoVerTest, OnlyOneRegionLetsThePlayerChooseTheLanguage) {
    dorvo::testing::TemporaryFolder folder;
    Folders::set({.settings = folder.path()});
    EXPECT_EQ(DorvoVer::getLang(), "");
    EXPECT_EQ(DorvoVer::getSDKLanguage(), "tw");
    EXPECT_FALSE(Preferences::has("app_default_language_key"));
    struct {
        const char* region;
        const char* language;
    } regions[] = {{"KVRT_cn_cn", "cn"}, {"KVRT_kr_kr", "kr"}, {"KVRT_ja_jp", "jp"},
                   {"KVRT_vn_vn", "vn"}, {"KVRT_th_th", "th"}, {"KVRT_x", ""}};
    for (auto& one : regions) {
        DorvoVer::productCode = one.region;
        EXPECT_EQ(DorvoVer::getSDKLanguage(), one.language);
    }
}

TEST(DorvoVerTest, TheChosenLanguageIsKept) {
    dorvo::testing::TemporaryFolder folder;
    Folders::set({.settings = folder.path()});
    DorvoVer::productCode = "KVRT_us_cn";
    EXPECT_EQ(DorvoVer::getLang(), "en");
    EXPECT_EQ(Preferences::getText("app_default_language_key"), "en");
    DorvoVer::setLang("jp");
    EXPECT_EQ(DorvoVer::getLang() + DorvoVer::getSDKLanguage(), "jpjp");
    EXPECT_EQ(Preferences::getText("app_default_language_key"), "jp");
}

TEST(DorvoVerTest, PackedValuesHoldUntilOthersCome) {
    PackConfig::GetInstance()->Log_Report_URL = "https://packed";
    EXPECT_EQ(DorvoVer::updatelog_url(), "https://packed");
    DorvoVer::setUpdatelog_url("https://remote");
    EXPECT_EQ(DorvoVer::updatelog_url(), "https://remote");
    for (auto& [prefix, isChina] : {std::pair{"cn/", true}, {"cn", false}, {"CN/", false}}) {
        DorvoVer::res_v = prefix;
        EXPECT_EQ(DorvoVer::isCN(), isChina);
    }
}

TEST(DorvoServicesTest, ResourcesLieWhereThePlatformHasThem) {
    Folders::set({.data = "/home/me/game/data", .packagedAssets = "/game/assets"});
    using K = Platform::Kind;
    struct {
        K platform;
        bool playsPhone;
        const char* address;
        const char* ui;
    } cases[] = {{K::android, false, "jar:file:///home/me/game/data!/assets/", "/home/me/game/data!assets/res/ui/a"},
                 {K::iphone, false, "file:///game/assets/", "/game/assets/res/ui/a"},
                 {K::windowsPlayer, false, "/game/assets/", "/game/assets/res/ui/a"},
                 {K::windowsEditor, true, "/game/assets/", "/game/assets/res/ui/a"},
                 {K::macEditor, true, "file:///game/assets/", "/game/assets/res/ui/a"},
                 {K::macEditor, false, "/home/me/resources/packages/p/", "/home/me/resources/packages/p/res/ui/a"}};
    for (auto& one : cases) {
        Platform::current = one.platform;
        PackConfig::GetInstance()->is_Simulate_Mobile = one.playsPhone;
        DorvoServices::PathURL.clear();
        EXPECT_EQ(StringUtils::remove2Line(DorvoServices::getGamePathURL()), one.address);
        EXPECT_EQ(DorvoServices::PathURL, "");
        DorvoServices::init();
        EXPECT_EQ(DorvoServices::getPathURL(), one.address);
        EXPECT_EQ(DorvoServices::getPhoneUrl(DorvoServices::ui + "a"), one.ui);
    }
    EXPECT_EQ(DorvoServices::version, "config/AppConfig");
    testing::Script script;
    EXPECT_EQ(script("DorvoServices.loginURL = 'x' return DorvoServices.loginURL .. DorvoServices.res_res .. "
                     "DorvoServices.getDataPath()"),
              "xres//home/me/resources/packages/p/res/");
}

}  // namespace
}  // namespace dorvo
