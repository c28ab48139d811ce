#pragma once
#include <cstdint>
#include <string>

namespace dorvo {

class HttpHeaders;

/// What a download still needs of a file.
struct WantedBytes {
    std::int64_t first = 0;      ///< those before it are there already
    std::int64_t fileSize = -1;  ///< of the whole file, where it is known
    std::int64_t last = -1;      ///< with one, only an answer with exactly these bytes will do

    /// For the header "Range".
    std::string range() const;
};

/// Whether an answer may go into a file, and from which byte. Every download asks here before it writes: servers ignore
/// ranges, caches answer other ones, and a hotel's network answers everything with its login page and status 200.
struct FileAnswer {
    enum class Kind {
        bytes,        ///< of this file, from `first` on; that is never behind the first that is wanted
        nothingLeft,  ///< the file ends where the wanted bytes would begin
        refused
    };
    static FileAnswer judge(int status, const HttpHeaders& headers, const WantedBytes& wanted);

    Kind kind = Kind::refused;
    std::string why;             ///< it holds no bytes
    std::int64_t first = 0;      ///< where in the file its first byte belongs
    std::int64_t end = -1;       ///< the place behind its last; -1 when it doesn't say
    std::int64_t fileSize = -1;  ///< -1 when it doesn't say

    bool hasBytes() const { return kind == Kind::bytes; }
};

}  // namespace dorvo
