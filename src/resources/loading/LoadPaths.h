#pragma once
#include <string>

namespace dorvo {

class ResTempData;

/// How a plain loader gets at a resource.
enum class LoadWay {
    builtIn,
    webPicture,  // a web request that decodes it too
    webText,
    fetch,        // anything else into memory, from the web or a file
    webToFile,    // through the group loader
    webByWorker,  // to a file, through the download pool
    package,      // a file, or an entry of a downloaded package
    readArchive,  // for the script cache
    unzipToFolder,
    copyFile,
    readText
};

/// The rules by which both loaders read and rewrite the paths of a request.
namespace paths {

// For what `StringUtils::getTypeByURL` answers.
inline bool isImage(const std::string& type) { return type == "jpg" || type == "jpeg" || type == "png"; }
inline bool isSound(const std::string& type) { return type == "ogg" || type == "mp3" || type == "amr"; }
inline bool isText(const std::string& type) { return type == "xml" || type == "txt" || type == "json"; }
inline bool isArchive(const std::string& type) { return type == "zip" || type == "pkg"; }

/// Put together from a name that was empty: the ending of packages follows a slash at once, with its dot or without.
bool lacksName(const std::string& url, bool withDot);
/// What is listed as depending on the language is taken from the region's folder.
void applyLanguage(ResTempData& request);
/// For the path of a template in the region's folder: the same without that folder, when the region has no such
/// template of its own and the app has one for all. So a region needs no copies of the dialogs that ship.
std::string orShared(const std::string& path);
/// Whoever plays a phone with loose scripts needn't have made the packages yet: then the built-in resource stands in.
bool isLeftUnpacked(const std::string& path);
/// What is listed as kept belongs to the scene of the UI.
void applyKeepList(ResTempData& request);
bool isNeverLoaded(const std::string& url);
/// The package of the UI that stands in for the request's resource. The url becomes its name.
std::string toUiPackage(ResTempData& request);

/// For a request whose url leads to `address`.
LoadWay wayOf(const ResTempData& request, const std::string& address);
/// For a picture, a sound or a text on this device.
LoadWay wayOfFile(const std::string& type);
/// How the log names a way, which tells its readers the kind of build too.
const char* tagOf(LoadWay way, const std::string& address);
/// Nothing is made of what comes: it only has to lie at the request's place.
bool isFileTheResult(const ResTempData& request, const std::string& address);

}  // namespace paths
}  // namespace dorvo
