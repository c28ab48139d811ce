/*
 * Tests the decision whether an HTTP answer may be written into a partly downloaded file, and at
 * which byte. Each case gives a status, three headers and the wanted bytes to FileAnswer::judge(),
 * then compares the result as one line of text.
 */
#include <gtest/gtest.h>

#include "engine/net/HttpRequest.h"
#include "net/download/FileAnswer.h"

namespace dorvo {
namespace {

TEST(FileAnswerTest, SaysWhetherAnAnswerMayGoIntoTheFileAndFromWhichByte) {
    // last counts the final byte itself, while the verdict's end is one past it: bytes 300-499
    // give "300 to 500".
    const WantedBytes anything, rest{.first = 300}, restOf1000{.first = 300, .fileSize = 1000};
    const WantedBytes exactly{.first = 300, .fileSize = 1000, .last = 499};
    struct Case {
        int status;
        const char *range, *length, *encoding;
        WantedBytes wanted;
        const char* verdict;
    };
    // In a verdict -1 means unknown, as when a packed answer's length says nothing of the unpacked
    // size. A range may start early, since 256-511 still brings 300 onwards, but not late, and
    // with a wanted last byte it has to fit exactly. The range ending at 9223372036854775807 is
    // refused because one past it doesn't fit into 64 bits.
    const Case cases[] = {
        {200, "", "1000", "", restOf1000, "0 to 1000 of 1000"},
        {200, "", "812", "", restOf1000, "refused"},  // a login page
        {200, "", "", "", restOf1000, "refused"},
        {200, "", "1000", "gzip", restOf1000, "refused"},
        {200, "", "", "", anything, "0 to -1 of -1"},
        {200, "", "1000", "", exactly, "refused"},
        {206, "bytes 300-999/1000", "700", "", restOf1000, "300 to 1000 of 1000"},
        {206, "bytes 256-511/1000", "256", "identity", restOf1000, "256 to 512 of 1000"},
        {206, "bytes 301-999/1000", "699", "", restOf1000, "refused"},  // would leave a hole
        {206, "bytes 0-299/1000", "300", "", restOf1000, "refused"},    // brings nothing new
        {206, "bytes 300-1000/1001", "701", "", restOf1000, "refused"},
        {206, "bytes 300-1000/1000", "", "", rest, "refused"},
        {206, "bytes 300-999/1000", "12", "", rest, "refused"},
        {206, "bytes 300-999/*", "700", "", rest, "300 to 1000 of -1"},
        {206, "bytes 300-999/*", "700", "", restOf1000, "refused"},
        {206, "bytes 300-999/1000", "700", "gzip", rest, "refused"},
        {206, "bytes 0-99/100", "100", "gzip", anything, "0 to -1 of -1"},
        {206, "", "700", "", rest, "refused"},
        {206, "bytes -/", "", "", anything, "refused"},
        {206, "bytes 0-9223372036854775807/*", "1", "", anything, "refused"},
        {206, "bytes 300-499/1000", "200", "", exactly, "300 to 500 of 1000"},
        {206, "bytes 256-499/1000", "244", "", exactly, "refused"},
        {206, "bytes 300-999/1000", "700", "", exactly, "refused"},
        {416, "bytes */300", "0", "", rest, "nothing left"},
        {416, "", "0", "", rest, "nothing left"},
        {416, "bytes */200", "0", "", rest, "refused"},
        {416, "bytes */300", "0", "", restOf1000, "refused"},
        {204, "", "0", "", anything, "refused"},
        {302, "", "1000", "", restOf1000, "refused"},
        {404, "", "1000", "", restOf1000, "refused"},
    };
    for (const Case& one : cases) {
        HttpHeaders headers;
        // The first name is in lower case on purpose to the lookup, which has to ignore case. An
        // empty value stands for a header that isn't there.
        headers.lines = {
            {"content-range", one.range}, {"Content-Length", one.length}, {"Content-Encoding", one.encoding}};
        const FileAnswer answer = FileAnswer::judge(one.status, headers, one.wanted);
        std::string verdict = answer.kind == FileAnswer::Kind::refused ? "refused" : "nothing left";
        if (answer.hasBytes())
            verdict = std::to_string(answer.first) + " to " + std::to_string(answer.end) + " of " +
                      std::to_string(answer.fileSize);
        EXPECT_EQ(verdict, one.verdict) << "case " << &one - cases << ": " << answer.why;
        // A reason is given exactly when there are no bytes to write, so "nothing left" carries
        // one as well as "refused".
        EXPECT_EQ(answer.why.empty(), answer.hasBytes()) << "case " << &one - cases;
    }
}

}  // namespace
}  // namespace dorvo
