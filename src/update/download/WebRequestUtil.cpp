/*
 * Prepares the GET request for a file with its headers, time limit and receiver, and leaves the
 * sending to the caller.
 */
#include "update/download/WebRequestUtil.h"

#include "engine/net/WebRequest.h"

namespace dorvo::Tolvane {

constinit std::optional<std::string> WebRequestUtil::Locale;

void WebRequestUtil::BasicSetup(WebRequest& request) {
    // Without a locale the header is left out, not sent empty.
    if (Locale) request.setHeader("X-TL-Locale", *Locale);
}

Ref<WebRequest> WebRequestUtil::forFile(const std::string& url, const Ref<WebReceiver>& receiver) {
    Ref<WebRequest> request = WebRequest::get(url);
    BasicSetup(*request);
    request->setHeader("Accept-Encoding", "");
    request->setTimeout(longestSilence);
    request->setReceiver(receiver);
    return request;
}

}  // namespace dorvo::Tolvane
