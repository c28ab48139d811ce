/*
 * Runs one download at a time for a script and turns the worker's messages into events. `downfile`
 * creates three queues and a worker that pushes into them; the frame listener set by `startFrame`
 * pumps those queues, and their handlers dispatch the events. Both ways a download can end go
 * through `stopFrame`, which drops listener, worker and queues, so the next download needs
 * `startFrame` again.
 */
#include "net/download/DownloadFileProxy.h"

#include "core/DorvoEventEnum.h"
#include "core/TimeManager.h"
#include "net/download/DownloadFile.h"
#include "resources/ResTempData.h"

namespace dorvo {

void DownloadFileProxy::downfile(const Ref<ResTempData>& request) {
    setResData(request);
    // A null request replaces the stored one but leaves a running download alone.
    if (!request) return;
    // Must come before the new queues are made, because it clears all three queue fields. The
    // frame listener stays, so a download begun after `startFrame` is pumped at once.
    killThread();
    progressQueue_ = makeQueue("progress", &DownloadFileProxy::onProgress);
    completeQueue_ = makeQueue("complete", &DownloadFileProxy::onComplete);
    errorQueue_ = makeQueue("error", &DownloadFileProxy::onError);
    down_ = create<DownloadFile>();
    down_->push({request->url, request->clientURL, progressQueue_, completeQueue_, errorQueue_, request->crc});
}

Ref<RequestMessageQueue> DownloadFileProxy::makeQueue(const std::string& name, Handler handler) {
    return create<RequestMessageQueue>(name, RequestMessageQueue::QueueCallback(this, handler));
}

void DownloadFileProxy::startFrame() {
    // An id of 0 means no listener; without this check a second call would lose the first id and
    // it could never be removed.
    if (frameId_ != 0) return;
    frameId_ = addFrameListener(setFunction(this, &DownloadFileProxy::onFrame), "DorvoLoader");
    TimeManager::Instance()->skipPause(frameId_, true);
}

void DownloadFileProxy::stopFrame() {
    if (frameId_ != 0) removeFrameListener(std::exchange(frameId_, 0));
    killThread();
}

void DownloadFileProxy::unload() {
    stopFrame();
    setResData(nullptr);
}

void DownloadFileProxy::killThread() {
    if (Ref<DownloadFile> worker = std::exchange(down_, nullptr)) worker->killThread();
    progressQueue_ = completeQueue_ = errorQueue_ = nullptr;  // their handlers would keep this object alive
}

void DownloadFileProxy::onUpdate() {
    DorvoDyComponent::onUpdate();
    // The list holds its own references, so a handler that clears the fields through `killThread`
    // can't destroy a queue during the loop. Progress goes first, so it is told before a
    // completion from the same frame.
    for (const Ref<RequestMessageQueue>& queue : {progressQueue_, completeQueue_, errorQueue_})
        if (queue) queue->pump();
}

void DownloadFileProxy::onProgress(const Ref<Object>&, const Value& percent) {
    tell(DorvoEventEnum::onProgressEvent, percent.int32() / 100.0f, percent.toText() + "%");
}

void DownloadFileProxy::onComplete(const Ref<Object>&, const Value&) {
    if (frameId_ == 0 || !resData()) return;
    // Stops before it tells: a listener may call `downfile` from within the event, and a later
    // stop would kill that new download.
    stopFrame();
    tell(DorvoEventEnum::onCompleteEvent, resData());
}

void DownloadFileProxy::onError(const Ref<Object>&, const Value& error) {
    stopFrame();
    tell(DorvoEventEnum::onCompleteEvent, resData(), error.toText());
}

void DownloadFileProxy::tell(const std::string& name, const Value& data, const Value& data2) {
    Ref<DorvoEvent> event = create<DorvoEvent>(name, data, data2);
    event->target = this;
    dispatchEvent(event);
}

void DownloadFileProxy::onEnd() {
    stopFrame();
    DorvoDyComponent::onEnd();
}

void DownloadFileProxy::describe(ClassOf<DownloadFileProxy>& it) {
    it.extends<DorvoDyComponent>();
    it.constructor();
    it.operation("downfile", &DownloadFileProxy::downfile);
    it.operation("unload", &DownloadFileProxy::unload);
    it.operation("killThread", &DownloadFileProxy::killThread);
    it.operation("startFrame", &DownloadFileProxy::startFrame);
    it.operation("stopFrame", &DownloadFileProxy::stopFrame);
    it.operation("onUpdate", &DownloadFileProxy::onUpdate);
    it.holds(&DownloadFileProxy::down_, &DownloadFileProxy::progressQueue_, &DownloadFileProxy::completeQueue_,
             &DownloadFileProxy::errorQueue_);
}
DORVO_CLASS(DownloadFileProxy);

}  // namespace dorvo
