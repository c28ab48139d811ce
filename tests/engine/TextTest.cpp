/*
 * Checks how strings become numbers, how names are ordered and which characters count as blank or
 * numeric. The tests share no state and pass literals straight to the text functions. A refused
 * number comes back as an empty result, not as an exception.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/object/Text.h"

namespace dorvo {
namespace {

TEST(TextTest, NumbersAreReadWholeOrNotAtAll) {
    EXPECT_EQ(text::to<std::int32_t>(" -12 "), -12);
    EXPECT_EQ(text::to<std::int32_t>("+7"), 7);
    EXPECT_EQ(text::to<std::uint32_t>("4294967295"), 4294967295u);
    // This is 2^53 + 1, which a double can't hold, so a detour through floating point would change
    // the last digit.
    EXPECT_EQ(text::to<std::int64_t>("9007199254740993"), 9007199254740993);
    EXPECT_EQ(text::to<double>("1.5E3"), 1500);
    for (const char* bad : {"", " ", "+", "+-1", "12x", "1.5", "0x10", "2147483648"})
        EXPECT_FALSE(text::to<std::int32_t>(bad)) << bad;
    for (const char* bad : {"", "1,5", "1e999", "--1"}) EXPECT_FALSE(text::to<double>(bad)) << bad;
}

TEST(TextTest, NamesSortAsPeopleExpect) {
    std::vector<std::string> names{"b", "B", "a1", "Äa", "A", "a", "äb"};
    std::sort(names.begin(), names.end(), [](auto& a, auto& b) { return text::compare(a, b) < 0; });
    // Case decides only between otherwise equal names: Äa comes before äb because a sorts before
    // b.
    EXPECT_EQ(names, (std::vector<std::string>{"a", "A", "a1", "b", "B", "Äa", "äb"}));
    EXPECT_EQ(text::compare("Ab", "Ab"), 0);
}

TEST(TextTest, TrimmingAndNumericCharacters) {
    EXPECT_EQ(text::trim("\t \u3000a b\u00A0\n"), "a b");
    EXPECT_EQ(text::trim(" \n"), "");
    for (char32_t numeric : {U'7', U'٣', U'Ⅷ', U'½'})
        EXPECT_TRUE(text::isNumeric(numeric)) << static_cast<int>(numeric);
    for (char32_t other : {U'a', U'-', U'.', U'文'}) EXPECT_FALSE(text::isNumeric(other)) << static_cast<int>(other);
}

}  // namespace
}  // namespace dorvo
