/*
 * Decides how a plain loader gets at a resource, and rewrites urls for the region and for the
 * packages of the UI. The choice of a way starts at `wayOf`, which asks about the built-in flag,
 * packages, the web, media without an ending and archives, in this order, and leaves the rest to
 * `wayOfFile`. Nothing is remembered here: the rules read the request and the global settings
 * afresh, so the same request can get another answer once a setting changes. Some of the rewriting
 * rules change the request itself, so their order matters to the caller.
 */
#include "resources/loading/LoadPaths.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "engine/assets/AssetKinds.h"
#include "engine/assets/Resources.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "resources/DorvoLoader.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/EngObjectEnum.h"
#include "script/ClassUtils.h"
#include "script/LuaConst.h"
#include "update/VersionControl.h"

namespace dorvo::paths {
namespace {

bool contains(const std::string& text, const std::string& piece) { return text.find(piece) != std::string::npos; }

// A piece counts wherever it stands in the url. An empty list matches nothing, but an empty piece
// in it would match every url.
bool containsAny(const std::string& url, const std::vector<std::string>& pieces) {
    return std::ranges::any_of(pieces, [&](const std::string& piece) { return contains(url, piece); });
}

LoadWay wayFromWeb(const ResTempData& request, const std::string& type) {
    // A place for the file outweighs its type: a "png" with a `clientURL` goes to disk, and only
    // without one is it decoded straight from the web.
    if (!request.clientURL.empty()) return DorvoLoader::load_flag2 ? LoadWay::webByWorker : LoadWay::webToFile;
    return isImage(type) ? LoadWay::webPicture : isText(type) ? LoadWay::webText : LoadWay::fetch;
}

LoadWay wayOfArchive(const ResTempData& request, const std::string& address) {
    if (request.unziptoCache) return LoadWay::readArchive;
    if (request.clientURL.empty()) return LoadWay::fetch;
    if (StringUtils::getTypeByURL(request.clientURL).empty()) return LoadWay::unzipToFolder;
    return contains(address, "jar:file://") ? LoadWay::fetch : LoadWay::copyFile;
}

/// On a desktop. What the file is called doesn't matter then.
bool isMediaFile(const ResTempData& request, const std::string& address) {
    if (request.type != EngObjectEnum::Texture2D_t && request.type != EngObjectEnum::AudioClip_t) return false;
    // Outside a release, a built-in resource of the same name and type goes before the file on
    // disk. A release doesn't ask.
    const bool isBuiltIn = !ToolUtils::isRelease() &&
                           Resources::source()->has(request.getValue2(), ClassUtils::getEngObjType(request.type));
    return !isBuiltIn && Files::isFile(Folders::plainPath(address));
}

bool isBuiltInTemplate(const std::string& path) { return Resources::source()->has(path, classOf<SceneObject>()); }

// Cuts one ending at most, the first in the list that fits, so a name with two of them keeps the
// inner one.
std::string packedName(const std::string& path) {
    const std::string name = text::toLower(path);
    for (const AssetKind& kind : assetKinds())
        if (name.ends_with(kind.extension)) return name.substr(0, name.size() - kind.extension.size());
    return name;
}

std::string uiPackageOf(const std::string& name) {
    return StringUtils::remove2Line(DorvoServices::ui + "/" + name + "." + StringUtils::bundleExtension);
}

/// Among the downloaded packages, or those of the app.
bool isPacked(const std::string& path) {
    bool isDownloaded = false;
    // Asked with the path as it stands, whereas the app's own package is sought under the lowered
    // name without its ending.
    VersionControl::checkNewUIFile(path, nullptr, isDownloaded);
    const std::string file = uiPackageOf(packedName(path));
    return isDownloaded || Files::isFile(Folders::plainPath(DorvoServices::getPhoneUrl(file)));
}

}  // namespace

bool lacksName(const std::string& url, bool withDot) {
    // For an ending "x", "/ui/.x" is caught with the dot and "/ui/x" without it. The piece is
    // sought anywhere in the url, not just at its end, and the other ending counts only with its
    // dot.
    const std::string lead = withDot ? "/." : "/";
    return contains(url, lead + StringUtils::bundleExtension) ||
           (withDot && contains(url, lead + StringUtils::otherBundleExtension));
}

void applyLanguage(ResTempData& request) {
    // With a `res_v` of "en_", "/res/bundle/a" becomes "/res/en_bundle/a". A listed url without
    // that folder stays as it is.
    if (!DorvoVer::isCN() && containsAny(request.url, DorvoLoader::resLang))
        request.url = text::replace(request.url, "/res/bundle/", "/res/" + DorvoVer::res_v + "bundle/");
}

std::string orShared(const std::string& path) {
    if (DorvoVer::res_v.empty() || !path.starts_with(DorvoVer::res_v)) return path;
    const std::string shared = path.substr(DorvoVer::res_v.size());
    // With a `res_v` of "en/", "en/shop" becomes "shop" only if the app has "shop" built in and
    // "en/shop" is neither built in nor packed. The search for a package comes last and is skipped
    // when the others have settled it.
    return isBuiltInTemplate(shared) && !isBuiltInTemplate(path) && !isPacked(path) ? shared : path;
}

bool isLeftUnpacked(const std::string& path) { return !LuaConst::looseScripts.empty() && !isPacked(path); }

void applyKeepList(ResTempData& request) {
    if (containsAny(request.url, DorvoLoader::keepCachels)) request.scene = DorvoSceneEnum::scene50;
}

bool isNeverLoaded(const std::string& url) { return containsAny(url, DorvoLoader::noLoaderls); }

std::string toUiPackage(ResTempData& request) {
    // The url has to change first, because the address is put together from it.
    request.url = packedName(request.url);
    return uiPackageOf(request.url);
}

LoadWay wayOf(const ResTempData& request, const std::string& address) {
    if (request.userResourcesLoad) return LoadWay::builtIn;
    const bool isWeb = StringUtils::isHTTP(address);
    // Packages are told apart before the type is looked at, so for them neither `clientURL` nor
    // the media rules count.
    if (StringUtils::isBundle(address)) return isWeb ? LoadWay::fetch : LoadWay::package;
    const std::string type = StringUtils::getTypeByURL(address);
    if (isWeb) return wayFromWeb(request, type);
    if (type.empty() && isMediaFile(request, address)) return LoadWay::fetch;
    return isArchive(type) ? wayOfArchive(request, address) : wayOfFile(type);
}

LoadWay wayOfFile(const std::string& type) {
    if (isImage(type) || isSound(type)) return LoadWay::fetch;
    // A "txt" is read directly outside a release and in the Windows player, and fetched in any
    // other release. Kinds that are not listed are taken as built in only outside a release.
    if (!ToolUtils::isRelease()) return isText(type) ? LoadWay::readText : LoadWay::builtIn;
    return ToolUtils::isWinPlayer() ? LoadWay::readText : LoadWay::fetch;
}

const char* tagOf(LoadWay way, const std::string& address) {
    const bool isRelease = ToolUtils::isRelease();
    switch (way) {
        case LoadWay::builtIn: return "load123:";
        case LoadWay::package: return isRelease ? "load6:" : ToolUtils::isPC() ? "load455:" : "load4:";
        case LoadWay::readArchive: return "load7:";
        case LoadWay::unzipToFolder: return isRelease ? "load72:" : "load333:";
        case LoadWay::copyFile: return "load73:";
        case LoadWay::readText: return isRelease ? "load22:" : "load2:";
        default: break;
    }
    // What is left are the fetches and the web ways, which are told apart by address and build,
    // not by `way`.
    if (StringUtils::isHTTP(address)) return StringUtils::isBundle(address) ? "load5:" : "load1:";
    if (isArchive(StringUtils::getTypeByURL(address))) return "load99:";
    if (!isRelease) return "load12:";
    return ToolUtils::isWinPlayer() ? "load125:" : contains(address, "jar:file://") ? "load9:" : "load8:";
}

bool isFileTheResult(const ResTempData& request, const std::string& address) {
    if (request.clientURL.empty() || request.unziptoCache || request.userResourcesLoad) return false;
    const std::string type = StringUtils::getTypeByURL(address);
    // From a device, or for a package, only an archive counts. From the web, a "png" still has to
    // become a picture unless `onlyDownload` is set, while an unlisted kind such as "bin" is done
    // once it lies there.
    if (!StringUtils::isHTTP(address) || StringUtils::isBundle(address)) return isArchive(type);
    return request.onlyDownload || !(isImage(type) || isSound(type) || isText(type));
}

}  // namespace dorvo::paths
