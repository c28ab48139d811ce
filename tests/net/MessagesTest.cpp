/*
 * Runs short Lua chunks against the byte buffer and the message records and compares the text that
 * comes back, so both are tested the way scripts use them. The fixture's constructor defines the
 * helpers the chunks call. An error raised in a chunk comes back as text too, so failures fit in
 * the same kind of table. The last test works on the pooled items of ByteDataBase directly.
 */
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "net/messages/ByteArray.h"
#include "net/messages/ByteDataBase.h"
#include "support/Script.h"

namespace dorvo {
namespace {

struct Case {
    const char* chunk;
    const char* result;
};

class MessagesTest : public ::testing::Test {
protected:
    MessagesTest() {
        log::setPrinting(false);
        // The outer parentheses in hex cut gsub down to its first result; otherwise the number of
        // replacements would follow as a second value.
        script(R"(
            function hex(bytes) return (bytes:gsub(".", function(c) return ("%02x"):format(c:byte()) end)) end
            function record(bytes)
                local r = DorvoSocketReceiveDataProxy.New()
                r:setByteArray(ByteArray.New(bytes))
                return r
            end
            function sent(m) return hex(m:createSendByteArray().bytea:ToArray()) end)");
    }
    testing::Script script;
};

// A write past the end makes the buffer longer: four bytes for 7 and one for 9 turn a length of 4
// into 5. A shorter write leaves zeros behind it, as in 0001610000, where bytesAvailable counts
// just the 3 bytes written. A byte, text or block read past the end is filled with zeros.
TEST_F(MessagesTest, ABufferIsAsLongAsItWasMadeOrAsItsWritesNeed) {
    // WriteBytes takes a start and an end, so 2 and 5 pick "cde" out of "abcdef"; ReadBytes takes
    // a start in the target and a count. The row with flag1 sets it back itself, because the flag
    // belongs to the class and later numbers would still be written low byte first.
    const Case cases[] = {
        {"local b = ByteArray.New(4) b:WriteInt(7) b:WriteByte(9) return hex(b:ToArray()) .. b.length", "00000007095"},
        {"local b = ByteArray.New(5) b:WriteString('a') return hex(b:ToArray()) .. b.bytesAvailable", "00016100003"},
        {"local b = ByteArray.New(5) b:WriteByte(1) b:format() return b.bytesAvailable", "5"},
        {"local b = ByteArray.New(0) b:WriteBytes('abcdef', 2, 5) b:Write(b) return b:ToArray()", "cdecde"},
        {"local b = ByteArray.New(0) b:WriteFloat(1.5) b:WriteLong(-2) return hex(b:ToArray())",
         "3fc00000fffffffffffffffe"},
        {"local b = ByteArray.New(0) b:WriteDouble(0.1) b:WriteUint(4e9) return b:ReadDouble() .. b:ReadUint()",
         "0.14000000000"},
        {"local b = ByteArray.New('a') b:ReadByte() return b:ReadByte() .. b.position", "01"},
        {"return hex(ByteArray.New('\\0\\4ab'):ReadString())", "61620000"},
        {"return hex(ByteArray.New('a'):ReadBytes('....', 1, 2))", "2e61002e"},
        {"local b = ByteArray.New('abc') b.position = 2 b.position = -1 b:DiscardReadBytes() "
         "return b:ToArray() .. b.length .. b.writeIndex",
         "c31"},
        {"local b = ByteArray.New('abc') b:ReadByte() b:MarkReaderIndex() b:ReadShort() b:ResetReaderIndex() "
         "return b.position .. b:clone().position",
         "10"},
        {"return ByteArray.New('1234567' .. ByteArray.New('dress'):compress() .. '\\0\\0'):uncompress()", "dress"},
        {"return ByteArray.Copy('abc', 1, '....', 2, 2) .. ByteArray.Reverse('xy')", "..bcyx"},
        {"ByteArray.flag1 = false local b = ByteArray.New(0) b:WriteShort(0x1234) ByteArray.flag1 = true "
         "return hex(b:ToArray())",
         "3412"},
    };
    for (const Case& one : cases) EXPECT_EQ(script(one.chunk), one.result) << one.chunk;
}

// Indexes near 2147483647 check that adding a size to them doesn't wrap round in 32 bits and pass
// as small. The bytes 128 and 0 are the length 0x8000, which is -32768 as a signed 16-bit number.
TEST_F(MessagesTest, WhatLiesOutsideIsAnErrorAndNothingElse) {
    const Case cases[] = {
        {"ByteArray.New('abc'):ReadInt()", "out of range"},
        {"local b = ByteArray.New(8) b.readIndex = -3 b:ReadByte()", "out of range"},
        {"local b = ByteArray.New(8) b.readIndex = 2147483647 b:ReadLong()", "out of range"},
        {"local b = ByteArray.New(8) b.readIndex = 9 b:DiscardReadBytes()", "out of range"},
        {"local b = ByteArray.New(8) b.writeIndex = -1 b:WriteShort(1)", "out of range"},
        {"local b = ByteArray.New(8) b.writeIndex = 2147483647 b:WriteByte(1)", "can't have"},
        {"ByteArray.New(-1)", "can't have"},
        {"ByteArray.New(0):WriteBytes('abc', 1, 4)", "out of range"},
        {"ByteArray.New('\\128\\0'):ReadString()", "a text of -32768 bytes"},
        {"ByteArray.New('123'):uncompress()", "out of range"},
        {"DorvoSocketManager.getSocketSendData(1, 0):addStringData(('x'):rep(65536))", "65535 bytes at most"},
        {"record('abcd'):addByteArray(2, 1)", "out of range"},
        {"record('abcd'):addByteArray(2147483647, 0)", "out of range"},
        {"record('abcd'):getErrorCode()", "wasn't read"},
    };
    // gtest builds the message only when the check fails, so a second run of the chunk happens
    // just to show its whole answer.
    for (const Case& one : cases)
        EXPECT_NE(script(one.chunk).find(one.result), std::string::npos) << one.chunk << ": " << script(one.chunk);
}

// In the first row 1004 is 03ec, 7 is 0007 and the long takes eight bytes more, hence a byte_total
// of 12. A nil text is sent as length 0, 'é' has length 2 because UTF-8 bytes are counted, and a
// byte array goes out without a length. The log shows a text's size in place of its words.
TEST_F(MessagesTest, RecordsWriteAndReadTheirFields) {
    const Case cases[] = {
        {"local m = DorvoSocketManager.getSocketSendData(1004, 7) m:addLongData(5) return sent(m) .. m.byte_total",
         "03ec000700000000000000000512"},
        {"local m = DorvoSocketManager.getSocketSendData(1, 2) m:addStringData(nil) m:addStringData('é') "
         "m:addByteArray('z') m:addByteData(255) return sent(m)",
         "000100020000000002c3a97aff"},
        {"local m = DorvoSocketManager.getSocketSendData(1, 2) m:addStringData('secret') m:addByteArray('z') "
         "m:addFloatData(0.5) return m:createSendByteArray().log",
         " $short-0:1 $short-1:2 $string-2:(6 bytes) $byteArray-3:byteArray $float-4:0.5"},
        {"local r = record('\\0\\1\\255\\254\\255\\255') for i = 1, 3 do r:addShortData() end "
         "return r:getMsgBack() .. tostring(r:isErrorCode()) .. tostring(r:getItemData(5))",
         "-2falsenil"},
        {"local r = record('\\0\\1ab') r:addShortData() local c = r:cloneProxy() r:Dispose() "
         "return c:size() .. c.position .. c:addShortData() .. c:addByteArray(2, 0)",
         "001ab"},
        {"local r = record('\\0') pcall(r.addShortData, r) return r:size() .. tostring(r:addByteArray(0, 0))", "0nil"},
    };
    for (const Case& one : cases) EXPECT_EQ(script(one.chunk), one.result) << one.chunk;
}

TEST_F(MessagesTest, EveryFieldComesBackAsItWasSent) {
    // The long is given as text because a Lua number, being a double, can't hold 9007199254740993
    // exactly. The byte array is read with a count of 3, since its length isn't sent.
    EXPECT_EQ(script(R"(
        local sent = DorvoSocketManager.getSocketSendData(1, 2)
        sent:addShortData(-32768) sent:addIntData(-2147483648) sent:addLongData('-9007199254740993')
        sent:addFloatData(-0.5) sent:addByteData(200) sent:addStringData('héllo 😀') sent:addByteArray('z\0y')
        local r = record(sent:createSendByteArray().bytea:ToArray():sub(6) .. '\63\185\153\153\153\153\153\154')
        local all = { r:addShortData(), r:addIntData(), tostring(r:addLongData()), r:addFloatData(), r:addByteData(),
                      r:addMutableString(), hex(r:addByteArray(3, 0)), r:addDoubleData(), r:bytesAvailable() }
        return table.concat(all, ' '))"),
              "-32768 -2147483648 -9007199254740993LL -0.5 200 héllo 😀 7a0079 0.1 0");
}

TEST_F(MessagesTest, ItemsAreUsedAgainUntilTooManyAreIdle) {
    ByteDataBase::Item item = ByteDataBase::getOne("float", 1.5f);
    // The address is kept because the item itself is handed over next; meeting it again shows that
    // the same object is reused.
    const ByteDataBase* first = item.get();
    ByteDataBase::addOne(std::move(item));
    item = ByteDataBase::getOne("float", 2.5f);
    EXPECT_EQ(item.get(), first);
    EXPECT_EQ(item->data, Value(2.5f));
    EXPECT_FALSE(ByteDataBase::getOne("bool", true));

    ByteDataBase::Items many;
    for (int i = 0; i < 5001; ++i) many.push_back(ByteDataBase::getOne("int", i));
    ByteDataBase::cacheList(many);
    EXPECT_EQ(ByteDataBase::getTotal(), 5001);
    many.push_back(ByteDataBase::getOne("int", 0));
    // With flag5 off, cacheList ends with a total of 0, where the call before it kept all 5001
    // items.
    ByteDataBase::flag5 = false;
    ByteDataBase::cacheList(many);
    EXPECT_EQ(ByteDataBase::getTotal(), 0);
}

}  // namespace
}  // namespace dorvo
