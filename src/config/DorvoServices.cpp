/*
 * Works out the resource root of the running platform once and derives the other folders from it.
 * init calls getGamePathURL, keeps the answer in PathURL, and builds lua, res and ui on top, so
 * later calls of getGamePathURL return the stored root. The platform, the pack configuration and
 * the desktop login type have to be settled before init, since it reads them while choosing.
 */
#include "config/DorvoServices.h"

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "engine/files/Folders.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "services/DorvoLuaUtil.h"

namespace dorvo {
namespace {

std::string platformLetter() {
    if (ToolUtils::isIphone()) return "i";
    if (ToolUtils::isAndroid()) return "a";
    return ToolUtils::isWinPlayer() || ToolUtils::isMacEditor() ? "p" : "";
}

/// The resources beside a desktop editor's project.
std::string desktopRoot() {
    // Drops the last two parts of the data path: "/work/game/client/Assets" becomes "/work/game".
    // A path without a slash stays whole, as rfind then gives npos.
    std::string root = Folders::data();
    for (int i = 0; i < 2; ++i) root = root.substr(0, root.rfind('/'));
    return StringUtils::remove2Line(root + "/resources/packages/" + platformLetter() + "/");
}

/// The line for the log, and in an editor for its console too.
template <class... A>
void report(const A&... values) {
    DorvoDebug::Log(values...);
    if (ToolUtils::isEditor()) DorvoDebug::Log3(values...);
}

}  // namespace

void DorvoServices::init() {
    paltype = platformLetter();
    server = desktopRoot();
    config = "config/";
    // Must come before lua, res and ui, which start with it. A second init finds it filled and
    // keeps the old root.
    PathURL = StringUtils::remove2Line(getGamePathURL());
    lua = StringUtils::remove2Line(PathURL + "/lua/");
    bound_res = res = StringUtils::remove2Line(PathURL + "/res/");
    res_res = sound_res = "res/";
    ui = StringUtils::remove2Line(res + "ui/");
    cacheFold = CacheFolder::path;
    // Needs config from above. With platType 2 or 3 the result is "config/AppConfig_z", otherwise
    // "config/AppConfig".
    version = config + (DorvoVer::loginSDKfromPC() ? "AppConfig_z" : "AppConfig");

    report("PathURL:", PathURL);
    report("cacheFold:", cacheFold);
    report("config:", config);
    report("res:", res);
    DorvoDebug::Log("ui:", ui);
    report("streamingAssetsPath", Folders::packagedAssets());
    report("persistentDataPath", Folders::persistentData());
}

// The order decides: the desktop folder is tried before the Mac editor and the Windows player, and
// forcePC skips it so that those two get the packaged path. Where nothing matches, the result is
// empty and the next call tries again.
std::string DorvoServices::getGamePathURL() {
    if (!PathURL.empty()) return PathURL;
    if (ToolUtils::isAndroid()) return DorvoLuaUtil::getAndroidPath();
    if (ToolUtils::isPC() && !DorvoCore::forcePC()) return desktopRoot();
    if (ToolUtils::isMacEditor() || ToolUtils::isIphone()) return DorvoLuaUtil::getIOSPath();
    return ToolUtils::isWinPlayer() ? Folders::packagedAssets() + "/" : "";
}

std::string DorvoServices::getPhoneUrl(const std::string& address) {
    std::string path = text::replace(StringUtils::remove2Line(address), "jar:file://", "");
    path = text::replace(path, "!/assets/", "!assets/");
    if (ToolUtils::isIphone() || ToolUtils::isMacEditor()) path = text::replace(path, "file:///", "/");
    return path;
}

// Scripts reach PathURL here only through getPathURL; paltype and server are not published.
void DorvoServices::describe(ClassOf<DorvoServices>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("getPathURL", &DorvoServices::getPathURL);
    it.function("getDataPath", &DorvoServices::getDataPath);
    it.function("getGamePathURL", &DorvoServices::getGamePathURL);
    it.function("init", &DorvoServices::init);
    it.function("getPhoneUrl", &DorvoServices::getPhoneUrl);
    it.variable("cacheFold", &DorvoServices::cacheFold);
    it.variable("version", &DorvoServices::version);
    it.variable("config", &DorvoServices::config);
    it.variable("res", &DorvoServices::res);
    it.variable("ui", &DorvoServices::ui);
    it.variable("lua", &DorvoServices::lua);
    it.variable("serverListURL", &DorvoServices::serverListURL);
    it.variable("serverListURL2", &DorvoServices::serverListURL2);
    it.variable("serverListStr", &DorvoServices::serverListStr);
    it.variable("clientConfURL", &DorvoServices::clientConfURL);
    it.variable("loginURL", &DorvoServices::loginURL);
    it.variable("serverdynDataURL", &DorvoServices::serverdynDataURL);
    it.variable("bound_res", &DorvoServices::bound_res);
    it.variable("res_res", &DorvoServices::res_res);
    it.variable("sound_res", &DorvoServices::sound_res);
}
DORVO_CLASS(DorvoServices);

}  // namespace dorvo
