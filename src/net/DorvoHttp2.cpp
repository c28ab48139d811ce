#include "net/DorvoHttp2.h"

#include "core/DorvoEventEnum.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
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
    DorvoDebug::loadLog("DorvoHttp,", secrets::address(url));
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
        http_ = isPost ? WebRequest::of(makePost(httpURL_)) : WebRequest::get(httpURL_);
        http_->send();
        return true;
    } catch (const ArgumentError& error) {
        finish(isPost, error.what(), "");
        return false;
    }
}

void DorvoHttp2::finish(bool isPost, std::string error, std::string answer) {
    const std::string address = secrets::address(httpURL_);  // a listener may start the next request
    endRequest();
    if (isPost) finishForm();
    Ref<DorvoEvent> event = error.empty() ? create<DorvoEvent>(DorvoEventEnum::onCompleteEvent, answer)
                                          : create<DorvoEvent>(DorvoEventEnum::onErrorEvent, error);
    if (!isPost) dispatchEvent(event);
    if (error.empty())
        trace("http complete", secrets::lengthOf(answer));
    else if (isPost)
        LogWarning("http error", error, address);
    else
        LogError("http error", error, address);
    if (isPost) dispatchEvent(event);
}

void DorvoHttp2::endRequest() {
    if (Ref<WebRequest> request = std::exchange(http_, nullptr)) request->dispose();
    if (Ref<Task> task = std::exchange(task_, nullptr)) task->Stop();
}

void DorvoHttp2::onEnd() {
    endRequest();
    HttpForm::onEnd();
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
    it.holds(&DorvoHttp2::form_, &DorvoHttp2::http_, &DorvoHttp2::task_);
}
DORVO_CLASS(DorvoHttp2);

}  // namespace dorvo
