#pragma once
#include "core/DorvoBehaviour.h"
#include "launch/Loading1.h"

namespace dorvo {

class Loading2;
class Loading3;
class Loading4;
class Loading5;

/// The launch, from the main scene's fourth frame to the first line of the game's scripts. It holds the stages, and
/// they hand on to each other:
///
///     Loading3     the app's and the cache's configuration, the server's from the mirrors, the start of the SDK
///       Loading2   on the way, with an empty cache: the app's configuration and script archive go into it
///     Loading1     the app's version, the lists, the patch packages, the script cache; then `enterGame`
///       Loading4   on the way, in builds that ship without their large assets: the expansion package,
///       Loading5   or the two of them
///
/// Where the bar comes to rest says who is waiting for what:
///
///     10%   Loading3, for the server's configuration; 20% when the phone has played before
///     30%   Loading3, for the SDK
///     40%   Loading1, for the patch list
///     50%   Loading1, for the check of the cached packages, or the player's yes to a large download; then the bar
///           shows how much of each package has come, from 10%
///     60%   Loading1, for the scripts of the archive; 70% for those of the packages
///     80%   the game's own scripts, to take the loading screen away
///
/// What one leaves for the next stands in the configuration records of `DorvoCore`. Every dead end is a dialog that
/// offers another try or quits.
class Loading : public DorvoBehaviour {
public:
    static void describe(ClassOf<Loading>& it);
    Loading();
    ~Loading() override;
    /// None before the main scene has started.
    static const Ref<Loading>& Instance() { return s_Loading; }

    void onStart() override;

    /// Once.
    void startGame();
    /// The script cache is filled: the scripts take over.
    void enterGame();

    /// Deletes what the launch keeps in the cache, so that the next one begins with what the app ships.
    static void removeAllCache();
    /// A file, or a folder with all in it: after a crash of the phone one may lie in the other's place. What is missing
    /// is worth no warning.
    static void deleteCached(const std::string& path);
    /// From now on the cache counts as empty.
    static void markFirstInstall();

    /// The player has chosen a download line. A running download moves there.
    void changeDomain(const std::string& address);

    // The loading screen. Scripts can keep these from it: `DorvoCore::showLoadProgressBool`.
    static void setLabelText(const std::string& text, bool stopTween);
    static void setBarValue(float value, bool tween);
    /// Whether the launch moves the bar in this region.
    static bool getProgressBool();
    /// Shows the version as it is now.
    static void showBB();
    static std::int32_t getSelectXianLuIndex();
    // The screen offers the lines when both it and their list are there.
    void onLoginUIOK();
    void onCDNsParserOK();

    // None before `startGame`.
    Ref<Loading1> ld1;
    Ref<Loading2> ld2;
    Ref<Loading3> ld3;
    Ref<Loading4> ld4;
    Ref<Loading5> ld5;

    static inline bool isFirstInstall = false;  // set it with `markFirstInstall`: the scripts have a copy

private:
    void startLoading();
    void checkShowCBByCDN();

    static Ref<Loading> s_Loading;
    static inline bool inited = false;
    bool m_cdnOK = false, m_loginUIOK = false;
};

}  // namespace dorvo
