/*
 * Feeds the same content to two CRC classes by file, by array, by open stream and byte by byte,
 * and expects one value from all of them. Results are compared as unsigned decimal text, the form
 * in which createCRC and Final return them. Both classes keep a running value between calls, so
 * pieces must be given in their order.
 */
#include <gtest/gtest.h>

#include "base/Crc32.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

Bytes bytes(std::string_view text) { return {text.begin(), text.end()}; }

TEST(Crc32Test, BothFormsAgreeHoweverTheContentIsCut) {
    testing::TemporaryFolder folder;
    std::string long_(1'000'003, 'x');
    // Varied bytes over an odd length, so that the halves differ in size. No value is listed for
    // this content; its empty crc skips that check and leaves only the comparison between the
    // forms.
    for (std::size_t i = 0; i < long_.size(); ++i) long_[i] = static_cast<char>(i * 2654435761u >> 13);
    struct {
        std::string content;
        std::string crc;
    } cases[] = {{"", "0"}, {"a", "3904355907"}, {"123456789", "3421780262"}, {long_, ""}};
    for (auto& [content, crc] : cases) {
        Files::write(folder / "file", content);
        CRC::Crc32 whole, cut;
        std::string of = whole.createCRC(folder / "file");
        if (!crc.empty()) {
            EXPECT_EQ(of, crc);
        }

        Bytes all = bytes(content);
        auto half = static_cast<std::int32_t>(all.size() / 2);
        cut.Crc(all, 0, half);
        cut.Crc(all, half, static_cast<std::int32_t>(all.size()) - half);
        EXPECT_EQ(std::to_string(cut.Value()), of);

        Tolvane::CRC32 sliced;
        sliced.Update(all, half);
        sliced.Final();
        // Final only reads the running value, so more content can follow it.
        sliced.Update(Bytes(all.begin() + half, all.end()), static_cast<std::int32_t>(all.size()) - half);
        EXPECT_EQ(sliced.Final(), of);

        File stream(folder / "file", File::Mode::read);
        EXPECT_EQ(std::to_string(Tolvane::CRC32::GetCRC32(stream)), of);
        // The stream still belongs to the caller after it was read.
        EXPECT_TRUE(stream.isOpen());
    }
}

TEST(Crc32Test, GoesOnFromAnEarlierValueByteByByte) {
    CRC::Crc32 first, second;
    first.Crc(bytes("1234"));
    second.setValue(first.Value());
    // Only the low eight bits of the argument may count; the bits set above them must not change
    // the value.
    for (char byte : std::string("56789")) second.Crc(byte | 0x7F00);
    EXPECT_EQ(second.Value(), 3421780262);

    std::uint32_t reg = 0xFFFFFFFF;
    // This step works on the bare register: the caller starts it with all bits set and inverts it
    // at the end.
    for (char byte : std::string("123456789")) reg = CRC::Crc32::ComputeCrc32(reg, static_cast<std::uint8_t>(byte));
    EXPECT_EQ(~reg, 3421780262u);
}

TEST(Crc32Test, WhatCantBeReadChangesNothing) {
    CRC::Crc32 crc;
    crc.Crc(bytes("a"));
    EXPECT_EQ(crc.createCRC("/nowhere/at/all"), "");
    // The last pair would add up to -2 in 32 bits and so pass a simple check of offset + length
    // against the size.
    for (auto [offset, length] : {std::pair{-1, 1}, {0, -1}, {1, 1}, {INT32_MAX, INT32_MAX}})
        EXPECT_THROW(crc.Crc(bytes("a"), offset, length), ArgumentError) << offset;
    EXPECT_EQ(crc.Value(), 3904355907);
    Tolvane::CRC32 sliced;
    EXPECT_THROW(sliced.Update(bytes("a"), 2), ArgumentError);
    // The one byte that was there has been counted before the exception, so the value is that of
    // "a" and not 0.
    EXPECT_EQ(sliced.Final(), "3904355907");
}

}  // namespace
}  // namespace dorvo
