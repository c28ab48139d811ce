/*
 * Runs one check of a folder at a time, with its state in static members. `check` makes an item
 * for each ".pkg" file and starts them; each item reports through `removeItem`, and the last
 * report hands `errorCode` to the launch.
 */
#include "update/PkgCrcQueue.h"

#include <algorithm>

#include "config/DorvoCore.h"
#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "launch/Loading1.h"
#include "update/PatchesVO.h"
#include "update/PkgCrcQueueItem.h"

namespace dorvo {
namespace {

void addPackagesIn(const std::string& folder) {
    DorvoDebug::Log("1>>PkgCrcQueue");
    for (const Ref<FileEntry>& file : Files::list(folder)) {
        if (file->isFolder || file->extension() != ".pkg") continue;
        const Ref<PkgCrcQueueItem> item = PkgCrcQueue::Initialize();
        item->m_LocalPath = file->path;
        item->fromQueue = true;
        if (DorvoCore::patches) item->crcInXML = DorvoCore::patches->getCRC(PatchesVO::keyOf(file->name()));
        if (item->crcInXML.empty()) PkgCrcQueue::errorCode = PkgCrcQueue::notListed;
        DorvoDebug::Log("3>>PkgCrcQueue>>", item->m_LocalPath, item->crcInXML);
        PkgCrcQueue::pkgs.push_back(item);
    }
}

/// The launch may begin the next check when it hears of this one.
void finish() {
    // Emptied before the call: cleared afterwards, it would lose the items of a check that begins
    // inside it.
    PkgCrcQueue::pkgs.clear();
    Loading1::afterPKg_CRC(PkgCrcQueue::errorCode);
}

}  // namespace

constinit std::vector<Ref<PkgCrcQueueItem>> PkgCrcQueue::pkgs;

void PkgCrcQueue::check(const std::string& path) {
    // The list is emptied before the old items are disposed, so `removeItem` wouldn't find one
    // that still reports.
    for (const Ref<PkgCrcQueueItem>& old : std::exchange(pkgs, {})) old->Dispose();
    errorCode = sound;
    delTotal = 0;
    DorvoDebug::Log(">>PkgCrcQueue>>", path);
    try {
        if (Files::isFolder(path)) addPackagesIn(path);
    } catch (const FileError& error) {
        DorvoDebug::LogWarning(">>PkgCrcQueue>>", error.what());
        // Packages that were added before the failure are still checked.
        errorCode = mismatch;
    }
    if (pkgs.empty()) return finish();
    for (const Ref<PkgCrcQueueItem>& item : pkgs) item->startCheck();
}

Ref<PkgCrcQueueItem> PkgCrcQueue::Initialize() { return create<PkgCrcQueueItem>(); }

void PkgCrcQueue::removeItem(const Ref<PkgCrcQueueItem>& item) {
    // An item of an earlier check isn't in the list and isn't counted. With three packages, the
    // third report makes `delTotal` 3 and ends the check.
    if (std::find(pkgs.begin(), pkgs.end(), item) != pkgs.end() && ++delTotal == std::ssize(pkgs)) finish();
}

void PkgCrcQueue::describe(ClassOf<PkgCrcQueue>& it) {
    it.extends<Object>();
    it.variable("pkgs", &pkgs);
}
DORVO_CLASS(PkgCrcQueue);

}  // namespace dorvo
