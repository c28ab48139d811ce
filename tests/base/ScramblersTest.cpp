#include <gtest/gtest.h>

#include "base/DES.h"
#include "base/SEncrypt.h"
#include "config/CacheFolder.h"
#include "config/PackConfig.h"
#include "engine/data/Zip.h"
#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

Bytes bytes(std::string_view text) { return {text.begin(), text.end()}; }

class ScramblersTest : public ::testing::Test {
protected:
    void SetUp() override { PackConfig::GetInstance()->Secret_Key = "thirteen-char"; }
    dorvo::testing::TemporaryFolder folder;
};

TEST_F(ScramblersTest, ATextComesBackFromItsSixteenBitUnits) {
    std::string text = "thirteen ä文😀 and more";
    std::string scrambled = SEncrypt::ByteEncrypt(text);
    EXPECT_EQ(text::length(scrambled), text::length(text));
    EXPECT_EQ(scrambled.substr(0, 8),
              std::string(8, '\0'));  // what equals the key becomes zeros, and stays in the text
    EXPECT_EQ(SEncrypt::ByteDecrypt(scrambled), text);
    EXPECT_EQ(SEncrypt::ByteDecrypt(bytes(scrambled)), bytes(text));

    std::u16string characters = u"ab";
    EXPECT_EQ(SEncrypt::ByteDecrypt(characters), (std::string{'a' ^ 't', 'b' ^ 'h'}));
    EXPECT_EQ(characters[1], 'b' ^ 'h');
}

TEST_F(ScramblersTest, TheKeyOfTheBlocksMovesOn) {
    // Zeros show which byte of the key each position got.
    EXPECT_EQ(DES({0, 1, 2, 3}).encrypt(Bytes(10)), (Bytes{0, 1, 2, 0, 1, 2, 0, 1, 2, 3}));
    EXPECT_EQ(DES({0, 1, 2, 3}).encrypt(Bytes(3)), (Bytes{0, 1, 2}));
    // Against the rule itself, position by position.
    for (std::size_t size : {1, 4, 5, 16, 17, 63, 64, 65, 1000}) {
        for (std::size_t length : {1, 3, 7, 8, 100}) {
            Bytes key(length), expected(size);
            for (std::size_t i = 0; i < length; ++i) key[i] = static_cast<std::uint8_t>(i + 1);
            std::size_t block = size / length + (size % length != 0);
            for (std::size_t i = 0; i < size; ++i) expected[i] = key[(i + std::min(i / block, block - 1)) % length];
            EXPECT_EQ(DES(key).encrypt(Bytes(size)), expected) << size << " by " << length;
        }
    }
    EXPECT_EQ(DES({}).encrypt({1, 2}), (Bytes{1, 2}));
}

TEST_F(ScramblersTest, ADownloadedFileBecomesItsText) {
    Bytes scrambled = DES(bytes("key")).encrypt(bytes("some 文 text"));
    EXPECT_EQ(SEncrypt::decrypt(scrambled, "key", false), "some 文 text");
    EXPECT_EQ(SEncrypt::decrypt(bytes("plain"), "", false), "plain");
    EXPECT_EQ(SEncrypt::decrypt({}, "key", false), "");
}

TEST_F(ScramblersTest, AnArchiveLeavesItsFileInTheCacheAndNowhereElse) {
    CacheFolder::path = folder / "cache";
    ZipWriter good;
    good.add("conf/", "");
    good.add("conf/a.txt", "text");
    EXPECT_EQ(SEncrypt::UnZipConfig(good.finish()), bytes("text"));
    EXPECT_EQ(Files::readText(folder / "cache/conf/a.txt"), "text");

    for (const char* name :
         {"../out/a.txt", "/tmp/dorvo-out/a.txt", "a/../../out/a.txt", "..\\out\\a.txt", "C:\\out\\a.txt"}) {
        ZipWriter bad;
        bad.add(name, "text");
        EXPECT_THROW(SEncrypt::UnZipConfig(bad.finish()), FormatError) << name;
    }
    EXPECT_FALSE(Files::exists(folder / "out"));
    EXPECT_FALSE(Files::exists("/tmp/dorvo-out"));
    EXPECT_THROW(SEncrypt::UnZipConfig(ZipWriter().finish()), FormatError);
}

}  // namespace
}  // namespace dorvo
