#include "net/DorvoHttp.h"

#include "base/DorvoIO.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoEventEnum.h"
#include "core/TimeManager.h"
#include "engine/log/Log.h"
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

void DorvoHttp::AddFilePath(const std::string& name, const std::string& path, const std::string& fileName) {
    fileKey_ = name;
    filePath_ = path;
    fileName_ = fileName;
    if (!path.empty()) isFile_ = true;
}

void DorvoHttp::post(const std::string& url) {
    httpURL_ = url;
    if (task_) task_->Stop();
    addLanguage();
    recordVerifyKey();
    if (frameId_ == 0) {
        onFrame_n_ = 0;
        frameId_ = addFrameListener(setFunction(this, &DorvoHttp::onFrame), "DorvoHttp");
        TimeManager::Instance()->skipPause(frameId_, true);
    }
    task_ = create<Task>(send(Ref<DorvoHttp>(this)), true);
    DorvoDebug::loadLog("DorvoHttp,", url);
}

Routine DorvoHttp::send(Ref<DorvoHttp> client) {
    Ref<WebRequest> request = client->sendForm();
    if (!request) co_return;
    Wait answer = until(request);
    co_await answer;
    client->finish();
}

/// None when the form can't be sent.
Ref<WebRequest> DorvoHttp::sendForm() {
    becomeMultipart();
    if (isFile_ && !filePath_.empty()) {
        std::optional<Bytes> content = DorvoIO::readFileByte(filePath_);
        if (!content) return nullptr;  // the watch ends it
        DorvoDebug::loadLog("http url", filePath_);
        HttpForm::AddBinaryData(fileKey_, *content, fileName_);
        filePath_ = "";  // it is part of the form now
    }
    try {
        http_ = makePost(httpURL_);
    } catch (const ArgumentError&) {
        stop();
        return nullptr;
    }
    http_->setTimeout(DorvoLoader::loadTimeout);
    if (DorvoDebug::enabled) {
        Arguments fields{"post field,"};
        for (const auto& [name, value] : bodyMap_) fields.insert(fields.end(), {name, value});
        DorvoDebug::Log(fields);
    }
    DorvoDebug::loadLog("DorvoHttp2,", httpURL_, http_->bodySize());
    http_->send();
    return http_;
}

void DorvoHttp::finish() {
    Ref<Task> finished = task_;
    if (http_->error().empty()) {
        trace("http complete", http_->text());
        dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onCompleteEvent, http_->text()));
    } else {
        LogWarning("http error", http_->error(), httpURL_);
        dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onErrorEvent, http_->error()));
    }
    if (task_ == finished) stop();  // else a listener has posted the next form
}

void DorvoHttp::onUpdate() {
    if (onFrame_n_ >= 0 && ++onFrame_n_ >= 60 * DorvoEngConfig::targetFrameRate) {
        stop();
        return;
    }
    if (http_) dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onProgressEvent, http_->uploadProgress()));
}

void DorvoHttp::stop() {
    ClearForm();
    if (frameId_ != 0) removeFrameListener(std::exchange(frameId_, 0));
    onFrame_n_ = -1;
    if (Ref<WebRequest> request = std::exchange(http_, nullptr)) request->dispose();
    if (Ref<Task> task = std::exchange(task_, nullptr)) task->Stop();
}

void DorvoHttp::Dispose() {
    HttpForm::Dispose();
    stop();
}

void DorvoHttp::sendPostByThread(const std::string& url) {
    httpURL_ = url;
    SendHttpThreadPool::add(Ref<DorvoHttp>(this));
}

void DorvoHttp::releaseHeld() {
    HttpForm::releaseHeld();
    http_ = nullptr;
    task_ = nullptr;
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
}
DORVO_CLASS(DorvoHttp);

}  // namespace dorvo
