/*
 * Puts file work behind static functions that scripts reach by the names registered in describe.
 * The functions pass paths on to Files, often with a check in front, and differ in what becomes of
 * an error: a console warning, a log line, silence, or a throw to the caller. The recursive
 * listings gather in one shared list, which getAllFile and getAllDirectory empty before they fill
 * it. Besides the file work, a JSON patch list is turned into XML here.
 */
#include "base/DorvoIO.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "base/Crc32.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "core/DorvoDebug.h"
#include "engine/assets/Resources.h"
#include "engine/data/Json.h"
#include "engine/data/Xml.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/FileStream.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/Application.h"

namespace dorvo {
namespace {

namespace fs = std::filesystem;

/// Runs one step; what goes wrong is a warning on the engine's console.
template <class F>
void warned(F&& step) {
    // Only the engine's own errors stop here; any other exception passes through to the caller.
    try {
        step();
    } catch (const Error& error) {
        log::warning(error.what());
    }
}

// Deletes the files first, then each subfolder by calling itself, and last the folder. Every
// nested call has its own guard, so an error inside one subfolder becomes a warning there and its
// neighbours are still visited.
void deleteOnDesktop(const std::string& folder, bool onlyFiles) {
    warned([&] {
        std::vector<Ref<FileEntry>> entries = Files::list(folder);
        for (const Ref<FileEntry>& entry : entries)
            if (!entry->isFolder) Files::remove(entry->path);
        if (onlyFiles) return;
        for (const Ref<FileEntry>& entry : entries) {
            if (!entry->isFolder) continue;
            if (fs::is_symlink(entry->path))
                Files::remove(entry->path);  // the link, not what it leads to
            else
                deleteOnDesktop(entry->path, false);
        }
        // This removes only an empty folder. Whatever could not be deleted inside makes it fail,
        // so the folders above such a leftover stay as well.
        std::error_code error;
        if (!fs::remove(Files::systemPath(folder), error)) throw FileError(folder, error);
    });
}

void startNothing(const std::string& name) { log::warning("DorvoIO." + name + ": scripts can't start programs"); }

}  // namespace

// The plus turns the lambda into a plain function pointer. With constinit the compiler refuses any
// start-up work here, so the order in which source files are initialised can't matter.
constinit FirstUse<List> DorvoIO::allFile_a(+[] { return create<List>(); });
// CopyDirectory puts an extension in lower case before it looks here, so an entry needs its dot
// and small letters to match.
const std::vector<std::string> DorvoIO::copyFileExt_a{
    ".jpg", ".png", ".xml", ".txt", std::string(".") + StringUtils::bundleExtension, ".lua", ".cs", ".wav", ".mp3",
    ".ogg", ".dll", ".mp4", ".jpeg"};

bool DorvoIO::exitFile(const std::optional<std::string>& path) { return path && Files::isFile(*path); }
bool DorvoIO::exitDir(const std::optional<std::string>& path) { return path && Files::isFolder(*path); }
// Compares text only: the cache path may stand anywhere in the argument, and nothing has to exist
// on disk.
bool DorvoIO::exitFile2(const std::string& path) { return path.find(CacheFolder::path) != path.npos; }
std::int64_t DorvoIO::getFileSize(const std::string& path) { return Files::size(path); }
// Whole kibibytes, rounded down: 1023 bytes give 0 and 2047 give 1.
std::int32_t DorvoIO::getFileSizeByK(const std::string& path) { return Value(Files::size(path) / 1024).int32(); }

std::optional<Bytes> DorvoIO::readFileByte(const std::string& path) {
    // A missing file is an ordinary answer and leaves no log line; the catch below is for files
    // that are there but fail to be read.
    if (!Files::isFile(path)) return std::nullopt;
    try {
        return Files::read(path);
    } catch (const Error& error) {
        DorvoDebug::Log(error.what());
        return std::nullopt;
    }
}

Bytes DorvoIO::FileStreamToByte(FileStream& stream, std::int32_t) {
    Bytes bytes = stream.read();
    stream.close();
    return bytes;
}

std::string DorvoIO::LoadFile(const std::string& path) {
    try {
        // The temporary is opened only to learn whether that works, and is gone at the end of the
        // statement. The real read comes after the try, so an error there reaches the caller.
        File(path, File::Mode::read);
    } catch (const Error&) {
        DorvoDebug::Log("path not exist,", path);
        return {};
    }
    return Files::readText(path);
}

std::string DorvoIO::readFile(const std::string& path) { return Files::isFile(path) ? Files::readText(path) : ""; }

void DorvoIO::CreateFile(const std::string& path, const std::string& info, bool append, bool exist) {
    // This test comes before the choice between adding and emptying, so with `exist` an existing
    // file stays untouched even when `append` is set.
    if (exist && Files::isFile(path)) return;
    try {
        append ? Files::append(path, info + "\n") : Files::write(path, info + "\n");
    } catch (const Error&) {
        DorvoDebug::LogWarning("createfile error", path);
    }
}

void DorvoIO::CreateFileByByte(const std::string& path, const Bytes& bytes) {
    try {
        Files::write(path, bytes);
    } catch (const Error& error) {
        DorvoDebug::LogWarning(error.what());
    }
}

void DorvoIO::writeFile(const std::string& text, const std::string& path) { Files::write(path, text); }

void DorvoIO::writeLines(const std::vector<std::string>& lines, const std::string& path) {
    // The lines \"a\" and \"b\" become \"\\na\\nb\\n\"; without lines, the file still holds one
    // line break.
    std::string content = "\n";
    for (const std::string& line : lines) content += line + "\n";
    Files::write(path, content);
}

void DorvoIO::writeSyncFile(const std::string& text, const std::string& path) {
    std::string ascii;
    // Works on UTF-16 units, so a character outside the basic plane leaves two question marks and
    // an accented letter one. No line break is added; callers bring their own.
    for (char16_t unit : text::toUnits(text)) ascii += unit < 0x80 ? static_cast<char>(unit) : '?';
    Files::append(path, ascii);
}

void DorvoIO::writePng(const std::string& resource, const std::string& path) {
    // Checked before the picture is loaded and encoded, which would be wasted work for a file that
    // is there.
    if (Files::isFile(path)) return;
    Files::write(path, Resources::load<Texture2D>(resource)->toPng());
}

void DorvoIO::writePngBytes(const Bytes& bytes, const std::string& path) { Files::write(path, bytes); }

void DorvoIO::createDirectory(const std::string& path) {
    if (Files::isFile(path)) return;
    Files::createFolder(path);
    // Adds the owner's rights and keeps the other bits. The error code is taken and ignored,
    // because a folder that belongs to someone else may refuse the change and still be usable.
    std::error_code notOurs;
    fs::permissions(Files::systemPath(path), fs::perms::owner_all, fs::perm_options::add, notOurs);
}

bool DorvoIO::DeleteFile(const std::optional<std::string>& path) {
    bool deleted = false;
    // exitFile also rules out a missing path, so the optional can be read here. If the removal
    // throws, the assignment never happens and the answer stays false.
    if (exitFile(path)) warned([&] { deleted = Files::remove(*path); });
    return deleted;
}

void DorvoIO::DeleteDir(const std::string& path, bool onlyDelFile) {
    // Desktops delete step by step with warnings. A phone hands the whole folder to Files in one
    // call, or removes the direct files one by one, where the first error silently ends the loop.
    if (!ToolUtils::isPhone()) return deleteOnDesktop(path, onlyDelFile);
    try {
        if (!onlyDelFile && Files::isFolder(path)) Files::remove(path);
        if (onlyDelFile && Files::isFolder(path))
            for (const Ref<FileEntry>& entry : Files::list(path))
                if (!entry->isFolder) Files::remove(entry->path);
    } catch (const Error&) {
        // A phone goes on without a word.
    }
}

void DorvoIO::copyFile(const std::string& from, const std::string& to) {
    if (!Files::isFile(from)) return log::warning("copyFile,not find," + from);
    // Stands outside the try: a target folder that can't be made throws to the caller, while a
    // failed copy is only logged.
    createDirectory(Files::above(to));
    try {
        Files::copy(from, to);
    } catch (const Error& error) {
        DorvoDebug::LogWarning(error.what());
    }
}

void DorvoIO::CopyDirectory(const std::string& from, const std::string& to, bool isMove, bool include) {
    if (!Files::isFolder(from)) return;
    // Listed first: the target may lie inside.
    std::vector<Ref<FileEntry>> entries = Files::list(from);
    Files::createFolder(to);
    for (const Ref<FileEntry>& entry : entries) {
        // Skips folders too, and with them everything below.
        if (StringUtils::isChinaChar(entry->name())) continue;
        std::string target = to + "/" + entry->name();
        // Folders are entered whatever `include` says, since the extension list is for files only.
        if (entry->isFolder) {
            CopyDirectory(entry->path, target, isMove, include);
            continue;
        }
        // Lower case lets \".PNG\" match the \".png\" of the list.
        std::string extension = text::toLower(entry->extension());
        if (include && std::find(copyFileExt_a.begin(), copyFileExt_a.end(), extension) == copyFileExt_a.end())
            continue;
        if (!isMove)
            Files::copy(entry->path, target);
        else if (Files::exists(target))
            throw FileError(target, std::make_error_code(std::errc::file_exists));
        else
            Files::move(entry->path, target);
    }
}

// The new name may not be taken by a file or a folder. Success isn't reported, and a failed move
// is swallowed.
void DorvoIO::changeDictName(const std::string& path, const std::string& newPath) {
    if (!Files::isFolder(path) || Files::exists(newPath)) return;
    try {
        Files::move(path, newPath);
    } catch (const Error&) {
        // Whoever needs to know looks at the new path.
    }
}

void DorvoIO::changeFileName(const std::string& path, const std::string& newPath) {
    if (!Files::isFile(path) || Files::exists(newPath)) return;
    try {
        Files::move(path, newPath);
    } catch (const Error&) {
        // Whoever needs to know looks at the new path.
    }
}

const Ref<List>& DorvoIO::getAllFile(const std::string& folder, const std::vector<std::string>& extensions) {
    // The listing functions only append, so without this the result would still hold the previous
    // one. Holders of the returned list see it change too, as it is the same object.
    allFile_a->items.clear();
    ListFiles(folder, extensions);
    return allFile_a;
}

const Ref<List>& DorvoIO::getAllDirectory(const std::string& folder) {
    allFile_a->items.clear();
    listDirectory(folder);
    return allFile_a;
}

void DorvoIO::ListFiles(const std::string& folder, const std::vector<std::string>& extensions) {
    if (!Files::isFolder(folder)) return;
    for (const Ref<FileEntry>& entry : Files::list(folder, true)) {
        // The text \".meta\" counts anywhere in the name, so \"a.meta.txt\" is left out as well.
        if (entry->isFolder || entry->name().find(".meta") != std::string::npos) continue;
        // Extensions are compared exactly, unlike in CopyDirectory: a request for \".png\" doesn't
        // find \".PNG\".
        if (extensions.empty() ||
            std::find(extensions.begin(), extensions.end(), entry->extension()) != extensions.end())
            allFile_a->items.push_back(entry);
    }
}

void DorvoIO::listDirectory(const std::string& folder) {
    if (!Files::isFolder(folder)) return;
    for (const Ref<FileEntry>& entry : Files::list(folder, true))
        if (entry->isFolder) allFile_a->items.push_back(entry);
}

std::string DorvoIO::getDesktopPath() {
    // Without HOME the result is \"/Desktop\"; a null pointer must not reach the string
    // constructor.
    const char* home = std::getenv("HOME");
    return std::string(home ? home : "") + "/Desktop";
}

void DorvoIO::openFole(const std::string& path) { Application::open(path); }

std::string DorvoIO::getFileCRC(const std::string& path) { return CRC::Crc32().createCRC(path); }

// Reads the list under \"Patch\" or \"Package\" and writes a Patch element for each entry in
// either case. Packages carry further attributes.
std::string DorvoIO::convertPatchesJSONToXML(const std::string& content, bool uesPatch) {
    // Serves twice: as the whole answer when there are no entries, and as the skeleton that is
    // parsed and filled below.
    static constexpr const char* none = "<?xml version=\"1.0\"?><Patches MaxVersion=\"0\"></Patches>";
    Ref<Dictionary> patches = json::parse(content).as<Dictionary>();
    Ref<List> items = patches->get(uesPatch ? "Patch" : "Package").as<List>();
    if (!items || items->items.empty()) return none;

    pugi::xml_document document = xml::parse(none);
    pugi::xml_node root = document.document_element();
    root.attribute("MaxVersion") = patches->get("MaxVersion").toText().c_str();
    for (const Value& value : items->items) {
        Ref<Dictionary> item = value.as<Dictionary>();
        pugi::xml_node patch = root.append_child("Patch");
        auto add = [&](const char* attribute, const std::string& text) {
            patch.append_attribute(attribute) = text.c_str();
        };
        for (const char* name : {"Name", "Size", "Crc"}) add(name, item->get(name).toText());
        // Patches end here with three attributes; what follows is for packages only.
        if (uesPatch) continue;
        add("byteSize", item->get("Size").toText());
        // A version that is missing as text or \"0\" leaves the attribute out.
        if (std::string version = item->get("ver").toText(); !version.empty() && version != "0") add("ver", version);
        std::string segments;
        if (Ref<List> crcs = item->get("SegCrc").as<List>())
            for (const Value& crc : crcs->items) segments += (segments.empty() ? "" : "|") + crc.toText();
        if (!segments.empty()) add("SegCrc", segments);
    }
    return xml::write(document, false);
}

void DorvoIO::describe(ClassOf<DorvoIO>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("FileStreamToByte", &DorvoIO::FileStreamToByte);
    it.function("readFileByte", &DorvoIO::readFileByte);
    it.function("writePng", &DorvoIO::writePng);
    it.function("writePngBytes", &DorvoIO::writePngBytes);
    it.function("exitFile", &DorvoIO::exitFile);
    it.function("exitFile2", &DorvoIO::exitFile2);
    it.function("exitDir", &DorvoIO::exitDir);
    it.function("CreateFile", &DorvoIO::CreateFile);
    it.function("getFileSize", &DorvoIO::getFileSize);
    it.function("getFileSizeByK", &DorvoIO::getFileSizeByK);
    it.function("CreateFileByByte", &DorvoIO::CreateFileByByte);
    it.function("LoadFile", &DorvoIO::LoadFile);
    it.function("DeleteFile", &DorvoIO::DeleteFile);
    it.function("DeleteDir", &DorvoIO::DeleteDir);
    it.function("openFole", &DorvoIO::openFole);
    it.function("createDirectory", &DorvoIO::createDirectory);
    // Scripts pass the extensions as separate arguments after the folder. They are gathered into
    // one vector, and a call without them lists all files.
    it.function(
        "getAllFile", +[](const std::string& folder, Arguments extensions) {
            std::vector<std::string> texts;
            for (const Value& extension : extensions) texts.push_back(extension.toText());
            return DorvoIO::getAllFile(folder, texts);
        });
    it.function("getAllDirectory", &DorvoIO::getAllDirectory);
    it.function("getDesktopPath", &DorvoIO::getDesktopPath);
    it.function("copyFile", &DorvoIO::copyFile);
    it.function("CopyDirectory", &DorvoIO::CopyDirectory);
    it.function("writeLines", &DorvoIO::writeLines);
    it.function("changeDictName", &DorvoIO::changeDictName);
    it.function("changeFileName", &DorvoIO::changeFileName);
    // These three names stay callable with whatever arguments a script gives, and answer with a
    // warning only.
    it.function("runCmd", +[](Arguments) { startNothing("runCmd"); });
    it.function("runShell", +[](Arguments) { startNothing("runShell"); });
    it.function("runCmdTortoiseSvn", +[](Arguments) { startNothing("runCmdTortoiseSvn"); });
    it.function("writeSyncFile", &DorvoIO::writeSyncFile);
    it.function("writeFile", &DorvoIO::writeFile);
    it.function("readFile", &DorvoIO::readFile);
    it.function("readFileNoBom", &DorvoIO::readFileNoBom);
    it.function("openfile", &DorvoIO::openfile);
    it.function("getFileCRC", &DorvoIO::getFileCRC);
    it.function("convertPatchesJSONToXML", &DorvoIO::convertPatchesJSONToXML);
    it.variable("flag1", &DorvoIO::flag1);
    it.variable("allFile_a", &DorvoIO::allFile_a);
    it.variable("utf8", &DorvoIO::utf8);
}
DORVO_CLASS(DorvoIO);

}  // namespace dorvo
