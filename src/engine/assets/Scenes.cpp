/*
 * Reads scene files and puts them in the place of the running scene. `load` queues a request and
 * has its file read in the background, and `switchReady` later takes the requests in the order in
 * which they were made; `open` does it all in one call. Both ways end in `replace`.
 */
#include "engine/assets/Scenes.h"

#include "engine/assets/Resources.h"
#include "engine/assets/SceneFile.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/threads/Background.h"

namespace dorvo {
namespace {

std::string currentName;
std::vector<Ref<SceneLoad>>& loads() {
    // The inner `loads()` runs only at the end; called during this initialisation, it would enter
    // the unfinished static again.
    static std::vector<Ref<SceneLoad>> all = [] {
        Object::atEnd([] { loads().clear(); });
        return std::vector<Ref<SceneLoad>>();
    }();
    return all;
}

std::string pathOf(const std::string& name) { return Folders::packagedAssets() + "/scenes/" + name + ".scene"; }

/// Runs a step, and says in which scene it failed.
template <class F>
auto in(const std::string& name, F&& step) {
    try {
        return step();
    } catch (const Error& error) {
        throw FormatError("scene " + name + ": " + error.what());
    }
}

std::shared_ptr<const SceneFile> read(const std::string& name) {
    return in(name, [&] { return std::make_shared<const SceneFile>(Files::readText(pathOf(name))); });
}

/// Builds the new scene beside the old one, so that a fault in it leaves that running.
void replace(const std::string& name, const SceneFile& file) {
    // Declared first, so it ends last: the new objects wake up when the old scene is cleared and
    // the name is set.
    SceneObject::Assembly assembly;
    in(name, [&] { file.build(assembly, *Resources::source()); });
    World::clearScene();
    currentName = name;
}

}  // namespace

Ref<SceneLoad> Scenes::load(const std::string& name) {
    if (name.empty() || !Files::isFile(pathOf(name))) return nullptr;
    Ref<SceneLoad> load = create<SceneLoad>();
    load->name_ = name;
    loads().push_back(load);
    // The worker writes only to this slot; the load itself is changed in the second step.
    auto file = std::make_shared<std::shared_ptr<const SceneFile>>();
    Background::run(
        Background::large, [file, name] { *file = read(name); },
        [file, load] {
            load->file_ = *file;
            // An empty slot means that reading failed; the load is then over, and doesn't block
            // the queue.
            if (!load->file_) load->done_ = true;
        });
    return load;
}

void Scenes::open(const std::string& name) { replace(name, *read(name)); }

const std::string& Scenes::current() { return currentName; }

void Scenes::switchReady() {
    std::vector<Ref<SceneLoad>>& all = loads();
    // Only the front is looked at, so a load whose switch is held back also holds those behind it,
    // even if they are read.
    while (!all.empty() && (all.front()->done_ || (all.front()->file_ && all.front()->mayActivate_))) {
        Ref<SceneLoad> load = all.front();
        // Taken out before the switch, as objects that wake up in it may ask for another scene and
        // so change the list.
        all.erase(all.begin());
        if (!load->done_) World::guard("loading", nullptr, [&] { replace(load->name_, *load->file_); });
        // Set after a failed build as well: done means over, not that the scene was switched.
        load->done_ = true;
    }
}

void SceneLoad::describe(ClassOf<SceneLoad>& it) {
    it.extends<PendingOperation>();
    it.abstract();
    it.property("allowSceneActivation", &SceneLoad::mayActivate, &SceneLoad::setMayActivate);
}

void Scenes::describe(ClassOf<Scenes>& it) {
    it.function("LoadSceneAsync", &Scenes::load);
    it.staticProperty("current", &Scenes::current);
}
DORVO_CLASS(SceneLoad);
DORVO_CLASS(Scenes);

}  // namespace dorvo
