#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// Header lines in their order. Names compare without regard to case.
class HttpHeaders {
public:
    /// Empty when there is none.
    const std::string& get(std::string_view name) const;
    bool has(std::string_view name) const;
    /// Replaces an earlier one of that name. Fails on text that would break the line.
    void set(const std::string& name, const std::string& value);

    std::vector<std::pair<std::string, std::string>> lines;
};

/// What goes out to a web server, and how.
struct HttpRequest {
    std::string url;
    /// Without an own "Accept-Encoding", compressed answers are asked for. They always arrive here unpacked, except that
    /// an empty one asks for the bytes as they are.
    HttpHeaders headers;
    std::optional<Bytes> body;     ///< with one it is a POST, else a GET
    double timeout = 0;            ///< seconds without a byte after which it fails; 0 waits for ever
    bool followsRedirects = true;
    bool usesProxy = true;         ///< the system's, where it has one
    bool isHttp10 = false;
};

}  // namespace dorvo
