#include "Publication.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "ResourcePackages.h"
#include "base/StringUtils.h"
#include "engine/data/Checksum.h"
#include "engine/data/Json.h"
#include "engine/data/Xml.h"
#include "engine/data/Zip.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/script/ScriptState.h"
#include "update/VersionListVO.h"

namespace dorvo::packing {
namespace {

constexpr const char* appConfigFile = "resources/config/AppConfig.xml";
constexpr const char* archiveFile = "lua/lua.zip";

Value readJson(const std::string& path) {
    try {
        return json::parse(Files::readText(path));
    } catch (const FormatError& error) {
        throw FormatError(path + ": " + error.what());
    }
}

Ref<Dictionary> readObject(const std::string& path) {
    Ref<Dictionary> object = readJson(path).as<Dictionary>();
    if (!object) throw FormatError(path + " is no JSON object");
    return object;
}

std::string textAt(const Dictionary& record, const char* key) {
    const Value value = record.get(key);
    if (!value.isText() && !value.isNumber()) throw FormatError(std::string("there is no text ") + key);
    return value.toText();
}

/// Changes exactly when the content does.
std::string tagOf(std::string_view content) { return checksum::md5(content).substr(0, 12); }

void writeIfChanged(const std::string& path, std::string_view content) {
    if (!Files::isFile(path) || view(Files::read(path)) != content) Files::write(path, content);
}

/// Absolute, and with a "/" at its end.
std::string fullFolder(const std::string& folder) {
    return (std::filesystem::weakly_canonical(std::filesystem::absolute(folder)) / "").string();
}

bool liesIn(const std::string& inner, const std::string& outer) {
    return fullFolder(inner).starts_with(fullFolder(outer));
}

/// The app holds the keys and is cleared of what doesn't belong there; the server is for everybody to read.
void checkPlaces(const Publication& what) {
    if (what.address.empty() || what.address.find("://") != what.address.npos)
        throw ArgumentError("the address is \"host\" or \"host:port\", without a scheme");
    auto keepApart = [](const std::string& a, const std::string& b) {
        if (liesIn(a, b) || liesIn(b, a)) throw ArgumentError(a + " and " + b + " must not lie in each other");
    };
    for (const std::string& source : {what.content, what.scripts}) keepApart(what.server, source);
    if (what.app.empty()) return;
    for (const std::string& other : {what.content, what.scripts, what.server}) keepApart(what.app, other);
    if (Files::isFolder(what.app) && !Files::isFile(what.app + "/" + archiveFile) && !readFolder(what.app).empty())
        throw ArgumentError(what.app + " is neither empty nor an app that was made before");
}

/// An asset package as Debian 13 used to write it, with all names marked as UTF-8. To phones it is the same.
std::string withMarkedNames(std::string package) {
    const std::pair<const char*, std::size_t> headers[] = {{"PK\3\4", 7}, {"PK\1\2", 9}};  // and where the mark is
    for (const auto& [header, place] : headers)
        for (std::size_t at = 0; (at = package.find(header, at)) != package.npos && at + place < package.size(); ++at)
            package[at + place] |= 8;
    return package;
}

/// What a server has published of one app version. Once it is saved, the packages that it names are final.
class History {
public:
    explicit History(const std::string& folder) : folder_(folder), path_(folder + "/published.json") {
        if (Files::isFile(path_))
            record_ = readObject(path_);
        else if (Files::isFile(folder + "/1.pkg"))
            throw ArgumentError(path_ + " is missing: what has changed?");
    }

    bool isNew() const { return !record_->find("files"); }

