#include "config/AppConfig2.h"

#include <algorithm>

#include "engine/files/Preferences.h"

namespace dorvo::Tolvane {

constinit Ref<AppConfig2> AppConfig2::instance;
constinit std::vector<Callback<void()>> AppConfig2::LocaleChanged;

void AppConfig2::Deinitialize() {
    if (instance) instance->destroy();
    instance = nullptr;
}

std::string AppConfig2::DeviceLanguageToLocale(const std::string& lang) {
    if (lang.starts_with("zh-")) {
        for (const char* simplified : {"zh-CN", "zh-Hans", "zh-CHS"})
            if (lang.starts_with(simplified)) return "cn";
        return "tw";
    }
    constexpr std::pair<const char*, const char*> locales[] = {
        {"en-", "en"}, {"ja-", "jp"}, {"ko-", "kr"}, {"fr-", "fr"}, {"de-", "de"}, {"vi-", "vn"}, {"th-", "th"}};
    for (auto& [prefix, locale] : locales)
        if (lang.starts_with(prefix)) return locale;
    return "";
}

void AppConfig2::SetupCurrentLocale(const std::string& deviceLanguage) {
    auto offers = [&](const std::string& locale) {
        return std::find(SupportedLocales.begin(), SupportedLocales.end(), locale) != SupportedLocales.end();
    };
    currentLocale = Preferences::getText(LOCALE_PREFS_KEY);
    if (offers(currentLocale)) return;
    currentLocale = DeviceLanguageToLocale(deviceLanguage);
    if (!offers(currentLocale)) currentLocale = DefaultLocale;
    Preferences::setText(LOCALE_PREFS_KEY, currentLocale);
}

void AppConfig2::describe(ClassOf<AppConfig2>& it) {
    it.extends<Asset>();
    it.field("DefaultLocale", &AppConfig2::DefaultLocale);
    it.field("SupportedLocales", &AppConfig2::SupportedLocales);
    it.field("UseAppUpdate", &AppConfig2::UseAppUpdate);
    it.field("UseResUpdate", &AppConfig2::UseResUpdate);
    it.field("UseServerListUpdate", &AppConfig2::UseServerListUpdate);
    it.field("UseHttps", &AppConfig2::UseHttps);
    it.field("ForcePatchUseDefaultLocale", &AppConfig2::ForcePatchUseDefaultLocale);
    it.field("UseLog", &AppConfig2::UseLog);
    it.field("UseOBB", &AppConfig2::UseOBB);
    it.field("UseGamePermissionUI", &AppConfig2::UseGamePermissionUI);
    it.field("AndroidUseInternalStorage", &AppConfig2::AndroidUseInternalStorage);
    it.field("PCUsePreRelease", &AppConfig2::PCUsePreRelease);
    it.field("PCSkipMountPatches", &AppConfig2::PCSkipMountPatches);
    it.field("EditorSkipUpdate", &AppConfig2::EditorSkipUpdate);
    it.field("SkipUpdateForReview", &AppConfig2::SkipUpdateForReview);
    it.field("PCSkipUpdateServerList", &AppConfig2::PCSkipUpdateServerList);
    it.field("StartupFPS", &AppConfig2::StartupFPS);
    it.field("StartupLockScreen", &AppConfig2::StartupLockScreen);
    it.field("commendVersion", &AppConfig2::commendVersion);
    it.field("DomainList", &AppConfig2::DomainList);
    it.field("ResDebugServer", &AppConfig2::ResDebugServer);
    it.field("ResDebugVFS", &AppConfig2::ResDebugVFS);
    it.field("ResDebugAssets", &AppConfig2::ResDebugAssets);
    it.property("currentLocale", &AppConfig2::currentLocale);
    it.property("productCode", &AppConfig2::productCode);
    it.variable("instance", &AppConfig2::instance);
}

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::AppConfig2);
}
