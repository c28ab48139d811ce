#include "update/download/HeadRequestHandler.h"

#include "core/DorvoDebug.h"
#include "engine/object/ClassOf.h"
#include "net/download/FileAnswer.h"
#include "update/download/WebRequestUtil.h"

namespace dorvo::Tolvane {

HeadRequestHandler::HeadRequestHandler() : WebReceiver(std::make_shared<Bytes>(16)) {}

void HeadRequestHandler::send(const std::string& url) {
    try {
        www_ = WebRequestUtil::forFile(url, Ref<WebReceiver>(this));
        www_->send();
    } catch (const ArgumentError& error) {
        DorvoDebug::LogWarning(error.what());
    }
}

bool HeadRequestHandler::onReceived(WebRequest& request, const std::uint8_t*, std::size_t) {
    request.abort();
    return true;
}

std::int64_t HeadRequestHandler::ContentLength() const {
    if (!www_) return -1;
    const FileAnswer answer = FileAnswer::judge(www_->status(), www_->headers(), {});
    return answer.hasBytes() ? answer.fileSize : -1;
}

void HeadRequestHandler::dispose() {
    if (www_) www_->dispose();
}

void HeadRequestHandler::describe(ClassOf<HeadRequestHandler>& it) {
    it.extends<WebReceiver>();
    it.holds(&HeadRequestHandler::www_);
}

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::HeadRequestHandler);
}
