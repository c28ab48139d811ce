/*
 * Measures the cached packages on a worker thread and answers with one number. `run` gathers what
 * the worker needs on the calling thread; `areSound` then goes through the folder and stops at the
 * first package whose checksum differs from the listed one.
 */
#include "update/PkgCrcThread.h"

#include <algorithm>

#include "config/DorvoCore.h"
#include "config/DorvoServices.h"
#include "engine/data/Checksum.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "update/PatchesVO.h"
#include "update/WorkerAnswer.h"

namespace dorvo {
namespace {

constexpr std::int64_t slice = 4 << 20;  // a worker that is asked to stop ends after this much

// Gives decimal text, the form it is compared in. If the worker is asked to stop, the result
// covers just the part that was read and is no checksum of the file.
std::string checksumOf(const std::string& path, const Worker::Life& life) {
    File file(path, File::Mode::read);
    std::uint32_t crc = 0;
    for (std::int64_t left = file.size(); left > 0 && !life.isStopping(); left -= slice)
        crc = checksum::crc32(file, std::min(left, slice), crc);
    return std::to_string(crc);
}

}  // namespace

void PkgCrcThread::run(const std::string& appVer) {
    // The flag isn't reset here, so a second call does nothing and sends no second answer.
    if (std::exchange(started_, true)) return;
    // The worker gets a map of its own and doesn't touch `DorvoCore::patches`. Without a patch
    // list the map is empty, and no package is measured.
    const Ref<Dictionary> crc_map = DorvoCore::patches ? DorvoCore::patches->getCRC_map() : create<Dictionary>();
    // `self` keeps this object alive while the worker runs. `completeCall` is moved into the
    // closure, so it has to be set before `run`.
    startThread([self = Ref<PkgCrcThread>(this), folder = DorvoServices::cacheFold + "/update/" + appVer, crc_map,
                 complete = std::move(completeCall)](Worker::Life& life) {
        // Starts as the bad answer, so an exception in `areSound` leaves it at 1.
        std::int32_t result = 1;
        try {
            if (self->areSound(folder, *crc_map, life)) result = 0;
        } catch (const std::exception& error) {
            self->trace(">>PkgCrcThread>>", error.what());
        }
        WorkerAnswer::post(complete, *self, life, result);
    });
}

bool PkgCrcThread::areSound(const std::string& folder, const Dictionary& crc_map, const Worker::Life& life) {
    trace(">>PkgCrcThread>>", folder);
    // Without a folder there are no cached packages, and that counts as sound.
    if (!Files::isFolder(folder)) return true;
    trace("1>>PkgCrcThread");
    for (const Ref<FileEntry>& file : Files::list(folder)) {
        trace("3>>PkgCrcThread>>", file->path);
        if (file->isFolder || file->extension() != ".pkg") continue;
        trace("2》》PkgCrcThread>>");
        const std::string expected = crc_map.get(PatchesVO::keyOf(file->name())).toText();
        if (expected.empty()) continue;
        const std::string measured = checksumOf(file->path, life);
        trace("4>>PkgCrcThread>>", measured, expected);
        if (measured != expected) return false;
    }
    return true;
}

void PkgCrcThread::describe(ClassOf<PkgCrcThread>& it) { it.extends<ThreadBase>(); }
DORVO_CLASS(PkgCrcThread);

}  // namespace dorvo
