/*
 * Sends a form by one of two ways. post starts a task that builds the request, sends it and waits,
 * while a frame listener watches for progress; finish then clears everything and dispatches the
 * outcome. sendPostByThread builds the request at once and queues the client for a worker, which
 * can fetch it with takeRequest. Both ways share the form and httpURL_, and makeRequest is where
 * the form becomes a request.
 */
#include "net/DorvoHttp.h"

#include "base/DorvoIO.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoEventEnum.h"
#include "core/TimeManager.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/net/WebRequest.h"
#include "net/SendHttpThreadPool.h"
#include "resources/DorvoLoader.h"

namespace dorvo {

void DorvoHttp::ClearForm() {
    HttpForm::ClearForm();
    filePath_ = fileKey_ = fileName_ = "";
}

std::string DorvoHttp::GetField(const std::string& name) const {
    const std::string* value = recorded(name);
    return value ? *value : "";
}

void DorvoHttp::AddBinaryData(const std::string& name, const Bytes& bytes, const std::string& fileName) {
    HttpForm::AddBinaryData(name, bytes, fileName);
    log::information("文件长度:" + std::to_string(bytes.size()));
}

// Only the path is kept here, so the file must still be there when makeRequest reads it. One path
// fits: a second call replaces the first.
void DorvoHttp::AddFilePath(const std::string& name, const std::string& path, const std::string& fileName) {
    beginForm();
    fileKey_ = name;
    filePath_ = path;
    fileName_ = fileName;
    if (!path.empty()) isFile_ = true;
}

// A running post is stopped without an event and its frame listener is reused. The counters start
// again at zero, so the new request gets the full time.
void DorvoHttp::post(const std::string& url) {
    httpURL_ = url;
    if (task_) task_->Stop();
    http_ = nullptr;
    addLanguage();
    recordVerifyKey();
    onFrame_n_ = 0;
    moved_ = 0;
    if (frameId_ == 0) {
        frameId_ = addFrameListener(setFunction(this, &DorvoHttp::onFrame), "DorvoHttp");
        TimeManager::Instance()->skipPause(frameId_, true);
    }
    task_ = create<Task>(send(Ref<DorvoHttp>(this)), true);
    DorvoDebug::loadLog("DorvoHttp,", secrets::address(url));
}

// Static with a Ref, because the coroutine keeps its parameters: the client stays alive across the
// wait even if everybody else drops it.
Routine DorvoHttp::send(Ref<DorvoHttp> client) {
    Ref<WebRequest> request = client->sendForm();
    if (!request) co_return;
    Wait answer = until(request);
    co_await answer;
    client->finish(request->error(), request->text());
}

/// The whole form with its file. None, and a line in the log, when that can't be read.
std::optional<HttpRequest> DorvoHttp::makeRequest() {
    becomeMultipart();
    if (isFile_ && !filePath_.empty()) {
        std::optional<Bytes> content = DorvoIO::readFileByte(filePath_);
        if (!content) {
            LogWarning("http error", "the file can't be read", filePath_);
            return std::nullopt;
        }
        DorvoDebug::loadLog("http url", filePath_);
        HttpForm::AddBinaryData(fileKey_, *content, fileName_);
        filePath_ = "";  // it is part of the form now
    }
    return makePost(httpURL_);
}

/// None when the form can't be sent.
Ref<WebRequest> DorvoHttp::sendForm() {
    std::optional<HttpRequest> request = makeRequest();
    if (!request) return nullptr;  // the watch ends it
    try {
        http_ = WebRequest::of(std::move(*request));
    } catch (const ArgumentError& error) {
        finish(error.what(), "");
        return nullptr;
    }
    http_->setTimeout(DorvoLoader::loadTimeout);
    // Only the names of the fields are logged, not their values.
    if (DorvoDebug::enabled) {
        Arguments names{"post field,"};
        for (const auto& field : bodyMap_) names.emplace_back(field.first);
        DorvoDebug::Log(names);
    }
    DorvoDebug::loadLog("DorvoHttp2,", secrets::address(httpURL_), http_->bodySize());
    http_->send();
    return http_;
}

// The texts are taken by value, so they outlive the request that endRequest disposes of. Request
// and form are cleared before the event, so a listener can fill the form and post again from its
// handler.
void DorvoHttp::finish(std::string error, std::string answer) {
    endRequest();
    leaveForm();
    if (error.empty()) {
        trace("http complete", secrets::lengthOf(answer));
        dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onCompleteEvent, answer));
    } else {
        LogWarning("http error", error, secrets::address(httpURL_));
        dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onErrorEvent, error));
    }
}

