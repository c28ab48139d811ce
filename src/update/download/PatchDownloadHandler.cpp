/*
 * Appends the missing bytes of a file to it as one web request delivers them. send() opens the
 * file and asks for the range; onReceived() judges the answer at its first block, cuts away what
 * the file has already, writes the rest and only then tells the action. Failures are kept rather
 * than thrown, and error() ranks them once the request is done.
 */
#include "update/download/PatchDownloadHandler.h"

#include <algorithm>

#include "engine/object/ClassOf.h"
#include "update/download/WebRequestUtil.h"

namespace dorvo::Tolvane {

PatchDownloadHandler::PatchDownloadHandler(std::shared_ptr<Bytes> buffer, const WantedBytes& wanted,
                                           const ReceiveDataAction& action)
    : WebReceiver(std::move(buffer)), wanted_(wanted), action_(action) {}

void PatchDownloadHandler::send(const std::string& url, const std::string& path) {
    try {
        // Opened before the request exists: if this fails, request_ stays empty, isDone() is true
        // at once and error() has the reason.
        file_.emplace(path, File::Mode::append);
        request_ = WebRequestUtil::forFile(url, Ref<WebReceiver>(this));
        request_->setHeader("Range", wanted_.range());
        request_->send();
    } catch (const FileError& error) {
        writeError_ = error;
    } catch (const ArgumentError& error) {
        notSent_ = error.what();
    }
}

bool PatchDownloadHandler::onReceived(WebRequest& request, const std::uint8_t* data, std::size_t length) {
    if (!answer_) {
        answer_ = FileAnswer::judge(request.status(), request.headers(), wanted_);
        position_ = answer_->first;
    }
    if (!answer_->hasBytes() || position_ == answer_->end) return false;

    const std::int64_t end = position_ + std::min<std::int64_t>(length, answer_->end - position_);
    // An answer may begin before the wanted bytes. With 100 wanted first and a block covering 0 to
    // 150, only the last 50 are written; a block that ends at 80 leaves an empty view, and the
    // position still moves on.
    const std::int64_t first = std::clamp(wanted_.first, position_, end);
    const std::string_view block(reinterpret_cast<const char*>(data) + (first - position_), end - first);
    if (!append(block)) return false;
    // Moved before the action is called, because that may dispose of the handler; no member is
    // touched after it.
    position_ = end;
    if (!block.empty()) action_(block);
    return true;
}

bool PatchDownloadHandler::append(std::string_view block) {
    const std::int64_t before = file_->position();
    try {
        file_->write(block);
        return true;
    } catch (const FileError& error) {
        writeError_ = error;
    }
    try {
        // Cuts off a half-written block, so the file's length again matches the blocks that were
        // reported.
        file_->setSize(before);
    } catch (const FileError&) {
        // What did get in are the right bytes, and the next request begins at the file's end.
    }
    return false;
}

std::string PatchDownloadHandler::error() const {
    // The order matters. A write failure also ends the request, so it is named before the
    // request's own error; and an answer that reached its promised end counts as good whatever the
    // request says afterwards.
    if (writeError_) return writeError_->what();
    if (!request_) return notSent_;
    if (wasRefused()) return answer_->why;
    if (answer_ && position_ == answer_->end) return "";
    if (!request_->error().empty()) return request_->error();
    return position_ > wanted_.first ? "" : "the answer brings nothing new";
}

void PatchDownloadHandler::dispose() {
    if (request_) request_->dispose();
    file_.reset();
}

void PatchDownloadHandler::describe(ClassOf<PatchDownloadHandler>& it) {
    it.extends<WebReceiver>();
    it.holds(&PatchDownloadHandler::action_, &PatchDownloadHandler::request_);
}

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::PatchDownloadHandler);
}
