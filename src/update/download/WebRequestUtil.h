#pragma once
#include <optional>
#include <string>

#include "engine/object/Object.h"

namespace dorvo {
class WebReceiver;
class WebRequest;
}  // namespace dorvo

namespace dorvo::Tolvane {

/// How the package downloaders ask.
class WebRequestUtil {
public:
    WebRequestUtil() = delete;

    static void BasicSetup(WebRequest& request);
    /// A request for a file's bytes as they are, ready to be sent. Fails on an address that can't be used.
    static Ref<WebRequest> forFile(const std::string& url, const Ref<WebReceiver>& receiver);

    static std::optional<std::string> Locale;       ///< told to the servers, when there is one
    static inline double longestSilence = 10;       ///< seconds without a byte after which a request fails
    static constexpr double pauseAfterFailure = 1;  ///< seconds
};

}  // namespace dorvo::Tolvane