// Goes through finishForm, not ClearForm, so GetField can still read what was sent.
void DorvoHttp::leaveForm() {
    finishForm();
    header_ = {};
    filePath_ = fileKey_ = fileName_ = "";
}

void DorvoHttp::onUpdate() {
    // Without a request the sum is 0 in each frame, so a post whose file couldn't be read also
    // counts as stalled and is ended here.
    const std::int64_t moved = http_ ? http_->uploadedBytes() + http_->downloadedBytes() : 0;
    // exchange stores the new sum and returns the old one. With 500 before and 500 now, the count
    // goes from 7 to 8; with 700 now, it falls to 0. A count of -1 means no watch.
    if (onFrame_n_ >= 0) onFrame_n_ = std::exchange(moved_, moved) == moved ? onFrame_n_ + 1 : 0;
    // A minute is counted in frames: at a target rate of 30 it is 1800 of them.
    if (onFrame_n_ >= 60 * DorvoEngConfig::targetFrameRate) {
        LogWarning("http error", "given up after a minute without progress", secrets::address(httpURL_));
        stop();
    } else if (http_) {
        dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onProgressEvent, http_->uploadProgress()));
    }
}

void DorvoHttp::stop() {
    ClearForm();
    endRequest();
}

// Each member is emptied before what it held is disposed of or stopped, so a nested or repeated
// call finds nothing left to do.
void DorvoHttp::endRequest() {
    if (frameId_ != 0) removeFrameListener(std::exchange(frameId_, 0));
    onFrame_n_ = -1;
    if (Ref<WebRequest> request = std::exchange(http_, nullptr)) request->dispose();
    if (Ref<Task> task = std::exchange(task_, nullptr)) task->Stop();
}

void DorvoHttp::onEnd() {
    stop();
    HttpForm::onEnd();
}

// The request is complete when this returns, so later changes to the form don't reach it. If the
// file can't be read, nothing is queued.
void DorvoHttp::sendPostByThread(const std::string& url) {
    httpURL_ = url;
    addLanguage();
    forWorker_ = makeRequest();
    if (!task_) leaveForm();  // else a post still needs it
    if (forWorker_) SendHttpThreadPool::add(Ref<DorvoHttp>(this));
}

void DorvoHttp::describe(ClassOf<DorvoHttp>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.operation("ClearForm", &DorvoHttp::ClearForm);
    it.operation("AddHeader", &DorvoHttp::AddHeader);
    it.operation("AddField", &DorvoHttp::AddField);
    it.operation("GetField", &DorvoHttp::GetField);
    it.operation("AddBinaryData", &DorvoHttp::AddBinaryData);
    it.operation("AddFilePath", &DorvoHttp::AddFilePath);
    it.operation("post", &DorvoHttp::post);
    it.operation("onUpdate", &DorvoHttp::onUpdate);
    it.operation("stop", &DorvoHttp::stop);
    it.operation("Dispose", &DorvoHttp::Dispose);
    it.operation("sendPostByThread", &DorvoHttp::sendPostByThread);
    it.property("key", &DorvoHttp::key);
    it.holds(&DorvoHttp::form_, &DorvoHttp::http_, &DorvoHttp::task_);
}
DORVO_CLASS(DorvoHttp);

}  // namespace dorvo
