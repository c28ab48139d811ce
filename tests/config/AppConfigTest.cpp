#include <gtest/gtest.h>

#include "config/AppConfig2.h"
#include "config/AppConfigManager2.h"
#include "config/ConfigCache.h"
#include "engine/files/Folders.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/platform/Application.h"
#include "engine/scene/World.h"
#include "support/Paths.h"

namespace dorvo::Tolvane {
namespace {

using Manager = AppConfigManager2;

TEST(AppConfigTest, TheDevicesLanguageBecomesTheLocaleUnlessThePlayerHasChosen) {
    testing::TemporaryFolder folder;
    Folders::set({"/", folder.path(), "/", folder / "settings"});
    struct {
        const char* language;
        const char* locale;
    } cases[] = {{"zh-HK", "tw"}, {"zh-Hans-CN", "cn"}, {"ja-JP", "jp"}, {"en", ""}, {"EN-us", ""}, {"", ""}};
    for (auto& [language, locale] : cases) EXPECT_EQ(AppConfig2::DeviceLanguageToLocale(language), locale) << language;

    Ref<AppConfig2> config = create<AppConfig2>();
    config->SetupCurrentLocale("en-US");
    EXPECT_EQ(config->Locale(), "cn");
    EXPECT_EQ(Preferences::getText(AppConfig2::LOCALE_PREFS_KEY), "cn");
    config->SupportedLocales = {"cn", "en"};
    config->SetupCurrentLocale("en-US");
    EXPECT_EQ(config->Locale(), "cn");
    Preferences::removeAll();
    config->SetupCurrentLocale("en-US");
    EXPECT_EQ(config->Locale(), "en");
    config->ForcePatchUseDefaultLocale = true;
    EXPECT_EQ(config->PatchLocale(), "cn");
}

TEST(AppConfigTest, TheRemoteConfigurationIsReadByItsNames) {
    log::setPrinting(false);
    EXPECT_EQ(Manager::GetResNotifySize(), -1);
    std::string text =
        R"({"res_notify_size": "10", "res_notify_mode": "2", "report_patch": "0", "sh_version_list": "0.1,)" +
        Application::version() + R"(", "unknown": 1})";
    Manager::m_clientCfg = ClientConfig::FromJson(text);
    ASSERT_TRUE(Manager::m_clientCfg);
    EXPECT_EQ(Manager::m_clientCfg->content, text);
    EXPECT_EQ(Manager::m_clientCfg->open_third_login, "0");
    EXPECT_EQ(Manager::GetResNotifySize(), 10240);
    EXPECT_EQ(Manager::GetResNotifyMode(), ResNotifyMode::LocalAreaNetworkOnly);
    EXPECT_TRUE(Manager::GetIsAllowReportStart());
    EXPECT_FALSE(Manager::GetIsAllowReportPatch());
    EXPECT_TRUE(Manager::GetIsInReviewState());
    Manager::m_clientCfg->sh_version_list = Application::version() + "1";
    EXPECT_FALSE(Manager::GetIsInReviewState());
    for (const char* bad : {"", "[1]", "{\"res_url\": "}) EXPECT_FALSE(ClientConfig::FromJson(bad)) << bad;
}

TEST(AppConfigTest, AFieldOfAnotherKindDoesntCostTheOthers) {
    log::setPrinting(false);
    std::string warnings;
    int listener = log::listen([&](const log::Line& line) { warnings += line.message + ";"; });
    Ref<ClientConfig> config = ClientConfig::FromJson(
        R"({"enable_pay": true, "voice_state": false, "res_version": 12, "open_third_login": [1], "unknown": {},
            "res_url": "r"})");
    log::stopListening(listener);
    ASSERT_TRUE(config);
    EXPECT_EQ(config->enable_pay + config->voice_state + config->res_version + config->res_url, "1012r");
    EXPECT_EQ(config->open_third_login, "0");
    EXPECT_EQ(warnings, "ClientConfig: open_third_login is no text, and is passed over;");
}

TEST(AppConfigTest, VersionsAndAddresses) {
    struct {
        const char* first;
        const char* second;
        int order;
    } cases[] = {{"1.10.0", "1.9.5", 1}, {"1.2.3", "1.2.4", -1}, {"1.2.3", "1.2.3", 0}, {"1.2", "1.2.0", 0}};
    for (auto& [first, second, order] : cases) EXPECT_EQ(Manager::CheckVersion(first, second), order) << first;
    EXPECT_EQ(Manager::FixProtocol("https://a.b/c"), "http://a.b/c");
    Manager::m_bUseHttps = true;
    EXPECT_EQ(Manager::FixProtocol("a.b/c"), "https://a.b/c");
}

TEST(ConfigCacheTest, FilesAreFoundByTheirOwnName) {
    Ref<ConfigCache> cache = SceneObject::make("ConfigCache")->add<ConfigCache>();
    Ref<TextAsset> file = create<TextAsset>(Bytes(), "items");
    cache->setTextAsset("key", file);
    EXPECT_THROW(cache->setTextAsset("key", file), ArgumentError);
    EXPECT_FALSE(cache->getTextAsset("items"));
    cache->parser();
    EXPECT_EQ(cache->getTextAsset("items"), file);
    EXPECT_FALSE(cache->getTextAsset("key"));
    DorvoXMLCache::dispose2();
    World::frame();
    EXPECT_FALSE(cache);
}

}  // namespace
}  // namespace dorvo::Tolvane
