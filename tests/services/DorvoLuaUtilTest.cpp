/*
 * Checks the small helpers of DorvoLuaUtil: number conversion, text tests, hashing, compression,
 * files and platform paths. Most are called directly from C++ with tables of inputs and results;
 * the last test goes through a script, where errors come back as text. Platform, folders and
 * device facts are process-wide settings, so a test sets what it depends on before it calls a
 * helper.
 */
#include <gtest/gtest.h>

#include "config/CacheFolder.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/Error.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/Platform.h"
#include "services/DorvoLuaUtil.h"
#include "support/Paths.h"
#include "support/Script.h"

namespace dorvo {
namespace {

using U = DorvoLuaUtil;

TEST(DorvoLuaUtilTest, NumbersFromAnyValue) {
    // Halves go to the even neighbour: 2.5 becomes 2, 3.5 becomes 4 and -2.5 becomes -2. Text may
    // have spaces around it, and null counts as 0.
    struct {
        Value value;
        std::int32_t number;
    } cases[] = {{2.5, 2}, {3.5, 4}, {-2.5, -2}, {" -12 ", -12}, {nullptr, 0}, {true, 1}, {2147483647.4, INT32_MAX},
                 {7, 7}};
    for (auto& one : cases) EXPECT_EQ(U::Int(one.value), one.number) << one.value.toText();
    // 2147483647.5 would round to 2147483648, one past the largest 32-bit value, while
    // 2147483647.4 above still fits. Text must be a whole number, so 1.5 is refused as text though
    // a number of that kind is rounded.
    for (const Value& bad : {Value(2147483647.5), Value("1.5"), Value(""), Value(0.0 / 0.0), Value(INT64_C(1) << 31)})
        EXPECT_THROW(U::Int(bad), ArgumentError) << bad.toText();
    // This is 2^53 + 1, which a double cannot hold; going through one would lose the last digit.
    EXPECT_EQ(U::Long("9007199254740993"), 9007199254740993);
    EXPECT_EQ(U::Long(INT64_MIN), INT64_MIN);
    EXPECT_THROW(U::Long(9.3e18), ArgumentError);
    // The result keeps two decimals, and the exact half in 0.125 goes to the even digit, 0.12.
    EXPECT_EQ(U::Float(0.125), 0.12f);
    EXPECT_EQ(U::Float("2.5"), 2.5f);
    EXPECT_EQ(U::Float(nullptr), 0);
}

TEST(DorvoLuaUtilTest, SmallTexts) {
    EXPECT_EQ(U::Uid("a_b_c"), "c");
    EXPECT_EQ(U::Uid("abc"), "abc");
    // IsNumber accepts an empty text but no sign, whereas IsNumeric below refuses an empty or
    // absent text and takes other scripts' digits and fractions.
    EXPECT_TRUE(U::IsNumber(""));
    EXPECT_FALSE(U::IsNumber("-1"));
    EXPECT_TRUE(U::IsNumeric("1٣½"));
    for (auto& other : {std::optional<std::string>(), {""}, {"1a"}, {"𝟏"}}) EXPECT_FALSE(U::IsNumeric(other));
    EXPECT_EQ(U::md5("文"), "56b69ecf5143f36f8f772d49968d60f5");
    EXPECT_EQ(U::Decode(U::Encode("é😀")), "é😀");
    EXPECT_THROW(U::Decode("%"), Error);
    // The length 7 (2 + 1 + 4 bytes) has to be given, or the string would end at the zero byte.
    EXPECT_EQ(U::Decompress(U::Compress(std::string("é\0😀", 7))), std::string("é\0😀", 7));
    EXPECT_THROW(U::Decompress(U::Encode("no gzip")), Error);
    // The literal is split because the b would otherwise be read as part of the hex escape. The
    // invalid byte comes back as the replacement character.
    EXPECT_EQ(U::Decompress(U::Compress("a\xFF"
                                        "b")),
              "a\uFFFDb");
    // The raw text is exactly 32 MiB, but each of the ten invalid bytes becomes three, 20 bytes
    // more in all. The size limit therefore has to hold for the repaired text too.
    const std::string growing = std::string((32 << 20) - 10, 'x') + std::string(10, '\xFF');
    EXPECT_THROW(U::Decompress(U::Compress(growing)), FormatError);
}

TEST(DorvoLuaUtilTest, Files) {
    dorvo::testing::TemporaryFolder folder;
    Files::write(folder / "text", std::string("文") + std::string(5000, 'x'));
    // The folder "out" does not exist yet, so CompressFile has to create it.
    U::CompressFile(folder / "text", folder / "out/packed");
    EXPECT_EQ(U::DecompressFile(folder / "out/packed"), U::GetFileText(folder / "text"));
    EXPECT_EQ(U::md5file(folder / "text"), U::md5(U::GetFileText(folder / "text")));
    // Caught by hand because the start of the message matters as well as the type; the prefix is
    // 22 characters long.
    try {
        U::md5file(folder / "missing");
        FAIL();
    } catch (const Error& error) {
        EXPECT_EQ(std::string(error.what()).substr(0, 22), "md5file() fail, error:");
    }
}

TEST(DorvoLuaUtilTest, ScriptsAndAddressesByPlatform) {
    // Two different folders show which of them a path was built from.
    Folders::set({.data = "/game/data", .packagedAssets = "/game/assets"});
    struct {
        Platform::Kind platform;
        const char* script;
        const char* android;
    } cases[] = {{Platform::Kind::macEditor, "/game/data/luaBuild/ui/Main.lua", "/game/assets"},
                 {Platform::Kind::windowsPlayer, "ui/Main", "jar:file:///game/data!/assets/"},
                 {Platform::Kind::android, "", "jar:file:///game/data!/assets/"}};
    for (auto& one : cases) {
        Platform::current = one.platform;
        // The ending .lua is taken off before dots become slashes, giving ui/Main. The editor then
        // adds the folder and the ending again, and Android gets an empty path.
        EXPECT_EQ(U::LuaPath("ui.Main.lua"), one.script);
        EXPECT_EQ(U::getAndroidPath(), one.android);
    }
    EXPECT_EQ(U::getIOSPath(), "file:////game/assets/");
}

TEST(DorvoLuaUtilTest, FromAScript) {
    CacheFolder::path = "/cache";
    DeviceFacts::set("network", "carrier");
    testing::Script script;
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"return DorvoLuaUtil.getCachePath() .. DorvoLuaUtil._cachePath", "/cache/cache"},
        {"return tostring(DorvoLuaUtil.NetAvailable) .. tostring(DorvoLuaUtil.IsWifi)", "truefalse"},
        {"return DorvoLuaUtil.compressBytes('a\\0b') == 'b\\0a' and DorvoLuaUtil.deCompressBytes('') == nil", "True"},
        {"return DorvoLuaUtil.compressBytes('')", "compressBytes: there are no bytes"},
        {"return DorvoLuaUtil.Int('12') + DorvoLuaUtil.Int(nil)", "12"},
        {"return DorvoLuaUtil.GetKey('sound')", "game_sound"},
        {"return DorvoLuaUtil.GetTime() > DorvoLuaUtil.Long('1500000000000')", "True"},
        {"DorvoLuaUtil.Vibrate() DorvoLuaUtil.Log({}) DorvoLuaUtil.writeLog(1) DorvoLuaUtil.socketLog(nil) return 'ok'",
         "ok"},
    };
    for (auto& one : cases) EXPECT_EQ(script(one.chunk), one.result) << one.chunk;
}

}  // namespace
}  // namespace dorvo
