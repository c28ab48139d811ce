#pragma once
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/object/Callback.h"

namespace dorvo::Tolvane {

/// The data asset "appconfig": the languages that a build offers, and what it updates.
class AppConfig2 : public Asset {
public:
    static constexpr const char* APP_CONFIG_NAME = "appconfig";
    static constexpr const char* LOCALE_PREFS_KEY =
        "Tolvane.AppConfig.CurrentLocale";  // the chosen locale's preference
    static constexpr const char* ALL_SUPPORTED_LOCALES[] = {"cn", "tw", "en", "jp", "kr", "fr", "de", "vn", "th"};
    static void describe(ClassOf<AppConfig2>& it);

    /// None until one is set.
    static const Ref<AppConfig2>& Instance() { return instance; }
    static void Initialize(const std::string& productCode, const std::string& deviceLanguage) {}
    static void Deinitialize();

    /// The locale of a language tag with its region, such as "zh-HK"; empty for any other.
    static std::string DeviceLanguageToLocale(const std::string& lang);
    /// The player's choice if the build offers it, else the device's language, else the default. It is kept.
    void SetupCurrentLocale(const std::string& deviceLanguage);
    const std::string& Locale() const { return currentLocale; }
    const std::string& PatchLocale() const { return ForcePatchUseDefaultLocale ? DefaultLocale : currentLocale; }
    const std::string& ProductCode() const { return productCode; }

    std::string DefaultLocale = "cn";
    std::vector<std::string> SupportedLocales{"cn"};
    bool UseAppUpdate = true, UseResUpdate = true, UseServerListUpdate = true;
    bool UseHttps = false;
    bool ForcePatchUseDefaultLocale = false;
    bool UseLog = true;
    bool UseOBB = false;
    bool UseGamePermissionUI = false;
    bool AndroidUseInternalStorage = true;
    bool PCUsePreRelease = true, PCSkipMountPatches = true;
    bool EditorSkipUpdate = false, SkipUpdateForReview = false, PCSkipUpdateServerList = false;
    std::int32_t StartupFPS = 30;
    bool StartupLockScreen = true;  // the screen stays awake
    std::string commendVersion = "0.0.0";
    std::vector<std::string> DomainList;
    std::string ResDebugServer = "127.0.0.1:8081";
    bool ResDebugVFS = false, ResDebugAssets = false;
    std::string currentLocale;
    std::string productCode;

    static Ref<AppConfig2> instance;
    static std::vector<Callback<void()>> LocaleChanged;
};

}  // namespace dorvo::Tolvane
