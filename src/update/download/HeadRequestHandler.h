#pragma once
#include "engine/net/WebRequest.h"

namespace dorvo::Tolvane {

/// Asks how long a file is. It asks for the file itself, which every server and cache answers, and hangs up at its
/// first bytes.
class HeadRequestHandler : public WebReceiver {
public:
    static void describe(ClassOf<HeadRequestHandler>& it);
    HeadRequestHandler();

    void send(const std::string& url);
    bool isDone() const { return !www_ || www_->isDone(); }
    /// Once it is done; -1 when no file came, or one without a length.
    std::int64_t ContentLength() const;
    void dispose();

    bool onReceived(WebRequest& request, const std::uint8_t* data, std::size_t length) override;

private:
    Ref<WebRequest> www_;
};

}  // namespace dorvo::Tolvane
