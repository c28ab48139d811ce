#pragma once
#include <optional>
#include <string_view>

#include "engine/files/File.h"
#include "engine/files/FileError.h"
#include "engine/net/WebRequest.h"
#include "engine/object/Callback.h"
#include "net/download/FileAnswer.h"

namespace dorvo::Tolvane {

/// One request for the bytes that a file on the disk still lacks. They go to its end, and nothing else does: no answer
/// that isn't this file, nothing that is there already, no half of a block that couldn't be written.
class PatchDownloadHandler : public WebReceiver {
public:
    /// Hears of each block once it is in the file. It may dispose of the handler.
    using ReceiveDataAction = Callback<void(std::string_view)>;
    static void describe(ClassOf<PatchDownloadHandler>& it);
    /// The wanted bytes must name the size of the whole file. Any number of handlers may share one buffer.
    PatchDownloadHandler(std::shared_ptr<Bytes> buffer, const WantedBytes& wanted, const ReceiveDataAction& action);

    /// What goes wrong ends it: it doesn't throw.
    void send(const std::string& url, const std::string& path);
    bool isDone() const { return !request_ || request_->isDone(); }
    /// Ends the request and closes the file.
    void dispose();

    // How it ended.
    /// Empty when the answer has brought new bytes and all that it promised, which may be fewer than were wanted.
    std::string error() const;
    int status() const { return request_ ? request_->status() : 0; }
    std::string contentRange() const { return request_ ? request_->header("Content-Range") : ""; }
    /// The answer held something else.
    bool wasRefused() const { return answer_ && !answer_->hasBytes(); }
    const std::optional<FileError>& writeError() const { return writeError_; }
    const WantedBytes& wanted() const { return wanted_; }

    bool onReceived(WebRequest& request, const std::uint8_t* data, std::size_t length) override;

private:
    bool append(std::string_view block);

    const WantedBytes wanted_;
    ReceiveDataAction action_;
    Ref<WebRequest> request_;
    std::optional<File> file_;
    std::optional<FileAnswer> answer_;  // from its first block on
    std::int64_t position_ = 0;         // of its next byte, in the whole file
    std::optional<FileError> writeError_;
    std::string notSent_;  // why
};

}  // namespace dorvo::Tolvane
