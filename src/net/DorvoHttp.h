#pragma once
#include "core/Task.h"
#include "net/HttpForm.h"

namespace dorvo {

/// Posts one form at a time and tells how it goes by events: "onProgressEvent" with the share that is sent,
/// "onCompleteEvent" with the answer's text, "onErrorEvent" with what went wrong. Then it is empty again.
///
/// It gives up without an event when nothing has come of it after a minute's frames.
class DorvoHttp : public HttpForm {
public:
    static void describe(ClassOf<DorvoHttp>& it);

    void ClearForm();
    /// Empty when there is no such field.
    std::string GetField(const std::string& name) const;
    void AddBinaryData(const std::string& name, const Bytes& bytes, const std::string& fileName);
    /// A file that is read when the form is sent.
    void AddFilePath(const std::string& name, const std::string& path, const std::string& fileName);

    void post(const std::string& url);
    /// Has a worker post the fields. Nobody hears of the answer.
    void sendPostByThread(const std::string& url);
    /// The watch over the request, in every frame.
    void onUpdate() override;
    /// Ends the request without an event, and empties the form.
    void stop();
    void Dispose() override;

    const std::string& url() const { return httpURL_; }
    const Fields& fields() const { return bodyMap_; }

protected:
    void releaseHeld() override;

private:
    static Routine send(Ref<DorvoHttp> client);
    Ref<WebRequest> sendForm();
    void finish();
    void onFrame(const Arguments&) { onUpdate(); }

    Ref<WebRequest> http_;
    Ref<Task> task_;
    std::string httpURL_;
    std::string filePath_, fileKey_, fileName_;
    std::int32_t frameId_ = 0;
    std::int32_t onFrame_n_ = -1;  // frames since the start
};

}  // namespace dorvo
