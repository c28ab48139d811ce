/*
 * Drives a list of requests through one loader. load() marks the first entry as due, run() calls
 * startLoad() as long as one is due, and the loader's answer, a refusal or the overtime timer
 * leads to end(). That raises the entry's event and lets startNextLoad() mark the next one.
 * `isOpen_` makes only the first answer to an entry count, and `runs_` shows after an event
 * whether a listener has begun or ended a run meanwhile.
 */
#include "resources/queues/LoadSequence.h"

#include <cmath>

#include "core/DorvoEventEnum.h"
#include "engine/scene/World.h"
#include "resources/loading/ResLoader.h"

namespace dorvo {
namespace {

std::string withTwoDecimals(float number) {
    const long hundredths = std::lround(number * 100.0);
    // The added 100 keeps a leading zero: 7.05 gives 705 hundredths, then "7", "." and the "05" of
    // "105".
    return std::to_string(hundredths / 100) + "." + std::to_string(100 + hundredths % 100).substr(1);
}

}  // namespace

void LoadSequence::load() {
    clearTimers();
    ++runs_;
    loadIndex = 0;
    isOpen_ = false;
    isDue_ = !url_a.empty();
    run();
}

void LoadSequence::run() {
    // A call from within startLoad() returns here; the `isDue_` it has set is picked up by the
    // loop of the outer call.
    if (std::exchange(isStarting_, true)) return;
    while (std::exchange(isDue_, false)) World::guard("load queue", this, [this] { startLoad(); });
    isStarting_ = false;
}

void LoadSequence::startLoad() {
    if (!loader_ || loader_->isDispose) {  // the registry ends a loader with its last resource
        loader_ = makeLoader();
        loader_->addEventListener(DorvoEventEnum::onProgressEvent, {this, &LoadSequence::onLoaderProgress});
        loader_->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &LoadSequence::onLoaderComplete});
        loader_->addEventListener(DorvoEventEnum::onErrorEvent, {this, &LoadSequence::onLoadError});
    }
    // A listener may call unload() during the load, which gives up `loader_`; this reference keeps
    // the loader for the check at the end.
    const Ref<ResLoader> loader = loader_;
    const std::int32_t run = runs_, index = loadIndex;
    if (loader->openLoad() != 0) loader->unload();  // the last entry took too long
    if (overtime > 0) overTimer_ = setTimeout({this, &LoadSequence::overTimeEnd}, overtime, "DorvoLoadQueue");
    // Set before the load, or end() would drop an answer that comes from within it.
    isOpen_ = true;
    loader->load(url_a.at(index));
    // If the entry has ended within load() and a pause follows, run and index are unchanged, but
    // `isOpen_` is false by then and fail() does nothing.
    if (run == runs_ && index == loadIndex && loader->openLoad() == 0) fail();  // refused: no answer will come
}

void LoadSequence::onLoaderComplete(DorvoEvent&) {
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::onCompleteEvent, loader_->resData());
    event->target = loader_;
    end(event);
}

void LoadSequence::fail() { end(create<DorvoEvent>(DorvoEventEnum::onErrorEvent)); }
void LoadSequence::overTimeEnd(const Arguments&) { end(create<DorvoEvent>(DorvoEventEnum::onCompleteEvent)); }

void LoadSequence::end(const Ref<DorvoEvent>& event) {
    // After an overtime, for example, a completion that arrives during the pause is dropped here.
    if (!std::exchange(isOpen_, false)) return;
    clearTimers();
    const std::int32_t run = runs_;
    dispatchEvent(event);
    if (run != runs_) return;  // a listener has stopped it, or started it anew
    if (loadStep > 0)
        stepTimer_ = setTimeout({this, &LoadSequence::startNextLoad}, loadStep);
    else
        startNextLoad({});
}

void LoadSequence::startNextLoad(const Arguments&) {
    ++loadIndex;
    if (isLoadEnd()) return dispatchEvent(DorvoEventEnum::onAllCompleteEvent);
    isDue_ = true;
    run();
}

void LoadSequence::onLoaderProgress(DorvoEvent& event) {
    if (!isOpen_ || url_a.empty()) return;
    // With loadIndex 2, a loader at 0.85 and 5 entries the share is 2.85 / 5 = 0.57, and the text
    // "57.00%(3/5)".
    const float share = (loadIndex + event.data.single()) / url_a.size();
    const std::string place = std::to_string(loadIndex + 1) + "/" + std::to_string(url_a.size());
    const std::string text = withTwoDecimals(share * 100) + "%(" + place + ")";
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onProgressEvent, text, share));
}

void LoadSequence::clearTimers() {
    for (std::int32_t* timer : {&overTimer_, &stepTimer_})
        if (*timer != 0) clearSetTimeout(std::exchange(*timer, 0));
}

void LoadSequence::unload() {
    // The step timer is left running; when it fires, startNextLoad() finds the list empty and so
    // at its end.
    if (overTimer_ != 0) clearSetTimeout(std::exchange(overTimer_, 0));
    ++runs_;
    isOpen_ = isDue_ = false;
    url_a.clear();
    if (Ref<ResLoader> loader = std::exchange(loader_, nullptr)) {
        // Listeners go first, so that nothing the loader raises while unloading comes back here.
        loader->removeAllEventListener();
        loader->unload();
    }
}

void LoadSequence::onEnd() {
    unload();
    DorvoDyBehaviour::onEnd();
}

void LoadSequence::describe(ClassOf<LoadSequence>& it) {
    it.extends<DorvoDyBehaviour>();
    it.holds(&LoadSequence::url_a, &LoadSequence::loader_);
}

void DorvoLoadQueueData::describe(ClassOf<DorvoLoadQueueData>& it) {
    it.extends<ResTempData>();
    it.constructor();
    it.property("bindRole", &DorvoLoadQueueData::bindRole);
}
DORVO_CLASS(LoadSequence);
DORVO_CLASS(DorvoLoadQueueData);

}  // namespace dorvo
