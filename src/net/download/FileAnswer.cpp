/*
 * Judges from the status and headers alone whether an answer's bytes fit the file. `judge` picks a
 * helper by status: 200 is a whole file, 206 a part, 416 perhaps a file that is already complete.
 * What the helper accepts must then also match the size and the exact range the caller knows, if
 * any.
 */
#include "net/download/FileAnswer.h"

#include <optional>

#include "engine/net/HttpRequest.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

/// "bytes 100-199/1000". What it leaves open with a star, or gets wrong, is -1.
struct ContentRange {
    explicit ContentRange(std::string_view line) {
        const std::size_t slash = line.find('/');
        if (!line.starts_with("bytes ") || slash == line.npos) return;
        size = number(line.substr(slash + 1));
        const std::size_t dash = line.find('-');
        // Also covers a missing dash, since `npos` is greater than any position.
        if (dash > slash) return;
        // The 6 skips "bytes ". In "bytes 100-199/1000" the dash is at 9 and the slash at 13,
        // which gives "100" and "199".
        first = number(line.substr(6, dash - 6));
        last = number(line.substr(dash + 1, slash - dash - 1));
    }
    static std::int64_t number(std::string_view digits) {
        const std::int64_t read = text::to<std::int64_t>(digits).value_or(-1);
        // The largest value is turned away too, so that `last + 1` can't overflow.
        return read >= 0 && read < INT64_MAX ? read : -1;
    }
    bool isSound() const { return first >= 0 && last >= first && (size < 0 || last < size); }

    std::int64_t first = -1, last = -1, size = -1;
};

FileAnswer refused(std::string why) { return {.why = std::move(why)}; }

FileAnswer judgeWhole(const HttpHeaders& headers) {
    const std::int64_t length = headers.bodyLength();
    return {.kind = FileAnswer::Kind::bytes, .end = length, .fileSize = length};
}

FileAnswer judgePart(const HttpHeaders& headers, const WantedBytes& wanted) {
    const ContentRange range(headers.get("Content-Range"));
    if (!range.isSound()) return refused("the answer doesn't say which bytes it holds");
    if (headers.isPacked()) {  // then it counts packed bytes, and only all of them can be unpacked
        // "bytes 0-499/500" is all of it; with an unknown size this is false and the answer is
        // refused.
        const bool isAll = range.first == 0 && range.last + 1 == range.size;
        return isAll ? judgeWhole(headers) : refused("the answer is a part of a packed file");
    }
    const std::int64_t length = headers.bodyLength();
    // Both ends count: 100-199 is 199 + 1 - 100 = 100 bytes.
    if (length >= 0 && length != range.last + 1 - range.first) return refused("the answer isn't as long as its range");
    // It may begin earlier, but must reach the wanted byte: for 150, a range of 100-199 will do,
    // and `first` becomes 100.
    if (range.first > wanted.first || range.last < wanted.first) return refused("the answer holds other bytes");
    return {.kind = FileAnswer::Kind::bytes, .first = range.first, .end = range.last + 1, .fileSize = range.size};
}

FileAnswer judgeBeyond(const HttpHeaders& headers, const WantedBytes& wanted) {
    FileAnswer answer = refused("HTTP 416 Range Not Satisfiable");
    answer.fileSize = ContentRange(headers.get("Content-Range")).size;
    // With 1000 bytes there, a size of 1000 means complete and 800 is refused. If no size is
    // given, having any bytes at all is enough.
    if (answer.fileSize == wanted.first || (answer.fileSize < 0 && wanted.first > 0))
        answer.kind = FileAnswer::Kind::nothingLeft;
    return answer;
}

}  // namespace

std::string WantedBytes::range() const {
    return "bytes=" + std::to_string(first) + "-" + (last < 0 ? "" : std::to_string(last));
}

FileAnswer FileAnswer::judge(int status, const HttpHeaders& headers, const WantedBytes& wanted) {
    const FileAnswer answer = status == 200   ? judgeWhole(headers)
                              : status == 206 ? judgePart(headers, wanted)
                              : status == 416 ? judgeBeyond(headers, wanted)
                                              : refused("HTTP " + std::to_string(status) + " brings no file");
    if (answer.kind == Kind::refused) return answer;
    // An answer that doesn't tell its size has -1 here and is refused as well when the size is
    // known.
    if (wanted.fileSize >= 0 && answer.fileSize != wanted.fileSize)
        return refused(answer.hasBytes() ? "the answer is no file of " + std::to_string(wanted.fileSize) + " bytes"
                                         : answer.why);
    // For 100 to 199 this demands a 206 with `first` 100 and `end` 200; even a whole file with
    // status 200 is refused.
    if (wanted.last >= 0 && (status != 206 || answer.first != wanted.first || answer.end != wanted.last + 1))
        return refused("the answer holds other bytes");
    return answer;
}

}  // namespace dorvo
