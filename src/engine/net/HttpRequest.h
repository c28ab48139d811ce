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

    /// Of an answer: whether its body travels compressed.
    bool isPacked() const;
    /// Of an answer: how many bytes its body has; -1 when the server doesn't say, or packs them.
    std::int64_t bodyLength() const;

    std::vector<std::pair<std::string, std::string>> lines;
};

/// What goes out to a web server, and how.
struct HttpRequest {
    static constexpr std::size_t usualMemoryLimit = 256 << 20;

    std::string url;
    /// Without an own "Accept-Encoding", compressed answers are asked for. They always arrive here unpacked, except
    /// that an empty one asks for the bytes as they are.
    HttpHeaders headers;
    std::optional<Bytes> body;  ///< with one it is a POST, else a GET
    double timeout = 0;         ///< seconds without a byte after which it fails; 0 waits for ever
    /// An answer that is kept in memory fails beyond this many bytes, counted unpacked. One that is passed on block by
    /// block has no limit. Under the usual limit, one that is packed beyond belief fails earlier.
    std::size_t memoryLimit = usualMemoryLimit;
    bool followsRedirects = true;  ///< but never from https to http
    bool usesProxy = true;         ///< the system's, where it has one
    bool isHttp10 = false;

    /// For an answer in memory. Fails when tens of megabytes have come out of less than a hundredth of that.
    void requireBelievable(std::size_t unpacked, std::int64_t received) const;
};

/// Adds a block to an answer in memory. Fails beyond the limit, and never takes more memory than that on the way there.
void keepInMemory(Bytes& answer, std::string_view block, std::size_t limit);

}  // namespace dorvo
