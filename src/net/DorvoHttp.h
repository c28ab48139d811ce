#pragma once
#include "core/Task.h"
#include "net/HttpForm.h"

namespace dorvo {

class WebRequest;

/// Posts one form at a time and tells how it goes by events: "onProgressEvent" with the share that is sent,
/// "onCompleteEvent" with the answer's text, "onErrorEvent" with what went wrong. By then it is empty again.
///
/// Ten seconds without a byte (`DorvoLoader.loadTimeout`) are an error, though the server may have taken the form. It
/// gives up without an event after a minute's frames without one, as in a paused game.
class DorvoHttp : public HttpForm {
public:
    static void describe(ClassOf<DorvoHttp>& it);

    void ClearForm();
    /// Empty when there is no such field. Those of a form that was sent can be read until something is added.
    std::string GetField(const std::string& name) const;
    void AddBinaryData(const std::string& name, const Bytes& bytes, const std::string& fileName);
    /// A file that is read when the form is sent.
    void AddFilePath(const std::string& name, const std::string& path, const std::string& fileName);

    void post(const std::string& url);
    /// Has a worker post the form, which leaves the client now. Nobody hears of the answer.
    void sendPostByThread(const std::string& url);
    /// The watch over the request, in every frame.
    void onUpdate() override;
    /// Ends the request without an event, and empties the form.
    void stop();

    /// What `sendPostByThread` has made ready, once.
    std::optional<HttpRequest> takeRequest() { return std::exchange(forWorker_, std::nullopt); }

protected:
    void onEnd() override;

private:
    static Routine send(Ref<DorvoHttp> client);
    std::optional<HttpRequest> makeRequest();
    Ref<WebRequest> sendForm();
    void finish(std::string error, std::string answer);
    void leaveForm();
    void endRequest();
    void onFrame(const Arguments&) { onUpdate(); }

    Ref<WebRequest> http_;
    Ref<Task> task_;
    std::optional<HttpRequest> forWorker_;
    std::string httpURL_;
    std::string filePath_, fileKey_, fileName_;
    std::int32_t frameId_ = 0;
    std::int32_t onFrame_n_ = -1;  // frames without progress
    std::int64_t moved_ = 0;       // bytes in both directions, at the last look
};

}  // namespace dorvo
