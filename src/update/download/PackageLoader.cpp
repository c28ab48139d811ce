/*
 * Holds what the package loaders share: it keeps a cleaned-up request, builds progress and
 * completion events, and sends them from the manager or, without one, from the loader. A progress
 * that can't be true gives a null event, which raise() drops, so a loader can pass the result on
 * untested. Sizes and speeds enter the events in KiB.
 */
#include "update/download/PackageLoader.h"

#include <algorithm>
#include <cmath>

#include "base/DorvoMathUtils.h"
#include "base/StringUtils.h"
#include "core/DorvoEventEnum.h"
#include "resources/ResTempData.h"
#include "update/download/DorvoLoadPKGManager.h"

namespace dorvo {
namespace {

/// Ties go to the even number.
std::int32_t kib(std::int64_t bytes) {
    // 1536 bytes give 2, and so do 2560. The clamp comes before the cast, so a negative count
    // becomes 0 and a huge one INT32_MAX instead of overflowing.
    return static_cast<std::int32_t>(std::clamp<double>(std::nearbyint(bytes / 1024.0), 0, INT32_MAX));
}

}  // namespace

std::string PackageLoader::url() const { return resData() ? resData()->url : ""; }

void PackageLoader::setUrl(const std::string& url) {
    // Without a request there is nowhere to keep the address, and it is dropped.
    if (resData()) resData()->url = url;
}

void PackageLoader::keep(const Ref<ResTempData>& request) {
    // The caller's request itself is changed, not a copy, so its other holders see the cleaned
    // addresses too. It must not be null.
    setResData(request);
    request->url = StringUtils::remove2Line(request->url);
    request->clientURL = StringUtils::remove2Line(request->clientURL);
}

void PackageLoader::raise(const Ref<DorvoEvent>& event) {
    if (!event) return;
    DorvoDyComponent* sender = manager ? static_cast<DorvoDyComponent*>(manager.get()) : this;
    event->target = Ref<Object>(sender);
    sender->dispatchEvent(event);
}

Ref<DorvoEvent> PackageLoader::progressEvent(const Progress& progress, const std::string& id,
                                             const std::string& fileName) {
    // A share between 1 and 1.5 still makes an event and is cut to 1 below; only a larger one is
    // dropped.
    if (progress.share > 1.5f) return nullptr;
    const std::int32_t done = kib(progress.done), total = kib(progress.total);
    // While the total is unknown or zero, the text is a plain "0%" in place of two sizes.
    const std::string sizes =
        progress.total > 0 ? DorvoMathUtils::toPKGSize(done) + "/" + DorvoMathUtils::toPKGSize(total) : "0%";
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::onProgressEvent, kib(progress.speed), sizes);
    event->data3 = std::min(progress.share, 1.0f);
    event->data4 = id;
    event->data5 = total;
    event->data7 = done;
    event->data8 = kib(progress.delta);
    event->data9 = fileName;
    return event;
}

Ref<DorvoEvent> PackageLoader::completeEvent(const std::string& id) {
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::onCompleteEvent);
    event->data3 = std::int32_t(0);
    event->data4 = id;
    return event;
}

void PackageLoader::describe(ClassOf<PackageLoader>& it) {
    it.extends<DorvoDyComponent>();
    it.operation("load", &PackageLoader::load);
    it.operation("stop", &PackageLoader::stop);
    it.operation("resume", &PackageLoader::resume);
    it.operation("pause", &PackageLoader::pause);
    it.operation("Reset", &PackageLoader::Reset);
    it.operation("isDownloading", &PackageLoader::isDownloading);
    it.operation("getError", &PackageLoader::getError);
    it.property("manager", &PackageLoader::manager);
    it.property("url", &PackageLoader::url, &PackageLoader::setUrl);
}
DORVO_CLASS(PackageLoader);

}  // namespace dorvo
