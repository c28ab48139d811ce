#include <gtest/gtest.h>

#include "base/StringConcat.h"
#include "base/StringSplitter.h"
#include "base/StringUtils.h"
#include "engine/object/Error.h"
#include "engine/platform/Platform.h"
#include "support/Script.h"

namespace dorvo {
namespace {

std::string pieces(std::int32_t count) {
    std::string text;
    for (std::int32_t i = 0; i < count; ++i) text += "[" + StringSplitter::Results()->items[i].text() + "]";
    return text;
}

TEST(StringSplitterTest, PiecesStandInOneSharedBuffer) {
    Ref<List> first = StringUtils::split("a,,b,", ',');
    EXPECT_EQ(first->toText(), "[a, , b, ]");
    Ref<List> second = StringUtils::split("", ',');
    EXPECT_EQ(first, second);
    EXPECT_EQ(first->items.size(), 1u);

    std::string many(299, ',');
    StringSplitter::init();
    StringUtils::split(many, ',');
    EXPECT_EQ(StringSplitter::Results()->items.size(), 300u);

    StringUtils::flag2 = false;
    EXPECT_NE(StringUtils::split("a,b", ','), StringUtils::split("a,b", ','));
    EXPECT_EQ(StringUtils::split("文,b", U'文')->items[1].text(), ",b");
}

TEST(StringSplitterTest, EveryShapeOfSeparator) {
    auto drop = StringSplitOptions::removeEmptyEntries;
    EXPECT_EQ(pieces(StringSplitter::SafeSplit("a::b::", "::")), "[a][b][]");
    EXPECT_EQ(pieces(StringSplitter::SafeSplit("::", "::")), "[][]");
    EXPECT_EQ(pieces(StringSplitter::SafeSplit(":::", "::")), "[][:]");
    EXPECT_EQ(pieces(StringSplitter::SafeSplit("a::b::", "::", drop)), "[a][b]");
    EXPECT_EQ(pieces(StringSplitter::SafeSplit(",,,", ',', drop)), "");
    EXPECT_EQ(pieces(StringSplitter::Split("a;b、c", std::u32string_view(U";、"))), "[a][b][c]");
    EXPECT_THROW(StringSplitter::Split("a", ""), ArgumentError);
}

TEST(StringSplitterTest, ThePlainFormFailsWhenItsBufferIsFull) {
    StringSplitter::init();
    EXPECT_EQ(StringSplitter::Split(std::string(127, ','), ','), 128);
    EXPECT_THROW(StringSplitter::Split("a" + std::string(128, ','), ','), ArgumentError);
    EXPECT_EQ(StringSplitter::Results()->items.size(), 128u);
    EXPECT_EQ(StringSplitter::Results()->items[0].text(), "a");
}

TEST(StringConcatTest, JoinsWhateverTheSwitchSays) {
    for (bool on : {true, false}) {
        StringUtils::flag3 = on;
        EXPECT_EQ(StringUtils::appendString({"x", "", 5}).text(), "x5");
    }
    EXPECT_EQ(StringUtils::appendString({}).text(), "");
    EXPECT_EQ(StringUtils::appendString({"a"}).text(), "a");
    EXPECT_EQ(StringUtils::appendString({"x", "6"}).text(), "x6");  // the same first part, another join
    EXPECT_EQ(StringConcat::concat3({" a ", "", "b\n"}), "a b");
}

TEST(StringConcatTest, LowerCaseKnowsMoreThanAscii) {
    for (bool remembers : {true, false, true}) {
        StringConcat::flag3 = remembers;
        EXPECT_EQ(StringConcat::ToLower("ÄRGER Ωx文"), "ärger ωx文");
    }
}

TEST(StringUtilsTest, PathsAreNormalised) {
    struct {
        const char* path;
        const char* normal;
        Platform::Kind platform = Platform::Kind::windowsPlayer;
    } cases[] = {
        {"", ""},
        {"http://h//b//c\n", "http://h/b/c"},
        {"http://https://x//y", "https://x/y"},
        {"file:////data//x", "file:///data/x"},
        {"jar:file:///data//app.apk!//assets", "jar:file:///data/app.apk!/assets"},
        {"a///b\t\r", "a//b"},
        {"文//件", "文/件"},
        {"file://x//y", "file:/x/y"},
        {"file://x//y", "file:///x/y", Platform::Kind::iphone},
        {"file://x//y", "file:///x/y", Platform::Kind::macEditor},
    };
    for (auto& one : cases) {
        Platform::current = one.platform;
        EXPECT_EQ(StringUtils::remove2Line(one.path), one.normal) << one.path;
    }
}

TEST(StringUtilsTest, NamesAndTypesOfAddresses) {
    struct {
        const char* url;
        const char* name;
        const char* type;
    } cases[] = {
        {"http://h/p/name.big.png?x=1", "name", "png"},
        {"a.png", "a.png", ""},
        {"http://h/dir/", "", ""},
        {"http://h/a.b.zip?x/y.lua", "a", "zip"},
        {"http://h/a.PNG", "a", ""},
        {"http://h/p/photo.jpeg", "photo", "jpeg"},
        {"res/ui/a.resbundle", "a", "resbundle"},
        {"h.png/a", "a", ""},
    };
    for (auto& one : cases) {
        EXPECT_EQ(StringUtils::getNameByURL(one.url), one.name) << one.url;
        EXPECT_EQ(StringUtils::getTypeByURL(one.url), one.type) << one.url;
    }
    EXPECT_TRUE(StringUtils::isBundle("res/a.resbundle"));
}

TEST(StringUtilsTest, FromAScript) {
    testing::Script script;
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"local l = StringUtils.split('a,b', ',') return l", "[a, b]"},
        {"return StringUtils.split('a,b', 44)", "[a, b]"},
        {"return StringUtils.appendString('a', 1, nil, 'b')", "a1b"},
        {"return StringUtils.remove('a😀bc', 1, 2)", "abc"},
        {"return StringUtils.splitStr('文b')", "[文, b]"},
        {"return #StringUtils.splitStr('😀')[0] + #StringUtils.splitStr('😀')[1]", "6"},
        {"local all, units = '', StringUtils.splitStr('a😀文😀') for i = 0, #units - 1 do "
         "all = StringUtils.appendString(all, units[i], '') end return all",
         "a😀文😀"},
        {"local half = '\\237\\184\\128' return StringUtils.appendString('\\237\\160A', half) == '\\237\\160A' .. half",
         "True"},
        {"return StringUtils.splitNewline('a\\nb\\r\\nc')", "[a\nb, c]"},
        {"return StringUtils.UrlEncode('a\\n')", "%61%0a"},
        {"return StringUtils.UrlEncode('中', 'GBK')", "%d6%d0"},
        {"return StringUtils.UrlEncode('a', 'nonsense')", "unknown text encoding nonsense"},
        {"return StringUtils.GetFirstUpperStr('élan')", "Élan"},
        {"return tostring(StringUtils.remove2Line(nil)) .. StringUtils.remove2Line('a//b')", "nila/b"},
        {"return StringUtils.isChinaChar('ab文')", "True"},
        {"return StringUtils.isHTTP('see www.x')", "True"},
        {"return StringUtils.replaceStr('aaa', 'aa', 'b')", "ba"},
        {"return StringUtils.getSysSep()", "\\"},
        {"return StringUtils.toStringArray(StringUtils.split('a,b', ','))", "[a, b]"},
        {"StringUtils.flag2 = false StringUtils.cache_str_len = 5 return StringUtils.cache_str_len", "5"},
        {"return tostring(StringUtils.New())", "StringUtils"},
    };
    for (auto& one : cases) EXPECT_EQ(script(one.chunk), one.result) << one.chunk;
}

}  // namespace
}  // namespace dorvo