    /// Writes the next two packages if anything has changed, and answers what has.
    std::vector<std::string> add(const NamedFiles& files) {
        const Ref<Dictionary> before = record_->get("files").as<Dictionary>();
        const std::int32_t next = patch() + 1;
        // Apps that are installed from now on lack a deleted file, so it is forgotten, and a change when it comes back.
        Ref<Dictionary> present = create<Dictionary>();
        NamedFiles changed, everChanged;
        std::vector<std::string> names;
        for (const NamedFile& file : files) {
            const std::string md5 = checksum::md5(file.content);
            Ref<Dictionary> known = before ? before->get(file.name).as<Dictionary>() : nullptr;
            const std::string published = known ? known->get("md5").text() : "";
            if (published != md5 && published != checksum::md5(withMarkedNames(file.content)))
                known = json::object({{"md5", md5}, {"patch", before ? next : 0}});
            present->set(file.name, known);
            if (known->get("patch").int32() != 0) everChanged.push_back(file);
            if (known->get("patch").int32() != next) continue;
            changed.push_back(file);
            names.push_back(file.name);
        }
        record_->set("files", present);
        if (!changed.empty()) {
            writePackage(std::to_string(next) + ".pkg", changed);
            writePackage("0_" + std::to_string(next) + ".pkg", everChanged);
            record_->set("patch", next);
        }
        writeIfChanged(path_, json::write(record_));
        return names;
    }

    std::int32_t patch() const { return record_->get("patch").int32(); }

    /// Earlier whole packages too: installed apps check theirs against the list.
    std::vector<ListedPackage> packages() const {
        std::vector<ListedPackage> all;
        for (const Value& entry : listed().items) {
            const Dictionary& one = *entry.as<Dictionary>();
            all.push_back(
                {textAt(one, "name"), one.get("size").int64(), static_cast<std::uint32_t>(one.get("crc").int64())});
        }
        return all;
    }

private:
    List& listed() const { return *record_->get("packages").as<List>(); }

    void writePackage(const std::string& name, const NamedFiles& files) {
        const Bytes content = package(files);
        Files::write(folder_ + "/" + name, content);
        const ListedPackage one = ListedPackage::of(name, view(content));
        listed().items.push_back(json::object({{"name", name}, {"size", one.size}, {"crc", one.crc}}));
    }

    std::string folder_, path_;
    Ref<Dictionary> record_ = json::object({{"packages", create<List>()}});
};

/// The content's "AppConfig.xml", with the address and the version of a publication.
class AppConfig {
public:
    explicit AppConfig(const Publication& what)
        : document_(xml::parse(Files::readText(what.content + "/" + appConfigFile))) {
        attribute("CLIENTCONF") = what.address.c_str();
        if (!what.version.empty()) attribute("APPVERSION") = what.version.c_str();
        VersionListVO::getVersionNumber(version());
    }

    std::string version() const { return attribute("APPVERSION").value(); }
    /// Where a server keeps what is meant for a channel, or for a group of game servers.
    std::string folderOf(const std::string& group) const {
        return std::string("/version/") + attribute("PRODUCTCODE").value() + "/client/" + group + "/" +
               attribute("SSF").value();
    }
    std::string channel() const { return attribute("PC").value(); }
    std::string text() const { return xml::write(document_); }

private:
    pugi::xml_attribute attribute(const char* name) const {
        pugi::xml_attribute found = document_.child("AppConfig").attribute(name);
        if (!found) throw FormatError(std::string(appConfigFile) + " has no " + name);
        return found;
    }

    pugi::xml_document document_;
};

std::string downloadLines(const std::string& addresses) {
    std::string lines;
    int number = 0;
    for (const std::string& address : text::split(addresses, ","))
        lines += ",线路 Line " + std::to_string(++number) + "$" + address;
    return lines.substr(1);
}

/// The numbers of a version, by which 1.10.0 is newer than 1.9.0. Empty for any other name.
std::vector<std::int32_t> numbersOf(const std::string& version) {
    std::vector<std::int32_t> numbers;
    for (const std::string& part : text::split(version, ".")) {
        const auto number = text::to<std::int32_t>(part);
        if (!number) return {};
        numbers.push_back(*number);
    }
    return numbers;
}

/// The app versions that a server has patches for. All of them ask for the same configuration.
struct Versions {
    Versions(const std::string& folder, const std::string& own) : newest(own) {
        std::string lists;
        for (const Ref<FileEntry>& entry : Files::list(folder)) {
            const std::string version = entry->name(), list = entry->path + "/Patches.json";
            if ((version != own && numbersOf(version).empty()) || !Files::isFile(list)) continue;
            lists += version + Files::readText(list);
            if (numbersOf(version) > numbersOf(newest)) newest = version;
        }
        tag = tagOf(lists);
    }

