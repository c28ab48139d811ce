/*
 * Turns named files into the bytes of an update, in memory: a folder is read into names and
 * contents, scripts go into a zip with a password, files into a package, and finished packages
 * into a JSON list with their sizes and checksums. A package is an optional script archive, an
 * index and the file bodies, in that order. Names are checked on the way, and a refused one throws
 * before any result is returned.
 */
#include "Writers.h"

#include <algorithm>
#include <set>

#include "engine/data/Checksum.h"
#include "engine/data/Compression.h"
#include "engine/data/Json.h"
#include "engine/data/Zip.h"
#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo::packing {
namespace {

void append(Bytes& bytes, std::string_view more) { bytes.insert(bytes.end(), more.begin(), more.end()); }

// The length takes four bytes, the lowest first: 300 bytes are preceded by 2C 01 00 00.
void appendWithLength(Bytes& bytes, std::string_view more) {
    for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<std::uint8_t>(more.size() >> shift));
    append(bytes, more);
}

/// The archive cuts a name at its first dot and a package only at ".lua": they must agree on which module it is.
void checkScriptName(const std::string& name) {
    // The ending is tested first, so the subtraction can't go below zero. "ui/Login.lua" has 12
    // characters and its first dot at 8, which fits; "ui/a.b.lua" has it at 4 instead of 6 and is
    // refused.
    if (!name.ends_with(".lua") || name.find('.') != name.size() - 4)
        throw ArgumentError(name + ": a script's path has one dot, that of \".lua\"");
}

std::string pathInPackage(const std::string& name) {
    // The index joins its entries with "|" and puts "," before the size, so either of them in a
    // path would break the entries apart.
    if (name.find_first_of(",|\r\n\t") != name.npos)
        throw ArgumentError(name + ": a path in a package has no \",\", \"|\", tab or line break");
    const std::string path = name.starts_with('/') ? name : "/" + name;
    if (!path.ends_with(".lua")) return text::toLower(path);
    checkScriptName(name);
    return path;
}

// "0_12.pkg" is cut to "0_12", then to "12", and gives 12. What is no number counts as 0 and is
// refused.
std::int32_t patchOf(const std::string& name) {
    std::string_view number = std::string_view(name).substr(0, name.find('.'));
    if (number.starts_with("0_")) number.remove_prefix(2);
    const std::int32_t patch = text::to<std::int32_t>(number).value_or(0);
    if (patch < 1) throw ArgumentError(name + ": a package is named like \"5.pkg\" or \"0_5.pkg\"");
    return patch;
}

}  // namespace

NamedFiles readFolder(const std::string& folder, std::string_view ending) {
    // Paths are cut by the root's length, so "res" must lose its last slash to leave "/ui/a.png"
    // of "res/ui/a.png". With that leading slash "/." also finds hidden names at the top level.
    std::string root = folder;
    while (root.size() > 1 && root.ends_with('/')) root.pop_back();
    NamedFiles files;
    for (const Ref<FileEntry>& file : Files::list(root, true)) {
        const std::string path = file->path.substr(root.size());
        if (file->isFolder || !path.ends_with(ending) || path.find("/.") != path.npos) continue;
        files.push_back({path.substr(1), std::string(view(Files::read(file->path)))});
    }
    return files;
}

Bytes scriptArchive(const NamedFiles& scripts, const std::string& password) {
    if (password.empty()) throw ArgumentError("the script archive needs a password: Secret_Key in PackConfig.data");
    if (scripts.empty()) throw ArgumentError("there are no scripts");
    ZipWriter archive(password);
    for (const NamedFile& script : scripts) {
        checkScriptName(script.name);
        archive.add(script.name, script.content);
    }
    return archive.finish();
}

Bytes package(const NamedFiles& files, const PackageForm& form) {
    std::set<std::string> paths;
    std::string index;
    Bytes bodies;
    for (const NamedFile& file : files) {
        const std::string path = pathInPackage(file.name);
        // Compared as they are written: "A.png" and "a.png" both become "/a.png" and can't share a
        // package.
        if (!paths.insert(path).second) throw ArgumentError(path + " would be in the package twice");
        const std::size_t start = bodies.size();
        if (path.ends_with(".lua"))
            append(bodies, view(compression::gzip(file.content)));
        else
            append(bodies, file.content);
        if (bodies.size() - start > INT32_MAX) throw ArgumentError(path + " is too large for a package");
        // The size is that of the stored body, for a script after compression. No offset is
        // written: a body begins after the sum of the sizes before it, so index and bodies must
        // keep the same order.
        index += (index.empty() ? "" : "|") + path + "," + std::to_string(bodies.size() - start);
    }
    Bytes whole;
    // Without an archive not even a zero length is written, so a reader has to know which form it
    // gets.
    if (!form.scriptArchive.empty()) appendWithLength(whole, view(form.scriptArchive));
    if (form.isSubPkg)
        appendWithLength(whole, index);
    else
        appendWithLength(whole, view(compression::gzip(index)));
    append(whole, view(bodies));
    return whole;
}

ListedPackage ListedPackage::of(const std::string& name, std::string_view content) {
    return {name, std::ssize(content), checksum::crc32(content)};
}

std::string patchList(const std::vector<ListedPackage>& packages) {
    // Stays 0 for an empty list; "1.pkg", "2.pkg" and "0_2.pkg" give 2.
    std::int32_t highest = 0;
    Ref<List> items = create<List>();
    for (const ListedPackage& one : packages) {
        if (one.size > UINT32_MAX) throw ArgumentError(one.name + " is too large for the patch list");
        highest = std::max(highest, patchOf(one.name));
        items->items.push_back(
            json::object({{"Name", one.name}, {"Size", std::to_string(one.size)}, {"Crc", std::to_string(one.crc)}}));
    }
    return json::write(json::object({{"MaxVersion", std::to_string(highest)}, {"Patch", items}})) + "\n";
}

}  // namespace dorvo::packing
