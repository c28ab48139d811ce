/*
 * Serves the files below the "resources" folder as one asset source, and offers it to scripts. The
 * folder is listed once, when the source is first asked for, so a file that appears later isn't
 * known to it. Calls from scripts pass through `askedFor`, which logs a path that leads to nothing
 * of the wanted class; the C++ functions go straight to the source.
 */
#include "engine/assets/Resources.h"

#include <set>

#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

/// The files of a folder, with all below it.
class ResourceFolder : public AssetSource {
public:
    explicit ResourceFolder(const std::string& folder) {
        std::vector<std::string> names;
        if (Files::isFolder(folder))
            for (const Ref<FileEntry>& file : Files::list(folder, true)) {
                if (file->isFolder) continue;
                // Both lists grow in step, since the index of a name also finds its path and size.
                // The name drops the folder and its slash, so "resources/Config/App.json" in the
                // folder "resources" becomes "config/app.json", while the path keeps its case for
                // reading.
                names.push_back(text::toLower(file->path.substr(folder.size() + 1)));
                files_.push_back({file->path, file->size});
            }
        setNames(std::move(names), false);
    }
    static void describe(ClassOf<ResourceFolder>& it) { it.extends<AssetSource>(); }

private:
    Read reader(std::size_t index) const override {
        // The path is copied into the reader, which may run on another thread and so needs nothing
        // from this object.
        return [path = files_[index].path] { return Files::read(path); };
    }
    std::int64_t fileSize(std::size_t index) const override { return files_[index].size; }
    struct File {
        std::string path;
        std::int64_t size;
    };
    std::vector<File> files_;
};

/// The class that a script asks for. The framework looks for things that needn't be there; a script that finds nothing
/// has most likely misspelled it, and is told so once.
const ClassInfo& askedFor(const std::string& path, const std::optional<std::string>& className) {
    // Only the path is remembered: one that was missed as one class isn't reported again when it
    // is missed as another.
    static std::set<std::string> missed;
    const ClassInfo& wanted = className ? ClassRegistry::require(*className) : classOf<Object>();
    if (!Resources::source()->has(path, wanted) && missed.insert(path).second)
        log::warning("there is no resource '" + path + "'" + (className ? " that is a " + *className : ""));
    return wanted;
}

}  // namespace

const Ref<AssetSource>& Resources::source() {
    static Ref<AssetSource> source;
    if (!source) {
        source = create<ResourceFolder>(Folders::packagedAssets() + "/resources");
        // Without this the static would hold the source until the program's statics are destroyed.
        Object::atEnd([] { source = nullptr; });
    }
    return source;
}

Ref<Object> Resources::load(std::string_view path, const ClassInfo& wanted) { return source()->load(path, wanted); }
Ref<AssetRequest> Resources::loadLater(std::string_view path, const ClassInfo& wanted) {
    return source()->loadLater(path, wanted);
}

void Resources::describe(ClassOf<Resources>& it) {
    it.function(
        "Load",
        +[](std::string path, std::optional<std::string> className) { return load(path, askedFor(path, className)); });
    it.function(
        "LoadAsync", +[](std::string path, std::optional<std::string> className) {
            return loadLater(path, askedFor(path, className));
        });
    it.function("UnloadAsset", +[](Ref<Object> asset) { AssetSource::release(asset); });
    it.function("UnloadUnusedAssets", +[] { AssetSource::releaseUnused(); });
}
DORVO_CLASS(Resources);

}  // namespace dorvo