    std::string newest;
    std::string tag;  // a phone of any version asks for its list again when this has changed
};

/// Answers its tag.
std::string writeServerList(const std::string& from, const std::string& folder) {
    const std::string list = Files::readText(from);
    ZipWriter zipped;
    zipped.add("server_list.json", list);
    writeIfChanged(folder + "/server_list.zip", view(zipped.finish()));
    writeIfChanged(folder + "/server_list.json", list);
    return tagOf(list);
}

Bytes archiveOf(const Publication& what, const NamedFiles& scripts) {
    Ref<Dictionary> fields = readObject(what.content + "/resources/PackConfig.data")->get("fields").as<Dictionary>();
    return scriptArchive(scripts, fields ? fields->get("Secret_Key").text() : "");
}

/// Refuses what would lock out every player: phones take the whole file or nothing of it.
void checkRemote(const Ref<Dictionary>& clientConf) {
    try {
        VersionListVO::checkJson(json::write(clientConf));
    } catch (const FormatError& error) {
        throw FormatError(std::string("clientConf.json: ") + error.what());
    }
}

/// The newest app version until now, if its players are sent to the store from now on. Otherwise empty.
std::string lockedOut(const std::string& published, const Dictionary& clientConf) {
    if (clientConf.get("update_type").toText() != "1" || !Files::isFile(published)) return {};
    try {
        const std::string before = textAt(*readObject(published), "app_version");
        return VersionListVO::checkVer(before, textAt(clientConf, "app_version"), false) ? before : "";
    } catch (const FormatError&) {
        return {};  // what phones can't read or compare stops nobody
    }
}

/// Refuses a script that phones couldn't compile: they would go on without it, and nobody would see why.
void checkScripts(const NamedFiles& scripts) {
    const Ref<ScriptState> compiler = create<ScriptState>();
    compiler->confine();
    for (const NamedFile& script : scripts) {
        try {
            compiler->compile(script.content, "@" + script.name);
        } catch (const ScriptError& error) {
            const std::string what = error.what();
            throw FormatError(what.starts_with(script.name) ? what : script.name + ": " + what);
        }
    }
}

/// What painters and 3D programs save for themselves, also as "place.blend1" and "sign.kra~".
bool isDrawing(const std::string& name) {
    std::string ending = text::toLower(std::filesystem::path(name).extension().string());
    ending.resize(ending.find_last_not_of("0123456789~") + 1);
    return ending == ".psd" || ending == ".xcf" || ending == ".kra" || ending == ".blend";
}

/// What the program reads of its content, and what scripts can ask for by its address, such as a movie. The rest is for
/// those who make the game.
bool isForPlayers(const std::string& name) {
    constexpr std::string_view folders[] = {"resources/", "res/", "scenes/", "scripts/"};
    return !isDrawing(name) &&
           std::ranges::any_of(folders, [&](std::string_view folder) { return name.starts_with(folder); });
}

/// Leaves exactly these files in a folder, but for hidden ones. Of two with one name the first counts.
void mirror(const NamedFiles& files, const std::string& folder) {
    std::set<std::string> paths;
    for (const NamedFile& file : files)
        if (paths.insert(folder + file.name).second) writeIfChanged(folder + file.name, file.content);
    for (const NamedFile& file : readFolder(folder))
        if (!paths.contains(folder + file.name)) Files::remove(folder + file.name);
}

void writeApp(const Publication& what, const AppConfig& config, const Bytes& archive, const NamedFiles& packages) {
    NamedFiles files{{archiveFile, std::string(view(archive))}, {appConfigFile, config.text()}};
    files.insert(files.end(), packages.begin(), packages.end());
    const std::string content = fullFolder(what.content), scripts = fullFolder(what.scripts);
    for (NamedFile& file : readFolder(content))
        if (isForPlayers(file.name) && !(content + file.name).starts_with(scripts)) files.push_back(std::move(file));
    mirror(files, fullFolder(what.app));
}

/// Those that the content has ready in "res", and its resources.
NamedFiles assetPackagesOf(const std::string& content) {
    NamedFiles packages;
    if (Files::isFolder(content + "/res"))
        for (NamedFile& file : readFolder(content + "/res", std::string(".") + StringUtils::bundleExtension)) {
            if (file.name.starts_with("ui/")) requireOneDot(file.name);  // all others are asked for by their address
            packages.push_back({"res/" + file.name, std::move(file.content)});
        }
    for (NamedFile& made : resourcePackages(readFolder(content + "/resources")))
        if (!Files::isFile(content + "/" + made.name)) packages.push_back(std::move(made));
    return packages;
}

}  // namespace

Publication::Outcome Publication::publish() const {
    checkPlaces(*this);
    const AppConfig config(*this);
    Ref<Dictionary> clientConf = readObject(content + "/resources/config/clientConf.json");
    clientConf->set("app_version", config.version());  // a newer one, when the server has it
    clientConf->set("cdn_list", downloadLines(address));
    for (auto& [key, value] : remote) clientConf->set(key, value);
    checkRemote(clientConf);
    const std::string resources = "/" + textAt(*clientConf, "res_url");
    const std::string lists = server + config.folderOf(textAt(*clientConf, "serverlist_group"));

    const std::string serverList = content + "/resources/config/server_list.json";
    readJson(serverList);  // phones would ask for a bad one again and again

    for (const NamedFile& scene : readFolder(content + "/scenes", ".scene"))
        readJson(content + "/scenes/" + scene.name);

    for (const Ref<FileEntry>& entry : Files::list(scripts, true))
        if (entry->isFolder && std::filesystem::is_symlink(entry->path) &&
            entry->path.find("/.", scripts.size() - 1) == std::string::npos && !readFolder(entry->path, ".lua").empty())
            throw ArgumentError(entry->path + " is a link to a folder: players wouldn't get the scripts in it");
    NamedFiles files = readFolder(scripts, ".lua");
    if (std::ranges::find(files, "GameMain.lua", &NamedFile::name) == files.end())
        throw ArgumentError(scripts + " has no GameMain.lua, with which a game begins");
    checkScripts(files);
    checkScripts(readFolder(content + "/scripts", ".lua"));
    const Bytes archive = archiveOf(*this, files);
    const NamedFiles packages = assetPackagesOf(content);
    files.insert(files.end(), packages.begin(), packages.end());

    Files::createFolder(server);
    File turn(server, File::Mode::read);  // a lock on the folder itself leaves nothing in it
    turn.lock();

    Outcome outcome;
    outcome.patches = resources + "/" + config.version();
    outcome.clientConf = config.folderOf(config.channel()) + "/clientConf.json";
    History history(server + outcome.patches);
    outcome.isNew = history.isNew();
    outcome.changed = history.add(files);
    outcome.patch = history.patch();
    writeIfChanged(server + outcome.patches + "/Patches.json", patchList(history.packages()));

    clientConf->set("server_list_version", writeServerList(serverList, lists));
    const Versions versions(server + resources, config.version());
    clientConf->set("res_version", versions.tag);
    if (!remote.contains("app_version")) clientConf->set("app_version", versions.newest);
    outcome.lockedOut = lockedOut(server + outcome.clientConf, *clientConf);
    writeIfChanged(server + outcome.clientConf, json::write(clientConf) + "\n");
    if (!app.empty()) writeApp(*this, config, archive, packages);
    return outcome;
}

}  // namespace dorvo::packing
