/*
 * Measures a file's CRC-32 in a coroutine that gives way to the next frame after each slice, then
 * compares it, as decimal text, with the expected one. `startCheck` begins the task, `CheckCrc`
 * measures, and `judge` or `fail` ends it, tells the queue if the item belongs to it, and sends
 * the event.
 */
#include "update/PkgCrcQueueItem.h"

#include <algorithm>

#include "core/DorvoEventEnum.h"
#include "core/Task.h"
#include "engine/data/Checksum.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "update/PkgCrcQueue.h"

namespace dorvo {
namespace {

constexpr std::int64_t slice = 1 << 20;

}  // namespace

void PkgCrcQueueItem::startCheck() {
    stopTask();
    // Stays empty until the whole file is measured, which is how `judge` recognises a reading that
    // failed.
    crcInMease.clear();
    task_ = create<Task>(CheckCrc(Ref<PkgCrcQueueItem>(this), m_LocalPath), true);
}

void PkgCrcQueueItem::endCheck() {
    stopTask();
    if (fromQueue) PkgCrcQueue::removeItem(Ref<PkgCrcQueueItem>(this));
}

void PkgCrcQueueItem::stopTask() {
    if (Ref<Task> task = std::exchange(task_, nullptr)) task->Stop();
}

// Stops the task without `removeItem`, unlike `endCheck`, so the queue hears nothing of it.
void PkgCrcQueueItem::onEnd() {
    stopTask();
    DorvoDyBehaviour::onEnd();
}

// Both parameters are held by value, as the coroutine outlives the call that made it: the
// reference keeps the item alive, and the path stays the same if `m_LocalPath` changes.
Routine PkgCrcQueueItem::CheckCrc(Ref<PkgCrcQueueItem> item, std::string patch) {
    if (!Files::isFile(patch)) {
        item->fail("111>>PkgCrcQueue>>", PkgCrcQueue::missing);
        co_return;
    }
    try {
        File file(patch, File::Mode::read);
        trace("2222>>PkgCrcQueue>>", patch);
        std::uint32_t crc = 0;
        // Each slice continues the checksum of the one before. A file of 2.5 MiB takes three
        // frames: 1, 1 and 0.5 MiB. An empty file skips the loop and measures "0".
        for (std::int64_t left = file.size(); left > 0; left -= slice) {
            crc = checksum::crc32(file, std::min(left, slice), crc);
            co_await nextFrame();
        }
        item->crcInMease = std::to_string(crc);
    } catch (const std::exception& error) {
        LogWarning(">>PkgCrcQueue>>", error.what());
    }
    // Stands outside the `try`, so an exception from a listener isn't taken for a reading error.
    item->judge();
}

void PkgCrcQueueItem::judge() {
    if (crcInMease.empty() || crcInMease != crcInXML) return fail("5555>>PkgCrcQueue>>", PkgCrcQueue::mismatch);
    trace("3333>>PkgCrcQueue>>", m_LocalPath, crcInMease, crcInXML);
    // Comes before the event, so that a listener can start the item again without having the new
    // task stopped here.
    endCheck();
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onCompleteEvent, m_LocalPath));
}

void PkgCrcQueueItem::fail(const char* step, std::int32_t code) {
    trace(step, m_LocalPath, crcInMease, crcInXML);
    if (fromQueue) PkgCrcQueue::errorCode = code;  // a script's own check says nothing about the launch's packages
    const Ref<Task> failed = task_;
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onErrorEvent, code));
    if (task_ == failed) endCheck();  // unless a listener has ended it, or started it again
}

void PkgCrcQueueItem::describe(ClassOf<PkgCrcQueueItem>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.operation("startCheck", &PkgCrcQueueItem::startCheck);
    it.property("m_LocalPath", &PkgCrcQueueItem::m_LocalPath);
    it.property("crcInXML", &PkgCrcQueueItem::crcInXML);
    it.property("fromQueue", &PkgCrcQueueItem::fromQueue);
    it.holds(&PkgCrcQueueItem::task_);
}
DORVO_CLASS(PkgCrcQueueItem);

}  // namespace dorvo
