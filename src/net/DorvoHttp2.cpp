#include "net/DorvoHttp2.h"

#include "core/DorvoEventEnum.h"
#include "engine/log/Log.h"
#include "engine/net/WebRequest.h"

namespace dorvo {

void DorvoHttp2::post(const std::string& url) {
    if (task_) task_->Stop();
    addLanguage();
    recordVerifyKey();
    start(url, true);
}

void DorvoHttp2::gett(const std::string& url) {
    if (task_) task_->Stop();
    recordVerifyKey();
    start(url, false);
}

void DorvoHttp2::start(const std::string& url, bool isPost) {
    httpURL_ = url;
    task_ = create<Task>(send(Ref<DorvoHttp2>(this), isPost), true);
    task_->setSkipPause(true);
    DorvoDebug::loadLog("DorvoHttp,", url);
}

Routine DorvoHttp2::send(Ref<DorvoHttp2> client, bool isPost) {
    if (isPost) {
        Wait drawn = endOfFrame();
        co_await drawn;
    }
    if (!client->begin(isPost)) co_return;
    Wait answer = until(Ref<PendingOperation>(client->http_));
    co_await answer;
    client->finish(isPost, client->http_->error(), client->http_->text());
}

/// False when the address can't be used.
bool DorvoHttp2::begin(bool isPost) {
    if (isPost && becomeMultipart()) log::information(" AddBinaryData(file, new byte[] { })");
    try {
        http_ = isPost ? makePost(httpURL_) : WebRequest::get(httpURL_);
        http_->send();
        return true;
    } catch (const ArgumentError& error) {
        finish(isPost, error.what(), "");
        return false;
    }
}

void DorvoHttp2::finish(bool isPost, const std::string& error, const std::string& answer) {
    Ref<Task> finished = task_;
    Ref<DorvoEvent> event = error.empty() ? create<DorvoEvent>(DorvoEventEnum::onCompleteEvent, answer)
                                          : create<DorvoEvent>(DorvoEventEnum::onErrorEvent, error);
    if (!isPost) dispatchEvent(event);
    if (error.empty()) trace("http complete", answer);
    else if (isPost) LogWarning("http error", error, httpURL_);
    else LogError("http error", error, httpURL_);
    if (isPost) dispatchEvent(event);

    if (task_ != finished) return;  // a listener has started the next request
    if (isPost) form_ = nullptr;
    http_ = nullptr;
    task_->Stop();
    task_ = nullptr;
}

void DorvoHttp2::releaseHeld() {
    HttpForm::releaseHeld();
    http_ = nullptr;
    task_ = nullptr;
}

void DorvoHttp2::describe(ClassOf<DorvoHttp2>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.operation("ClearForm", &DorvoHttp2::ClearForm);
    it.operation("AddHeader", &DorvoHttp2::AddHeader);
    it.operation("AddField", &DorvoHttp2::AddField);
    it.operation("AddBinaryData", &DorvoHttp2::AddBinaryData);
    it.operation("post", &DorvoHttp2::post);
    it.operation("gett", &DorvoHttp2::gett);
    it.property("isJson", &DorvoHttp2::isJson);
    it.property("key", &DorvoHttp2::key);
}
DORVO_CLASS(DorvoHttp2);

}  // namespace dorvo
