#pragma once
#include "core/Task.h"
#include "net/HttpForm.h"

namespace dorvo {

class WebRequest;

/// Posts a form or gets a page, also while the game is paused and with no time limit, and tells the end by an event:
/// "onCompleteEvent" with the answer's text or "onErrorEvent" with what went wrong.
///
/// Its headers stay from one post to the next, until the form is cleared.
class DorvoHttp2 : public HttpForm {
public:
    static void describe(ClassOf<DorvoHttp2>& it);

    void post(const std::string& url);
    /// Without form and headers.
    void gett(const std::string& url);

    bool isJson = false;  // for scripts

protected:
    void onEnd() override;

private:
    void start(const std::string& url, bool isPost);
    static Routine send(Ref<DorvoHttp2> client, bool isPost);
    bool begin(bool isPost);
    void finish(bool isPost, std::string error, std::string answer);
    void endRequest();

    Ref<WebRequest> http_;
    Ref<Task> task_;
    std::string httpURL_;
};

}  // namespace dorvo
