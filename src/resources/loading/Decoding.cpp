/*
 * Judges what a load has brought and turns it into a text, a texture or an open package. The
 * checks share one order: first the head is searched for a web page, then the checksum is compared
 * if the caller gave one, and a failure throws with its reason. The functions that make something
 * do not repeat these checks, so a caller who wants them has to run them first. The searches by
 * name at the end answer with an empty name instead of throwing.
 */
#include "resources/loading/Decoding.h"

#include <algorithm>

#include "base/Crc32.h"
#include "base/DorvoIO.h"
#include "base/SEncrypt.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/net/DownloadHandle.h"
#include "engine/net/WebRequest.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "net/download/FileAnswer.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "resources/loading/BundleGroupLoader.h"
#include "script/ClassUtils.h"
#include "services/DorvoLuaUtil.h"
#include "update/UpdateVerFile.h"

namespace dorvo::decoding {
namespace {

constexpr std::size_t headSize = 256;
constexpr const char* templateEnding = ".template";

/// Only an address that names a kind of file can be told from a page.
void refusePage(std::string_view content, const std::string& url) {
    // Trimmed and lowered first, so that neither leading blanks nor capitals as in "<!DOCTYPE
    // HTML>" hide a page. Content shorter than the head is taken whole, and empty content passes.
    const std::string head = text::toLower(text::trim(text::decode(content.substr(0, headSize))));
    if ((head.starts_with("<!doctype html") || head.starts_with("<html")) && !StringUtils::getTypeByURL(url).empty())
        throw FormatError(webPageInstead);
}

// Compares texts, not numbers: "0123" and "123" count as different.
void compareCrc(const std::string& found, const std::string& wanted) {
    if (found != wanted) throw FormatError("the checksum is " + found + ", not " + wanted);
}

// The order decides: the size matters only when neither of the first two platforms fits, and then
// rgba32 needs both a size and the Windows player.
Texture2D::Format formatOfPlatform(bool hasSize) {
    if (ToolUtils::isAndroid()) return Texture2D::Format::etc2;
    if (ToolUtils::isPC()) return Texture2D::Format::dxt5;
    return hasSize && ToolUtils::isWinPlayer() ? Texture2D::Format::rgba32 : Texture2D::Format::argb32;
}

template <class Fits>
std::string firstName(const AssetPackage& package, Fits fits) {
    // The package's own order of names decides between several matches. No match gives an empty
    // name, on which the callers base their next try.
    auto found = std::ranges::find_if(package.names(), fits);
    return found == package.names().end() ? "" : *found;
}

}  // namespace

void checkBody(const Bytes& bytes, const std::string& url, const std::string& crc) {
    refusePage(view(bytes), url);
    if (!crc.empty()) compareCrc(std::to_string(Tolvane::CRC32::GetCRC32(bytes)), crc);
}

void checkAnswer(const WebRequest& answer, const std::string& crc) {
    if (!answer.error().empty()) throw Error(answer.error());
    // A status that brings no bytes is refused before the body is looked at, so an error page is
    // reported with the reason of its status.
    if (FileAnswer judged = FileAnswer::judge(answer.status(), answer.headers(), {}); !judged.hasBytes())
        throw Error(judged.why);
    checkBody(answer.bytes(), answer.url(), crc);
}

void checkFile(const std::string& path, const std::string& url, const std::string& crc) {
    // The page check reads the first 256 bytes only, however large the file is.
    refusePage(view(Files::read(path, 0, headSize)), url);
    if (!crc.empty()) compareCrc(DorvoIO::getFileCRC(path), crc);
}

std::string textOf(const Bytes& bytes, const ResTempData& request) {
    return request.isCompress4 ? SEncrypt::decrypt(bytes, request.compgress4_key, false) : text::decode(view(bytes));
}

Ref<Texture2D> textureOf(DownloadHandle& download, const ResTempData& request) {
    const bool hasSize = request.imgSizeW > 0 && request.imgSizeH > 0;
    Ref<Texture2D> texture = create<Texture2D>(1, 1, formatOfPlatform(hasSize));  // it takes the size of its picture
    if (hasSize) texture->apply(true);
    if (download.loadInto(*texture)) return texture;
    // The unpacking is a second try: a picture that loads as it came never gets here, even when
    // the request is marked as compressed. Without the mark the bytes stay empty and the load
    // fails.
    Bytes scrambled = request.isCompress2 ? download.bytes() : Bytes();
    if (!scrambled.empty() && texture->load(DorvoLuaUtil::deCompressBytes(scrambled))) return texture;
    throw FormatError("it is no picture, or damaged, too large, or in CMYK");
}

Bytes bytesOf(UpdateVerFile& entry) {
    entry.read2();
    // This shared hold is taken before `Dispose`, so the bytes outlast the entry's own hold until
    // they are copied below.
    const std::shared_ptr<const Bytes> bytes = entry.fileBy();
    if (DorvoLoader::load_flag3) entry.Dispose();
    return bytes ? *bytes : Bytes();
}

Ref<AssetPackage> openPackage(const std::string& path, const Ref<UpdateVerFile>& entry,
                              const Ref<ResTempData>& request) {
    if (!entry) return AssetPackage::open(path);
    // Opened in place, from where the entry starts within the larger file. Otherwise the entry is
    // read into memory first; `path` is used only without an entry.
    if (BundleGroupLoader::checkFlag2(request)) return AssetPackage::open(entry->updateFile, entry->start);
    return AssetPackage::open(bytesOf(*entry));
}

std::string firstAsset(const AssetPackage& package, std::int32_t type) {
    const ClassInfo& wanted = ClassUtils::getEngObjType(type);
    const bool wantsTemplate = type == EngObjectEnum::Sceneobject_t || &wanted == &classOf<Object>();
    // With the names "a.png" and "b.template", a request for any type gets "b.template". Had the
    // package neither a template nor a model, the last line would give "a.png".
    std::string name = firstName(package, [&](const std::string& own) {
        return wantsTemplate ? own.find(templateEnding) != own.npos : package.has(own, wanted);
    });
    if (name.empty() && wantsTemplate)  // a model will do
        name = firstName(package, [&](const std::string& own) { return package.has(own, classOf<SceneObject>()); });
    return name.empty() && !package.names().empty() ? package.names().front() : name;
}

std::string templateNamed(const AssetPackage& package, const std::string& name) {
    // Only the wanted name is lowered, so a package name with capitals is not found. "Shop"
    // matches "ui/shop.template" at first, but not "workshop.template", which only the looser
    // second search accepts.
    const std::string file = text::toLower(name) + templateEnding;
    std::string found =
        firstName(package, [&](const std::string& own) { return own == file || own.ends_with("/" + file); });
    if (found.empty()) found = firstName(package, [&](const std::string& own) { return own.find(file) != own.npos; });
    return found.empty() && package.has(name, classOf<SceneObject>()) ? name : found;  // a model has no template
}

}  // namespace dorvo::decoding
