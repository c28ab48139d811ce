/*
 * Collects script sources on a worker thread and hands them over as one dictionary. `run` moves
 * the queue and the folder into the thread, so `completeCall` must be set before it.
 */
#include "script/ReadAllCacheLuaFile.h"

#include <set>

#include "base/StringUtils.h"
#include "core/DorvoDebug.h"
#include "engine/files/Files.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

/// "ui/main/login.lua" is the module "ui.main.login". Where two files give one name, the first one counts.
Ref<Dictionary> readScripts(const std::string& folder, const Worker::Life& life) {
    std::set<std::string> names;
    Ref<Dictionary> scripts = create<Dictionary>();
    // A missing folder gives an empty dictionary, so the receiver still gets its answer.
    if (!Files::isFolder(folder)) return scripts;
    for (const Ref<FileEntry>& file : Files::list(folder, true)) {
        // A stop keeps what was read so far, and `run` still pushes it.
        if (life.isStopping()) break;
        if (file->isFolder || file->extension() != ".lua") continue;
        // With folder "/cache", "/cache/ui/main/login.lua" becomes "/ui/main/login.lua", then
        // ".ui.main.login", then "ui.main.login". The name ends at the first dot, so "a.b.lua" and
        // "a.lua" both give "a".
        std::string name = file->path.substr(folder.size());
        name = text::replace(name.substr(0, name.find('.')), "/", ".");
        if (name.starts_with('.')) name.erase(0, 1);
        // The name is tested first, so a duplicate isn't even read.
        if (names.insert(name).second) scripts->set(name, Files::read(file->path));
    }
    return scripts;
}

}  // namespace

void ReadAllCacheLuaFile::run(const std::string& cache) {
    // The flag is static: a second object's `run` does nothing either, and its queue gets no
    // answer.
    if (std::exchange(started_, true)) return;
    DorvoDebug::threadLog("ReadAllCacheLuaFile start");
    // `self` keeps the object alive until the thread is done.
    startThread([self = Ref<Object>(this), complete = std::move(completeCall),
                 folder = StringUtils::remove2Line(cache)](Worker::Life& life) {
        Ref<Dictionary> scripts = readScripts(folder, life);
        if (complete) complete->push(self, scripts);
    });
}

void ReadAllCacheLuaFile::describe(ClassOf<ReadAllCacheLuaFile>& it) { it.extends<ThreadBase>(); }
DORVO_CLASS(ReadAllCacheLuaFile);

}  // namespace dorvo
