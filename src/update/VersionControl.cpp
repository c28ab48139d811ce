/*
 * Turns the paths, addresses and names by which resources are asked for into places in the cache
 * folder or entries of update packages, and writes the cached configuration. For a package lookup,
 * resourceName strips bases and ending, and checkNewUIFile tries the rest with several folders and
 * endings in UpdateVerControl. The functions lean on shared settings in DorvoServices, DorvoCore
 * and CacheFolder, which must be set up before they are called.
 */
#include "update/VersionControl.h"

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoServices.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "resources/IDorvoLoader.h"
#include "update/UpdateVerControl.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

/// What a function has put into its last argument is its second result to scripts.
struct TwoResults {
    Value answer, argument;
};

/// Takes a base, and what stands before it, off a path. False when it isn't in there.
bool cutBase(std::string& path, const std::string& base) {
    // An empty base would be found at 0 and count as a match, so it is treated as absent.
    const std::size_t at = base.empty() ? path.npos : path.find(base);
    if (at != path.npos) path.erase(0, at + base.size());
    return at != path.npos;
}

// The added slash stops a folder from matching a longer name that begins alike: "/data/app" isn't
// cut from "/data/app2/x".
bool cutFolder(std::string& path, const std::string& folder) { return !folder.empty() && cutBase(path, folder + "/"); }

/// A resource's path below whichever base it was asked for, without its ending.
std::string resourceName(const std::string& asked) {
    std::string path = StringUtils::remove2Line(Folders::plainPath(StringUtils::remove2Line(asked)));
    const bool isLocal = cutFolder(path, Folders::packagedAssets()) || cutFolder(path, CacheFolder::path);
    // Looking for the last dot or slash finds an ending only in the last part: "ui/main.png"
    // becomes "ui/main", while "v1.2/main" stays whole.
    if (std::size_t last = path.find_last_of("./"); last != path.npos && path[last] == '.') path.erase(last);
    if (isLocal) return path;
    // Without any dot it counts as a bare name below the ui base, and path starts again from what
    // was asked. The cuts that follow each work on what the previous one left.
    if (asked.find('.') == asked.npos) path = DorvoServices::ui + asked;
    cutBase(path, DorvoServices::clientConfURL);
    cutBase(path, DorvoCore::httpVersion->res_url);
    cutBase(path, DorvoServices::getPathURL());
    return path;
}

}  // namespace

template <>
struct Convert<TwoResults> : Convert<Value> {
    static void write(Call& call, const TwoResults& results) {
        call.answer(results.answer);
        call.answer(results.argument);
    }
};

constinit Ref<Dictionary> VersionControl::dict;

std::string VersionControl::getXMLPath() { return CacheFolder::path + "/config/AppConfig.xml"; }
std::string VersionControl::getUIPath() { return CacheFolder::path; }

bool VersionControl::write(const std::string& s) {
    try {
        Files::write(getXMLPath(), s + "\n");
        return true;
    } catch (const FileError&) {
        DorvoDebug::LogWarning("createfile error", getXMLPath());
        return false;
    }
}

bool VersionControl::checkExternalFile(const std::string& s, std::string& url) {
    const std::string path = StringUtils::remove2Line(s), base = DorvoServices::getGamePathURL();
    // url is set even when no such file exists. With an empty base there is nothing to replace, so
    // the path itself is checked.
    url = base.empty() ? path : text::replace(path, base, CacheFolder::path + "/external/");
    return Files::isFile(url);
}

std::string VersionControl::checkNewUIFile(const std::string& s, const Ref<IDorvoLoader>& ld, bool& haveCach) {
    // This early way out leaves both the loader and haveCach untouched.
    if (!ToolUtils::isRelease() || !UpdateVerControl::lst_path) return s;
    const std::string name = resourceName(s);
    // At most four candidates are tried, and the first entry found wins. For "main" that starts
    // with "/main.assetbundle"; "/res/ui/" comes second.
    for (const char* folder : {"/", "/res/ui/"}) {
        for (const char* ending : {"assetbundle", StringUtils::bundleExtension}) {
            const std::string candidate = StringUtils::remove2Line(folder + name + "." + ending);
            const Ref<UpdateVerFile> entry = UpdateVerControl::getFile(candidate);
            if (!entry) continue;
            if (ld) ld->setVerFile(entry);
            haveCach = true;
            DorvoDebug::Log("本地缓存已经有文件," + candidate);
            return candidate;
        }
    }
    return s;
}

std::int32_t VersionControl::getVersion(const std::string& s) {
    // Without a slash, npos + 1 wraps to 0 and the whole text is the name. "a/b.zip?v=3" is looked
    // up as "b.zip".
    const std::string name = s.substr(s.rfind('/') + 1);
    return dict ? dict->get(name.substr(0, name.find('?'))).int32(1) : 1;
}

std::string VersionControl::removeHttp(const std::string& s) {
    const std::string& base = DorvoServices::getPathURL();
    const std::size_t at = s.find(base);
    // Only the base itself goes and text before it stays, unlike in cutBase.
    return at == s.npos ? s : std::string(s).erase(at, base.size());
}

bool VersionControl::isEqual(const std::string& url1, const std::string& url2) {
    // An empty text is found in every text, so it equals whatever it is compared with.
    return url1.find(url2) != url1.npos || url2.find(url1) != url2.npos;
}

void VersionControl::describe(ClassOf<VersionControl>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.function("getXMLPath", &getXMLPath);
    it.function("write", &write);
    it.function("getUIPath", &getUIPath);
    it.function(
        "checkExternalFile", +[](const std::string& s, std::optional<Value>) {
            std::string url;
            const bool found = checkExternalFile(s, url);
            return TwoResults{found, url};
        });
    it.function(
        "checkNewUIFile", +[](const std::string& s, Ref<Object> ld, std::optional<bool> haveCach) {
            // checkNewUIFile only ever sets this to true, so a script's own value survives when
            // nothing is found.
            bool found = haveCach.value_or(false);
            const std::string path = checkNewUIFile(s, as<IDorvoLoader>(ld), found);
            return TwoResults{path, found};
        });
    it.function("getVersion", &getVersion);
    it.function("removeHttp", &removeHttp);
    it.function("isEqual", &isEqual);
    it.variable("dict", &dict);
}
DORVO_CLASS(VersionControl);

}  // namespace dorvo
