#pragma once
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

class AssetPackage;
class DownloadHandle;
class ResTempData;
class Texture2D;
class UpdateVerFile;
class WebRequest;

/// Checks what has come, and makes of it what a request wants. What is of no use fails with an `Error` that says why.
namespace decoding {

/// The error when the server, or the network on the way to it, has answered with a page.
inline constexpr const char* webPageInstead = "a web page came in the place of the file";

/// It is the file itself, not the login page of the network in its place, and has the checksum, if one is given.
void checkBody(const Bytes& bytes, const std::string& url, const std::string& crc);
/// The same for a finished request, which has no error either.
void checkAnswer(const WebRequest& answer, const std::string& crc);
/// The same for what a worker has written.
void checkFile(const std::string& path, const std::string& url, const std::string& crc);

std::string textOf(const Bytes& bytes, const ResTempData& request);
/// In the format of the platform.
Ref<Texture2D> textureOf(DownloadHandle& download, const ResTempData& request);

/// Empty when they can't be read.
Bytes bytesOf(UpdateVerFile& entry);
/// At once: the entry of a downloaded package, or without one the file. None when it can't be opened.
Ref<AssetPackage> openPackage(const std::string& path, const Ref<UpdateVerFile>& entry,
                              const Ref<ResTempData>& request);
/// The asset for which a package without a main one is loaded: its first of the wanted type (a template or else a
/// model, when any type will do), or else its first. Empty when it has none.
std::string firstAsset(const AssetPackage& package, std::int32_t type);
/// The template of this name; failing that, one whose name ends so, or the model of this name. Empty when there is
/// none.
std::string templateNamed(const AssetPackage& package, const std::string& name);

}  // namespace decoding
}  // namespace dorvo
